/*
 * Declares the Database that stands on a single SQLite connection and reuses its prepared
 * statements.
 */
#pragma once
#include <unordered_map>

#include "engine/base/Files.h"
#include "server/core/Database.h"

struct sqlite3;
struct sqlite3_stmt;

namespace server {

class SqliteDatabase : public Database {
public:
    explicit SqliteDatabase(const engine::files::Path& file);  // empty: in memory
    Rows run(const std::string& sql, const std::vector<Value>& values) override;
    bool isShared() const override { return false; }
    bool hasRoom() const override;

private:
    sqlite3_stmt* prepared(const std::string& sql);
    [[noreturn]] void fail(const std::string& what) const;

    struct Close {
        void operator()(sqlite3* database) const;
        void operator()(sqlite3_stmt* statement) const;
    };
    // Has to stand before the statements: members are destroyed from the last to the first, and
    // sqlite3_close() refuses while a statement is not finalized.
    std::unique_ptr<sqlite3, Close> database_;
    std::unordered_map<std::string, std::unique_ptr<sqlite3_stmt, Close>> statements_;
};

}  // namespace server
