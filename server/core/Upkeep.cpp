#include "server/core/Upkeep.h"

#include "engine/base/Json.h"
#include "online/wire/Requests.h"

namespace server::upkeep {

void set(Database& database, const std::string& setting) {
    const std::size_t equals = setting.find('=');
    if (equals == std::string::npos || equals == 0) throw std::runtime_error("--set wants NAME=VALUE");
    const std::string name = setting.substr(0, equals), value = setting.substr(equals + 1);
    if (value.empty())
        database.run("DELETE FROM setting WHERE name = $1", {name});
    else
        database.run(
            "INSERT INTO setting (name, value) VALUES ($1, $2) "
            "ON CONFLICT (name) DO UPDATE SET value = excluded.value",
            {name, value});
}

std::vector<Person> called(Database& database, const std::string& name) {
    std::string like = name;  // the database narrows it down
    for (char& c : like)
        if (c == '%' || c == '_' || c == '\\' || c == '"' || static_cast<unsigned char>(c) < ' ') c = '%';
    std::vector<Person> found;
    for (const Row& row : database.run("SELECT uid, made, seen, record FROM player WHERE record LIKE $1",
                                       {"%\"PlayerName\":\"" + like + "\"%"})) {
        const auto record = engine::json::fromText<PlayerDatabaseNode>(row.text(3));
        if (record && record->PlayerName == name) found.push_back({row.text(0), row.number(1), row.number(2)});
    }
    return found;
}

bool remove(Database& database, const std::string& uid) {
    if (database.run("SELECT 1 FROM player WHERE uid = $1", {uid}).empty()) return false;
    database.run("DELETE FROM event WHERE uid = $1", {uid});
    database.run("DELETE FROM player WHERE uid = $1", {uid});  // and with him what refers to him
    return true;
}

}  // namespace server::upkeep
