#include "server/core/OpenRooms.h"

namespace server {

namespace {
constexpr std::int64_t kOldest = 30'000;  // ms; nobody waits so long, so what is older was left by a crash
}

void StoredOpenRooms::add(const Room& room, std::function<void(bool)> done) {
    store_.run(
        [=, this, now = milliseconds()](Database& database) {
            database.run("DELETE FROM room WHERE opened < $1 OR uid = $2", {now - kOldest, room.uid});
            database.run(
                "INSERT INTO room (id, node, uid, version, region, level, opened) VALUES ($1, $2, $3, $4, $5, $6, $7)",
                {room.id, room.node, room.uid, room.version, region_, room.level, now});
        },
        [this, done = std::move(done)](bool isGood) { post_([done, isGood] { done(isGood); }); });
}

void StoredOpenRooms::remove(const std::string& id) {
    store_.run([id](Database& database) { database.run("DELETE FROM room WHERE id = $1", {id}); }, [](bool) {});
}

void StoredOpenRooms::take(const std::string& uid, const std::string& version, int from, int to,
                           std::function<void(std::optional<Room>)> done) {
    auto found = std::make_shared<std::optional<Room>>();
    store_.run(
        [=, this, now = milliseconds()](Database& database) {
            found->reset();
            const std::string sql =
                "DELETE FROM room WHERE id = (SELECT id FROM room WHERE version = $1 AND region = $2 "
                "AND level BETWEEN $3 AND $4 AND uid <> $5 AND opened > $6 ORDER BY opened LIMIT 1";
            const Rows rows = database.run(
                sql + (database.isShared() ? " FOR UPDATE SKIP LOCKED" : "") + ") RETURNING id, node, uid, level",
                {version, region_, from, to, uid, now - kOldest});
            if (!rows.empty())
                *found = Room{rows[0].text(0), rows[0].text(1), rows[0].text(2), version,
                              static_cast<int>(rows[0].number(3))};
        },
        [this, found, done = std::move(done)](bool) { post_([found, done] { done(std::move(*found)); }); });
}

}  // namespace server
