#pragma once
// The design tables: one CSV a table in assets/ScriptableObject, one row type each in DesignRows.def.
//
//   for (const DesignRows::Unlock& row : designTable<DesignRows::Unlock>()) …
//   designTable<DesignRows::Swordman>().at(level - 1).Cost
//
// A table is read once, at its first use, and never changes. Rows are addressed by position; their ids may have gaps.
// Only design/ reads tables; everybody else asks DesignHelper.
#include <string>
#include <string_view>
#include <vector>

#include "design/tables/DesignRows.h"

// What a broken table or a row that does not exist raises.
[[noreturn]] void throwNoDesignRow(std::string_view table, int row, std::size_t rows);

template <class Row>
class DesignTable {
public:
    // Levels also come from files and from the other device, so a row may well be missing.
    const Row& at(int row) const {
        if (row < 0 || row >= size()) throwNoDesignRow(Row::kName, row, rows_.size());
        return rows_[static_cast<std::size_t>(row)];
    }
    // For queries that let the last row serve everything above it.
    const Row& atMost(int row) const { return at(row < size() ? row : size() - 1); }
    int size() const { return static_cast<int>(rows_.size()); }
    auto begin() const { return rows_.begin(); }
    auto end() const { return rows_.end(); }

    explicit DesignTable(std::string_view csv);  // raises std::runtime_error with table and line

private:
    std::vector<Row> rows_;
};

std::string readDesignTable(std::string_view name);

template <class Row>
const DesignTable<Row>& designTable() {
    static const DesignTable<Row> table(readDesignTable(Row::kName));
    return table;
}
