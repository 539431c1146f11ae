/*
 * Carries the question for a newer page from the game to the page's script and brings the answer
 * back later, posted to the world that was given last.
 */
#include "platform/browser/Version.h"

#include <emscripten.h>

#include <utility>

#include "engine/scene/Browser.h"

EM_JS(void, versionFind, (), { Version.find(); });
EM_JS(void, versionRenew, (), { Version.renew(); });

namespace platform {

namespace {
engine::World* asking = nullptr;
std::function<void(bool)> asked;  // the last one who did; earlier ones have gone with their menu
}  // namespace

void watchVersion(engine::World& world) {
    asking = &world;
    engine::Browser& browser = world.part<engine::Browser>();
    browser.findNewer = [](std::function<void(bool)> done) {
        asked = std::move(done);
        versionFind();
    };
    browser.reload = [] { versionRenew(); };
}

}  // namespace platform

extern "C" EMSCRIPTEN_KEEPALIVE void versionFound(bool isThere) {
    // Emptied before the answer goes out, so a second answer to the same question finds nobody and
    // is dropped.
    if (auto done = std::exchange(platform::asked, nullptr))
        platform::asking->post([done = std::move(done), isThere] { done(isThere); });
}
