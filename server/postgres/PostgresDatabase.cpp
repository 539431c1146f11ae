/*
 * Runs SQL on one PostgreSQL connection through libpq and turns the rows into typed values. The
 * constructor connects; run() binds the values, has prepared() make or find the statement, lets
 * check() turn a failure into an exception, and reads each cell with valueOf(). What is thrown
 * tells the caller what may help: LostDatabase where another attempt on a new connection could
 * succeed, DatabaseError for everything else.
 */
#include "server/postgres/PostgresDatabase.h"

#include <libpq-fe.h>

#include <algorithm>

#include "engine/base/Text.h"

namespace server {

namespace {

constexpr Oid kBytes = 17, kNumbers[] = {20, 21, 23};  // bigint, smallint, integer

struct Clear {
    void operator()(PGresult* result) const { PQclear(result); }
};
using Result = std::unique_ptr<PGresult, Clear>;

// What another attempt on a new connection may get over: the server has gone, is going, or only reads since another
// took its place; or two requests have locked each other out.
bool isPassing(PGconn* connection, const PGresult* result) {
    // A broken connection settles it, whatever the result says. Otherwise the code decides:
    // "57P01" and "40P01" may pass, while "23505", a duplicate key, would come back.
    if (PQstatus(connection) != CONNECTION_OK) return true;
    const char* state = PQresultErrorField(result, PG_DIAG_SQLSTATE);
    const std::string_view code = state ? state : "";
    // Without a code it comes from this side, which has lost the other one.
    return code.empty() || code.starts_with("08") || code.starts_with("57P") || code == "25006" || code == "40001" ||
           code == "40P01";
}

void check(PGconn* connection, const Result& result) {
    // libpq may give no result at all, for instance when memory runs out; PQresultStatus() calls a
    // null one a fatal error, so that ends in an exception too.
    const ExecStatusType status = PQresultStatus(result.get());
    if (status == PGRES_TUPLES_OK || status == PGRES_COMMAND_OK) return;
    const std::string what = engine::join("database: ", engine::trim(PQerrorMessage(connection)));
    if (isPassing(connection, result.get())) throw LostDatabase(what);
    throw DatabaseError(what);
}

Value valueOf(const PGresult* result, int row, int column) {
    // Asked first, since PQgetvalue() gives an empty string for a null as well, and the two would
    // look the same.
    if (PQgetisnull(result, row, column)) return {};
    const char* text = PQgetvalue(result, row, column);
    const Oid type = PQftype(result, column);
    if (type == kBytes) {
        std::size_t size = 0;
        // Bytes come as escaped text. The size is taken along because they may hold zeros, and
        // libpq's own memory goes back through PQfreemem().
        const std::unique_ptr<unsigned char, decltype(&PQfreemem)> bytes(
            PQunescapeBytea(reinterpret_cast<const unsigned char*>(text), &size), &PQfreemem);
        return Bytes{std::string(reinterpret_cast<const char*>(bytes.get()), size)};
    }
    if (std::ranges::find(kNumbers, type) != std::end(kNumbers)) return std::int64_t(std::strtoll(text, nullptr, 10));
    return std::string(text, static_cast<std::size_t>(PQgetlength(result, row, column)));
}

}  // namespace

void PostgresDatabase::Close::operator()(PGconn* connection) const { PQfinish(connection); }

PostgresDatabase::PostgresDatabase(const std::string& connection) : connection_(PQconnectdb(connection.c_str())) {
    if (PQstatus(connection_.get()) != CONNECTION_OK)
        throw LostDatabase(engine::join("database: ", engine::trim(PQerrorMessage(connection_.get()))));
    PQsetNoticeProcessor(
        connection_.get(), [](void*, const char*) {}, nullptr);
}

const std::string& PostgresDatabase::prepared(const std::string& sql) {
    auto found = statements_.find(sql);
    if (found == statements_.end()) {
        const std::string name = engine::join('s', statements_.size());
        check(connection_.get(), Result(PQprepare(connection_.get(), name.c_str(), sql.c_str(), 0, nullptr)));
        // Kept only once the server has accepted it: a failure throws above, and the next
        // statement then takes the same name, such as s0.
        found = statements_.emplace(sql, name).first;
    }
    return found->second;
}

Rows PostgresDatabase::run(const std::string& sql, const std::vector<Value>& values) {
    // These own the digits that data points to, so the vector must keep its size until the call is
    // over.
    std::vector<std::string> numbers(values.size());
    std::vector<const char*> data(values.size());
    std::vector<int> sizes(values.size()), formats(values.size());
    for (std::size_t i = 0; i < values.size(); ++i) {
        if (const auto* number = std::get_if<std::int64_t>(&values[i])) {
            numbers[i] = std::to_string(*number);
            data[i] = numbers[i].c_str();
        } else if (const auto* text = std::get_if<std::string>(&values[i])) {
            data[i] = text->c_str();
        } else if (const auto* bytes = std::get_if<Bytes>(&values[i])) {
            data[i] = bytes->data.data();
            sizes[i] = static_cast<int>(bytes->data.size());
            formats[i] = 1;  // as they are
        }
    }
    PGconn* connection = connection_.get();
    // Without values PQexec() may take several statements in one text, which a prepared one can't,
    // and gives the result of the last. A value left at null in data becomes an SQL NULL.
    const Result result(values.empty()
                            ? PQexec(connection, sql.c_str())
                            : PQexecPrepared(connection, prepared(sql).c_str(), static_cast<int>(values.size()),
                                             data.data(), sizes.data(), formats.data(), 0));
    check(connection, result);
    Rows rows;
    for (int row = 0; row < PQntuples(result.get()); ++row) {
        std::vector<Value> found;
        for (int column = 0; column < PQnfields(result.get()); ++column)
            found.push_back(valueOf(result.get(), row, column));
        rows.emplace_back(std::move(found));
    }
    return rows;
}

}  // namespace server
