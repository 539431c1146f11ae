/*
 * Keeps one SQLite connection, on a file or in memory, and runs SQL text with numbered values on
 * it. run() looks up the statement by its text, binds the values, steps it to the end and hands
 * back the rows as copies, so that nothing of SQLite's memory leaves it. The statements stay
 * prepared between calls and belong to the connection. An error that SQLite reports while opening,
 * preparing, binding or stepping becomes a DatabaseError with SQLite's own message.
 */
#include "server/core/SqliteDatabase.h"

#include <sqlite3.h>

#include <filesystem>

#include "engine/base/Text.h"

namespace server {

void SqliteDatabase::Close::operator()(sqlite3* database) const { sqlite3_close(database); }
void SqliteDatabase::Close::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

SqliteDatabase::SqliteDatabase(const engine::files::Path& file) {
    sqlite3* opened = nullptr;
    const int result = sqlite3_open(file.empty() ? ":memory:" : file.c_str(), &opened);
    // SQLite hands out a connection even when opening fails. It is owned before the check, so that
    // fail() can read its message and it is closed when the exception leaves.
    database_.reset(opened);
    if (result != SQLITE_OK) fail("can't open " + file.string());
    sqlite3_busy_timeout(opened, 10'000);  // while somebody changes a setting from outside
    run("PRAGMA journal_mode=WAL", {});
    run("PRAGMA synchronous=FULL", {});
    // SQLite doesn't check references by default, and each connection has to ask for it.
    run("PRAGMA foreign_keys=ON", {});
    run("ATTACH ':memory:' AS live", {});  // open rooms end with the process
}

Rows SqliteDatabase::run(const std::string& sql, const std::vector<Value>& values) {
    sqlite3_stmt* statement = prepared(sql);
    // Works on each way out, also by an exception. A statement left between two rows would hold
    // its read open, and its bindings would point at values that the caller has dropped.
    struct Reset {
        sqlite3_stmt* statement;
        ~Reset() {
            sqlite3_reset(statement);
            sqlite3_clear_bindings(statement);
        }
    } reset{statement};

    for (std::size_t i = 0; i < values.size(); ++i) {
        // Counts from 1: values[0] is bound to $1. SQLite answers 0 for a name that the statement
        // lacks, so one value too many is an error, while a parameter without a value stays NULL.
        const int at = sqlite3_bind_parameter_index(statement, engine::join('$', i + 1).c_str());
        if (at == 0) fail("a value that is not asked for");
        int result = SQLITE_OK;
        // SQLITE_STATIC lets SQLite use the memory without a copy, as `values` lives until the
        // last step. A value of none of these three kinds binds nothing and stays NULL.
        if (const auto* number = std::get_if<std::int64_t>(&values[i]))
            result = sqlite3_bind_int64(statement, at, *number);
        else if (const auto* text = std::get_if<std::string>(&values[i]))
            result = sqlite3_bind_text64(statement, at, text->data(), text->size(), SQLITE_STATIC, SQLITE_UTF8);
        else if (const auto* bytes = std::get_if<Bytes>(&values[i]))
            result = sqlite3_bind_blob64(statement, at, bytes->data.data(), bytes->data.size(), SQLITE_STATIC);
        if (result != SQLITE_OK) fail("bind");
    }

    Rows rows;
    int result;
    while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
        std::vector<Value> row;
        for (int i = 0; i < sqlite3_column_count(statement); ++i) {
            // SQLite wants the pointer asked for before the size. The size counts and not a zero
            // byte, and for an empty blob the pointer is null.
            const auto content = [&] {
                const auto* from = static_cast<const char*>(sqlite3_column_blob(statement, i));
                return std::string(from ? from : "", static_cast<std::size_t>(sqlite3_column_bytes(statement, i)));
            };
            switch (sqlite3_column_type(statement, i)) {
                case SQLITE_INTEGER: row.emplace_back(std::int64_t(sqlite3_column_int64(statement, i))); break;
                case SQLITE_TEXT: row.emplace_back(content()); break;
                case SQLITE_BLOB: row.emplace_back(Bytes{content()}); break;
                default: row.emplace_back();
            }
        }
        rows.emplace_back(std::move(row));
    }
    if (result != SQLITE_DONE) fail("step");
    return rows;
}

bool SqliteDatabase::hasRoom() const {
    constexpr std::uintmax_t kLeast = 16 * 1024 * 1024;
    const char* file = sqlite3_db_filename(database_.get(), "main");
    if (!file || !*file) return true;  // in memory
    std::error_code error;
    const auto space = std::filesystem::space(file, error);
    // Space that can't be measured counts as enough.
    return error || space.available >= kLeast;
}

sqlite3_stmt* SqliteDatabase::prepared(const std::string& sql) {
    // The whole text is the key, so what changes from call to call belongs into parameters. After
    // a failure the entry stays empty, and the next call prepares it again.
    auto& statement = statements_[sql];
    if (!statement) {
        sqlite3_stmt* made = nullptr;
        if (sqlite3_prepare_v2(database_.get(), sql.c_str(), static_cast<int>(sql.size()), &made, nullptr) != SQLITE_OK)
            fail(sql);
        statement.reset(made);
    }
    return statement.get();
}

void SqliteDatabase::fail(const std::string& what) const {
    throw DatabaseError(engine::join("database: ", what, ": ", sqlite3_errmsg(database_.get())));
}

}  // namespace server
