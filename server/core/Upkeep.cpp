#include "server/core/Upkeep.h"

#include <cstdlib>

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

bool exchange(Database& database, const std::string& uid) {
    const std::string record = "playerstuffdata", aside = "aside_", number = "\"SyncXp\":";
    auto read = [&](const std::string& name) {
        const Rows rows = database.run("SELECT bytes FROM file WHERE uid = $1 AND name = $2", {uid, name});
        return rows.empty() ? std::string() : rows[0].text(0);
    };
    // Devices take what is further on than their own.
    const std::string present = read(record);
    std::string other = read(aside + record);
    const std::size_t now = present.find(number), then = other.find(number);
    if (now == std::string::npos || then == std::string::npos) return false;
    const long long count = std::atoll(present.c_str() + now + number.size());
    const std::size_t from = then + number.size(), to = other.find_first_not_of("0123456789", from);
    other.replace(from, to - from, std::to_string(count + 1));
    database.run("UPDATE file SET bytes = $3 WHERE uid = $1 AND name = $2", {uid, aside + record, Bytes{other}});
    auto rename = [&](const std::string& from, const std::string& to) {
        database.run("UPDATE file SET name = $3 WHERE uid = $1 AND name = $2", {uid, from, to});
    };
    for (const std::string name : {"playerdata", "playerdecksdata", "playerstuffdata"}) {
        rename(name, "exchange");
        rename(aside + name, name);
        rename("exchange", aside + name);
    }
    return true;
}

}  // namespace server::upkeep
