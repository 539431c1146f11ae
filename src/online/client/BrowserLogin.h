#pragma once
// Signs the player in at an OpenID Connect provider: his browser shows the provider's page and brings the proof back to
// a port of this machine.
#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <thread>

#include "online/client/WayBack.h"

namespace online {

class BrowserLogin {
public:
    struct Proof {
        std::string code, verifier, nonce, redirect;
    };
    // `done` comes once, in a later frame: nothing when the player has not signed in within 2 minutes, or refused.
    BrowserLogin(engine::World& world, const std::string& page, std::function<void(std::optional<Proof>)> done);
    ~BrowserLogin();  // stops waiting, and says nothing any more
    BrowserLogin(const BrowserLogin&) = delete;

private:
    void finish(std::optional<Proof> proof);
    void wait(int listener, std::string state);

    std::shared_ptr<WayBack> back_;
    const std::shared_ptr<std::function<void(std::optional<Proof>)>>
        done_;  // what is on its way asks if it still lives
    Proof proof_;
    std::atomic<bool> isOver_ = false;
    std::thread thread_;
};

}  // namespace online
