/*
 * Keeps one connection and the names of the statements prepared on it; both belong together, since
 * the server knows such names only within their session.
 */
#pragma once
#include <unordered_map>

#include "server/core/Database.h"

// Declared here so that users of this header don't need libpq's.
struct pg_conn;

namespace server {

class PostgresDatabase : public Database {
public:
    explicit PostgresDatabase(const std::string& connection);  // "host=… dbname=…", or a postgresql:// address
    Rows run(const std::string& sql, const std::vector<Value>& values) override;
    bool isShared() const override { return true; }

private:
    const std::string& prepared(const std::string& sql);

    struct Close {
        void operator()(pg_conn* connection) const;
    };
    std::unique_ptr<pg_conn, Close> connection_;
    std::unordered_map<std::string, std::string> statements_;  // their names
};

}  // namespace server
