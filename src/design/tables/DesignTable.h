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
        if (row < 0 || row >= size()) throwNoDesignRow(Row::kName, row, itemList.size());
        return itemList[static_cast<std::size_t>(row)];
    }
    // For queries that let the last row serve everything above it.
    const Row& atMost(int row) const { return at(row < size() ? row : size() - 1); }
    int size() const { return static_cast<int>(itemList.size()); }
    auto begin() const { return itemList.begin(); }
    auto end() const { return itemList.end(); }

    // From its file, or from a text. What is missing or broken raises std::runtime_error with table and line.
    DesignTable();
    explicit DesignTable(std::string_view csv);

    std::vector<Row> itemList;
};

// Hears the number of every table that is asked for; see GameDesignScriptableObject.
inline void (*onDesignTableUsed)(std::size_t number) = nullptr;

template <class Row>
const DesignTable<Row>& designTable() {
    static const DesignTable<Row> table;
    if (onDesignTableUsed) onDesignTableUsed(Row::kNumber);
    return table;
}

// The list types: DesignRows::SwordmanItemList and so on.
namespace DesignRows {
#define TABLE(name, columns) using name##ItemList = DesignTable<name>;
#include "design/tables/DesignRows.def"
#undef TABLE
}  // namespace DesignRows
