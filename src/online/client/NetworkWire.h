#pragma once
// The online service over HTTP and WebSocket: with sockets of our own on the desktop, with the page's in a browser.
// There an empty address stands for the service that offers the page.
#include <memory>
#include <string>

#include "engine/base/Files.h"
#include "online/client/WayBack.h"

namespace online {

class NetworkWire : public Wire {
public:
    // Throws a std::runtime_error that says what is wrong with the address; see Address.h. `authority`: the certificate
    // that vouches for the service, in place of the system's.
    NetworkWire(engine::World& world, const std::string& address, const engine::files::Path& authority = {});
    ~NetworkWire() override;
    void ask(Request request, std::function<void(Answer)> done) override;
    std::unique_ptr<PlayLine> openPlay(PlayListener& listener, const std::string& node,
                                       const std::string& key) override;

    struct Road;

private:
    std::shared_ptr<WayBack> back_;
    std::shared_ptr<Road> road_;
};

}  // namespace online
