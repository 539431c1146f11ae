#pragma once
#include <functional>
#include <optional>
#include <string>

#include "server/core/Store.h"

namespace server {

// Rooms in which somebody waits, of all processes.
class OpenRooms {
public:
    struct Room {
        std::string id, node, uid, version;
        int level = 0;
    };
    virtual ~OpenRooms() = default;
    // All answers come in a later call.
    virtual void add(const Room& room, std::function<void(bool isGood)> done) = 0;
    virtual void remove(const std::string& id) = 0;
    // Takes the oldest room that fits out of the list, so that nobody else gets it.
    virtual void take(const std::string& uid, const std::string& version, int from, int to,
                      std::function<void(std::optional<Room>)> done) = 0;
};

// The table that all processes share.
class StoredOpenRooms : public OpenRooms {
public:
    // `post` runs a call on the thread of the rooms; `now`: seconds since 1970.
    StoredOpenRooms(Store& store, std::string region, std::function<void(std::function<void()>)> post,
                    std::function<double()> now)
        : store_(store), region_(std::move(region)), post_(std::move(post)), now_(std::move(now)) {}
    void add(const Room& room, std::function<void(bool)> done) override;
    void remove(const std::string& id) override;
    void take(const std::string& uid, const std::string& version, int from, int to,
              std::function<void(std::optional<Room>)> done) override;

private:
    std::int64_t milliseconds() const { return static_cast<std::int64_t>(now_() * 1000); }
    Store& store_;
    const std::string region_;
    const std::function<void(std::function<void()>)> post_;
    const std::function<double()> now_;
};

}  // namespace server
