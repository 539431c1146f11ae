#pragma once
// One connection to what the service keeps, for one thread. The same SQL text serves SQLite and PostgreSQL; values are
// bound as $1, $2 … and never joined into it.
#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace server {

struct Bytes {
    std::string data;
};
using Value = std::variant<std::monostate, std::int64_t, std::string, Bytes>;

// PostgreSQL refuses text that is no proper UTF-8, or holds a zero.
bool isText(std::string_view text);

class Row {
public:
    explicit Row(std::vector<Value> values) : values_(std::move(values)) {}
    bool isNull(std::size_t column) const { return std::holds_alternative<std::monostate>(values_.at(column)); }
    std::int64_t number(std::size_t column) const;      // 0 for what is none
    const std::string& text(std::size_t column) const;  // also of bytes; empty for what is neither

private:
    std::vector<Value> values_;
};
using Rows = std::vector<Row>;

struct DatabaseError : std::runtime_error {
    using std::runtime_error::runtime_error;
};
// The connection broke: what was asked may be asked again.
struct LostDatabase : DatabaseError {
    using DatabaseError::DatabaseError;
};

class Database {
public:
    virtual ~Database() = default;
    virtual Rows run(const std::string& sql, const std::vector<Value>& values = {}) = 0;
    // Several processes share it. They lock rows, where a single one writes all that waits in one go.
    virtual bool isShared() const = 0;
    // False when its disk is nearly full: small things may still be kept, and files not.
    virtual bool hasRoom() const { return true; }
};

}  // namespace server
