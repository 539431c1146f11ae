#include "design/tables/DesignTable.h"

#include <stdexcept>

#include "engine/base/AssetFolder.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "names/AssetNames.h"

void throwNoDesignRow(std::string_view table, int row, std::size_t rows) {
    throw std::out_of_range(engine::join("design table ", table, " has ", rows, " rows, but no row ", row));
}

namespace {

std::string readTable(std::string_view name) {
    auto path = engine::assetFolder() / GAME_PATH::DESIGN_SCO_RESOURCE_PATH / engine::join(name, "ItemList.csv");
    if (auto csv = engine::files::read(path)) return *std::move(csv);
    throw std::runtime_error(engine::join("design table ", name, " is missing"));
}

// Walks over the cells of a table. Texts stand in double quotes, so that they may hold commas.
class Cells {
public:
    Cells(std::string_view table, std::string_view csv) : table_(table), rest_(csv) {}

    bool atEnd() const { return rest_.empty(); }
    void endLine() {
        if (!lineEnded_) fail("too many cells");
        lineEnded_ = false;
        ++line_;
    }
    std::string_view next() {
        if (lineEnded_) fail("too few cells");
        std::string_view cell;
        if (rest_.starts_with('"')) {
            rest_.remove_prefix(1);
            cell = upTo(rest_.find('"'));
            rest_.remove_prefix(1);
            if (!rest_.empty() && rest_[0] != ',' && rest_[0] != '\n') fail("text goes on after its quote");
        } else {
            cell = upTo(std::min(rest_.find_first_of(",\n"), rest_.size()));
        }
        lineEnded_ = rest_.empty() || rest_[0] == '\n';
        if (!rest_.empty()) rest_.remove_prefix(1);
        return cell;
    }
    [[noreturn]] void fail(std::string_view what) const {
        throw std::runtime_error(engine::join("design table ", table_, ", line ", line_, ": ", what));
    }

private:
    std::string_view upTo(std::size_t end) {
        if (end == std::string_view::npos) fail("text without its end");
        std::string_view cell = rest_.substr(0, end);
        rest_.remove_prefix(end);
        return cell;
    }

    std::string_view table_, rest_;
    int line_ = 1;
    bool lineEnded_ = false;
};

// The two head lines must name the columns of the row type and their types.
struct Names {
    Cells& cells;
    template <class T>
    void operator()(std::string_view column, T&) {
        expect(cells, column);
    }
    static void expect(Cells& cells, std::string_view wanted) {
        std::string_view cell = cells.next();
        if (cell != wanted) cells.fail(engine::join("\"", cell, "\" stands where \"", wanted, "\" belongs"));
    }
};
struct Types {
    Cells& cells;
    void operator()(std::string_view, int&) { Names::expect(cells, "int"); }
    void operator()(std::string_view, float&) { Names::expect(cells, "float"); }
    void operator()(std::string_view, std::string&) { Names::expect(cells, "text"); }
};
struct Values {
    Cells& cells;
    void operator()(std::string_view column, int& value) { number(column, value, engine::parseInt); }
    void operator()(std::string_view column, float& value) { number(column, value, engine::parseFloat); }
    void operator()(std::string_view, std::string& value) { value = cells.next(); }

    template <class Number>
    void number(std::string_view column, Number& value, std::optional<Number> (*parse)(std::string_view)) {
        std::string_view cell = cells.next();
        auto parsed = parse(cell);
        if (!parsed) cells.fail(engine::join("\"", cell, "\" is no number for ", column));
        value = *parsed;
    }
};

template <class Row, class Visit>
void readLine(Row& row, Visit visit) {
    visitColumns(row, visit);
    visit.cells.endLine();
}

}  // namespace

template <class Row>
DesignTable<Row>::DesignTable() try : DesignTable(readTable(Row::kName)) {
} catch (const std::exception&) {
    engine::log::info("<>==### Load Scriptble object null");
}

template <class Row>
DesignTable<Row>::DesignTable(std::string_view csv) {
    Cells cells(Row::kName, csv);
    Row head;
    readLine(head, Names{cells});
    readLine(head, Types{cells});
    while (!cells.atEnd()) readLine(itemList.emplace_back(), Values{cells});
}

#define TABLE(name, columns) template class DesignTable<DesignRows::name>;
#include "design/tables/DesignRows.def"
