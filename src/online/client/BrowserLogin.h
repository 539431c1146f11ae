#pragma once
// Signs the player in at an OpenID Connect provider, whose page a web browser shows him.
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/scene/World.h"

namespace online {

class BrowserLogin {
public:
    struct Proof {
        std::string code, verifier, nonce, redirect;
    };
    static bool isPossible();  // a page without HTTPS has no way back from the provider
    // `done` comes once, in a later frame: nothing when the player has not signed in within 2 minutes, or refused.
    BrowserLogin(engine::World& world, const std::string& page, std::function<void(std::optional<Proof>)> done);
    ~BrowserLogin();  // stops waiting, and says nothing any more
    BrowserLogin(const BrowserLogin&) = delete;

private:
    struct Visit;
    std::unique_ptr<Visit> visit_;
};

}  // namespace online
