// A page has no port for the way back, so accounts elsewhere are refused here.
#include "online/client/BrowserLogin.h"

namespace online {

struct BrowserLogin::Visit {};

BrowserLogin::BrowserLogin(engine::World& world, const std::string&, std::function<void(std::optional<Proof>)> done) {
    world.post([done = std::move(done)] { done(std::nullopt); });
}
BrowserLogin::~BrowserLogin() = default;

}  // namespace online
