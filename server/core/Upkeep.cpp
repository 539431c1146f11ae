/*
 * Changes settings and players directly in the database. set() checks the name and the value
 * before it stores them, by the list of remote values, the limits or the players, as the name
 * demands. The other functions find players by name, delete one, or swap his files with those put
 * aside. None of them begins a transaction, so their steps hold together only through the
 * caller's. A refused setting throws, while remove() and exchange() return false when they find
 * nothing to work on.
 */
#include "server/core/Upkeep.h"

#include <algorithm>
#include <cstdlib>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/wire/Address.h"
#include "online/wire/RemoteValues.h"
#include "online/wire/Requests.h"
#include "server/core/Limits.h"

namespace server::upkeep {

namespace {

using engine::join;
using online::RemoteValue;
using Problem = std::runtime_error;

constexpr std::string_view kLimit = "limit_", kShutOut = "shut_out_";
// Takes the fifth argument of each UNIT in the list, so a unit added there is accepted as a value
// without a change here.
constexpr std::string_view kCards[] = {
#define UNIT(class, race, table, row, design, ...) design,
#include "names/UnitClasses.def"
};

const RemoteValue* remoteValue(std::string_view name) {
    const auto* const found = std::ranges::find(online::kRemoteValues, name, &RemoteValue::name);
    return found == std::end(online::kRemoteValues) ? nullptr : found;
}

// The beginning of the name decides who is asked: for limit_guests a passing Limits is asked for
// "guests", for shut_out_ID the table of players, and for the rest the remote values.
bool isKnown(Database& database, const std::string& name) {
    if (name.starts_with(kLimit)) return Limits().set(name.substr(kLimit.size()), 0);
    if (!name.starts_with(kShutOut)) return remoteValue(name);
    return !database.run("SELECT 1 FROM player WHERE uid = $1", {name.substr(kShutOut.size())}).empty();
}

std::string allNames() {
    std::string names;
    for (const RemoteValue& value : online::kRemoteValues) names += join(value.name, " ");
    auto visit = [&](std::string_view limit, int) { names += join(kLimit, limit, " "); };
    Limits limits;
    Limits::visitFields(limits, visit);
    return names + "shut_out_ID";
}

int numberIn(std::string_view text) {
    const auto number = engine::parseInt(text);
    return number ? *number : throw Problem("that is no whole number");
}

// Sets the value in a fresh Limits and has the fields told again. If another number comes back
// under this name, the value is refused and that number offered instead.
void checkLimit(std::string_view name, int value) {
    Limits limits;
    limits.set(name, value);
    auto visit = [&](std::string_view limit, int nearest) {
        if (limit == name && nearest != value) throw Problem(join("the nearest that works is ", nearest));
    };
    Limits::visitFields(limits, visit);
}

// "https://play.example.org": so a browser says where its page is from.
void checkPage(std::string_view text) {
    if (!text.ends_with("/" + online::Address::of(text).name)) throw Problem("nothing follows the name here");
}

void checkRegion(std::string_view code) {
    // Takes the character as unsigned, since std::isalnum() is undefined for the negative values
    // that bytes above 127 have where char is signed.
    const auto belongs = [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; };
    if (code.empty() || !std::ranges::all_of(code, belongs)) throw Problem(join("\"", code, "\" is no region"));
}

// Returns when the value fits its kind, and throws otherwise. In a list one bad entry spoils the
// whole value.
void checkRemote(RemoteValue::Kind kind, const std::string& value) {
    switch (kind) {
        case RemoteValue::TEXT: return;
        case RemoteValue::DIFFERENCE: numberIn(value); return;
        case RemoteValue::NUMBER:
            if (numberIn(value) < 0) throw Problem("it can't be below 0");
            return;
        case RemoteValue::UNIT: {
            const auto isIt = [&](std::string_view card) { return engine::equalIgnoringCase(card, value); };
            if (!isIt("NONE") && std::ranges::none_of(kCards, isIt)) throw Problem("no unit has that name");
            return;
        }
        case RemoteValue::LINK:
            if (!value.starts_with("https://")) throw Problem("a link begins with https://");
            return;
        case RemoteValue::CODES:
            for (const std::string& code : engine::split(value, ';')) checkRegion(code);
            return;
        case RemoteValue::PLACES:
            for (const std::string& place : engine::split(value, ';')) {
                // In "us=example.org" equals is 2, so the region is "us" and the address starts at
                // 3. Without "=" both ends are held at the size: the whole is the region and the
                // address is empty. Otherwise npos + 1 would wrap to 0 and the region would be
                // read as the address too.
                const std::size_t equals = std::min(place.find('='), place.size());
                checkRegion(place.substr(0, equals));
                online::Address::of(place.substr(std::min(equals + 1, place.size())));
            }
            return;
        case RemoteValue::PAGES:
            for (const std::string& page : engine::split(value, ';')) checkPage(page);
            return;
    }
}

}  // namespace

void set(Database& database, const std::string& setting) {
    // Only the first "=" divides, so a value may contain more: "a=b=c" is the name "a" with the
    // value "b=c".
    const std::size_t equals = setting.find('=');
    if (equals == std::string::npos || equals == 0) throw Problem("--set wants NAME=VALUE");
    const std::string name = setting.substr(0, equals), value = setting.substr(equals + 1);
    // What is there already may be for a service of another version.
    const bool isThere = !database.run("SELECT 1 FROM setting WHERE name = $1", {name}).empty();
    // A name that is stored but not known passes with its value unchecked, so it can still be
    // changed or removed, such as the shut_out_ID of a player who is gone.
    if (!isKnown(database, name)) {
        if (name.starts_with(kShutOut) && !isThere) throw Problem("there is no player " + name.substr(kShutOut.size()));
        if (!isThere) throw Problem(join("there is no setting ", name, ", only ", allNames()));
    } else if (!value.empty()) {
        // Puts the setting before the reason, as in "limit_guests=x: that is no whole number".
        try {
            if (const RemoteValue* remote = remoteValue(name)) checkRemote(remote->kind, value);
            if (name.starts_with(kLimit)) checkLimit(name.substr(kLimit.size()), numberIn(value));
        } catch (const Problem& problem) {
            throw Problem(join(setting, ": ", problem.what()));
        }
    }
    if (value.empty())
        database.run("DELETE FROM setting WHERE name = $1", {name});
    else
        database.run(
            "INSERT INTO setting (name, value) VALUES ($1, $2) "
            "ON CONFLICT (name) DO UPDATE SET value = excluded.value",
            {name, value});
}

std::vector<Person> called(Database& database, const std::string& name) {
    // Characters with a meaning in LIKE or JSON become "%", so the query finds too many rather
    // than too few. "a_b" is searched as "a%b", which also fits "axxb"; the comparison with
    // PlayerName below drops that one.
    std::string like = name;  // the database narrows it down
    for (char& c : like)
        if (c == '%' || c == '_' || c == '\\' || c == '"' || static_cast<unsigned char>(c) < ' ') c = '%';
    std::vector<Person> found;
    // The pattern fits only records written without a space after the colon.
    for (const Row& row : database.run("SELECT uid, made, seen, record FROM player WHERE record LIKE $1",
                                       {"%\"PlayerName\":\"" + like + "\"%"})) {
        const auto record = engine::json::fromText<PlayerDatabaseNode>(row.text(3));
        if (record && record->PlayerName == name) found.push_back({row.text(0), row.number(1), row.number(2)});
    }
    return found;
}

bool remove(Database& database, const std::string& uid) {
    if (database.run("SELECT 1 FROM player WHERE uid = $1", {uid}).empty()) return false;
    // A table can't be a parameter, so its name goes into the text, which gives three fixed
    // statements to keep prepared.
    for (const std::string table : {"event", "room", "word"})
        database.run("DELETE FROM " + table + " WHERE uid = $1", {uid});
    database.run("DELETE FROM player WHERE uid = $1", {uid});  // and with him what refers to him
    return true;
}

// Swaps the three files of a player with their "aside_" copies, after raising the number in the
// record that returns. Nothing is written before both numbers and all three copies are found, so
// false means that nothing has changed.
bool exchange(Database& database, const std::string& uid) {
    const std::string record = "playerstuffdata", aside = "aside_", number = "\"SyncXp\":";
    const std::string files[] = {"playerdata", "playerdecksdata", record};
    auto read = [&](const std::string& name) {
        const Rows rows = database.run("SELECT bytes FROM file WHERE uid = $1 AND name = $2", {uid, name});
        return rows.empty() ? std::string() : rows[0].text(0);
    };
    // Devices take what is further on than their own. One that plays just now goes on counting, and would soon put its
    // kingdom over this one.
    constexpr long long kFarAhead = 1'000'000;
    const std::string present = read(record);
    std::string other = read(aside + record);
    const std::size_t now = present.find(number), then = other.find(number);
    // A file that isn't there reads as empty text, and so lacks the number as well.
    if (now == std::string::npos || then == std::string::npos) return false;
    // A line that was cut has put only a part of it aside.
    if (std::ranges::any_of(files, [&](const std::string& name) { return read(aside + name).empty(); })) return false;
    const long long count = std::atoll(present.c_str() + now + number.size());
    // Only the digits are replaced. With "SyncXp":2500 in the present record, the one put aside
    // gets 1002500, whatever it held before.
    const std::size_t from = then + number.size(), to = other.find_first_not_of("0123456789", from);
    other.replace(from, to - from, std::to_string(count + kFarAhead));
    database.run("UPDATE file SET bytes = $3 WHERE uid = $1 AND name = $2", {uid, aside + record, Bytes{other}});
    auto rename = [&](const std::string& from, const std::string& to) {
        database.run("UPDATE file SET name = $3 WHERE uid = $1 AND name = $2", {uid, from, to});
    };
    // Goes by way of a third name. Renamed directly, both files would have the same name for a
    // moment, and the next UPDATE could not tell them apart. As the present files end up aside,
    // another exchange brings them back.
    for (const std::string& name : files) {
        rename(name, "exchange");
        rename(aside + name, name);
        rename("exchange", aside + name);
    }
    return true;
}

}  // namespace server::upkeep
