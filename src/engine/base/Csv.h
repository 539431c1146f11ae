#pragma once
// Tables as text. The first line names the columns, the second their types; both must be those of the row type, so that
// a number never lands in the wrong column.
//
//   for (const Price& price : engine::readCsv<Price>("prices", text)) …
//
// A row type has FIELDS, or a function visitColumns(row, visit) beside it.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/NamedEnum.h"
#include "engine/base/Text.h"

namespace engine {

// Walks over the cells of a table. Texts stand in double quotes where they hold commas.
class CsvCells {
public:
    CsvCells(std::string_view table, std::string_view csv) : table_(table), rest_(csv) {}

    bool atEnd() const { return rest_.empty(); }
    std::string_view next();
    void endLine();
    [[noreturn]] void fail(std::string_view what) const;  // raises std::runtime_error with table and line

    void expect(std::string_view wanted);

private:
    std::string_view upTo(std::size_t end);

    std::string_view table_, rest_;
    int line_ = 1;
    bool lineEnded_ = false;
};

namespace csv {

struct Names {
    CsvCells& cells;
    template <class T>
    void operator()(std::string_view column, T&) {
        cells.expect(column);
    }
};

struct Types {
    CsvCells& cells;
    void operator()(std::string_view, int&) { cells.expect("int"); }
    void operator()(std::string_view, float&) { cells.expect("float"); }
    void operator()(std::string_view, bool&) { cells.expect("bool"); }
    template <class Text>
    void operator()(std::string_view, Text&) {
        cells.expect("text");
    }
};

struct Values {
    CsvCells& cells;
    void operator()(std::string_view column, int& value) { take(column, value, parseInt, "no number"); }
    void operator()(std::string_view column, float& value) { take(column, value, parseFloat, "no number"); }
    void operator()(std::string_view column, bool& value) { take(column, value, yesOrNo, "neither yes nor no"); }
    void operator()(std::string_view, std::string& value) { value = cells.next(); }
    template <class Enum>
    requires std::is_enum_v<Enum>
    void operator()(std::string_view column, Enum& value) { take(column, value, enumFromText<Enum>, "unknown"); }

private:
    static std::optional<bool> yesOrNo(std::string_view cell) {
        return cell == "yes" ? std::optional(true) : cell == "no" ? std::optional(false) : std::nullopt;
    }
    template <class T, class Parse>
    void take(std::string_view column, T& value, Parse parse, std::string_view fault) {
        const std::string_view cell = cells.next();
        const std::optional<T> parsed = parse(cell);
        if (!parsed) cells.fail(join("\"", cell, "\" is ", fault, " for ", column));
        value = *parsed;
    }
};

template <class Row, class Visit>
void readLine(Row& row, Visit visit) {
    if constexpr (Record<Row>)
        Row::visitFields(row, visit);
    else
        visitColumns(row, visit);
    visit.cells.endLine();
}

}  // namespace csv

template <class Row>
std::vector<Row> readCsv(std::string_view table, std::string_view text) {
    CsvCells cells(table, text);
    std::vector<Row> rows;
    Row head;
    csv::readLine(head, csv::Names{cells});
    csv::readLine(head, csv::Types{cells});
    while (!cells.atEnd()) csv::readLine(rows.emplace_back(), csv::Values{cells});
    return rows;
}

}  // namespace engine
