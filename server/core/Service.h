#pragma once
// The online service without its sockets. It lives on one thread, its home; the database has threads of its own, and
// so has what takes long.
#include <functional>
#include <memory>
#include <string>

#include "online/wire/Requests.h"
#include "online/wire/Wire.h"
#include "server/core/Api.h"
#include "server/core/Identities.h"
#include "server/core/Rooms.h"
#include "server/core/Store.h"

namespace server {

class Service {
public:
    using Post = std::function<void(std::function<void()>)>;  // runs a call at home, from any thread
    struct Options {
        Store::Open open;
        int databaseThreads = 1;
        std::string node, region = "us";  // of this process
        IdentityProviders providers;
        std::vector<online::Setting> firstSettings;  // unless they have been set already
        std::function<double()> now;                 // seconds since 1970; empty: the system's
    };
    // Throws a DatabaseError when the database can't be used.
    Service(Options options, Post post);
    ~Service();

    // Everything below: at home.
    void tick();  // several times a second
    // Exactly one answer, at home. `address`: where the request comes from.
    void ask(online::Request request, std::string address, std::function<void(online::Answer)> done);
    // Who opens a play line; its player then goes to the rooms. Status 200, or as for a request.
    void greet(const std::string& key, const std::string& address,
               std::function<void(int status, const std::string& uid)> done);
    Rooms& rooms() { return rooms_; }
    const Limits& limits() const { return *limits_; }
    // Settings of these names: services of other regions, and those whose pages may play here.
    struct Neighbours {
        std::string regions, pages;
    };
    const Neighbours& neighbours() const { return neighbours_; }
    std::size_t waiting() const { return store_.waiting(); }

private:
    void readSettings();
    void run(std::function<online::Answer(Database&)> job, std::function<void(online::Answer)> done);
    void tellHealth(std::function<void(online::Answer)> done);
    void prove(const online::Request& request, const std::string& address, std::function<void(online::Answer)> done);

    const Post post_;
    const std::function<double()> now_;
    const std::string boot_;
    Api api_;
    std::shared_ptr<const Limits> limits_ = std::make_shared<Limits>();
    Neighbours neighbours_;
    Meter addresses_{60};
    double settingsAt_ = 0, cleanAt_ = 0;
    double isWritable_ = 0;  // until then nobody tries again
    Store store_;            // its threads use what stands above
    Identities identities_;
    StoredOpenRooms openRooms_;
    Rooms rooms_;
};

}  // namespace server
