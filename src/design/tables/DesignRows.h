#pragma once
// One struct a design table, with its columns as the table names them. Always write DesignRows::Giant: some rows share
// their short names with unit classes.
#include <string>
#include <string_view>

namespace DesignRows {

enum class Number {
#define TABLE(name, columns) name,
#include "design/tables/DesignRows.def"
#undef TABLE
    COUNT
};
inline constexpr std::size_t kTables = static_cast<std::size_t>(Number::COUNT);

#define I(column) int column = 0;
#define F(column) float column = 0;
#define T(column) std::string column;
#define TABLE(name, columns)                                                           \
    struct name {                                                                      \
        static constexpr std::string_view kName = #name;                               \
        static constexpr std::size_t kNumber = static_cast<std::size_t>(Number::name); \
        columns                                                                        \
    };
#include "design/tables/DesignRows.def"
#undef TABLE
#undef I
#undef F
#undef T

// Calls visit(name, field) for every column in order.
#define I(column) visit(#column, row.column);
#define F(column) visit(#column, row.column);
#define T(column) visit(#column, row.column);
#define TABLE(name, columns)                     \
    template <class Visit>                       \
    void visitColumns(name& row, Visit& visit) { \
        columns                                  \
    }
#include "design/tables/DesignRows.def"
#undef TABLE
#undef I
#undef F
#undef T

}  // namespace DesignRows
