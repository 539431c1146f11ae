/*
 * Loads the design tables: the default constructor reads the table's CSV file and delegates to the
 * text constructor, which parses it into itemList. The template bodies stand here, so the last
 * lines instantiate them for each table in DesignRows.def.
 */
#include "design/tables/DesignTable.h"

#include <stdexcept>

#include "engine/base/AssetFolder.h"
#include "engine/base/Csv.h"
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

}  // namespace

template <class Row>
DesignTable<Row>::DesignTable() try : DesignTable(readTable(Row::kName)) {
} catch (const std::exception&) {
    // The exception goes on after this line, as a constructor's function-try-block rethrows. The
    // static in designTable stays unbuilt, and its next use tries again.
    engine::log::info("<>==### Load Scriptble object null");
}

template <class Row>
DesignTable<Row>::DesignTable(std::string_view csv)
    : itemList(engine::readCsv<Row>(engine::join("design table ", Row::kName), csv)) {}

#define TABLE(name, columns) template class DesignTable<DesignRows::name>;
#include "design/tables/DesignRows.def"
