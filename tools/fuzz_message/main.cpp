// Throws anything at the entry for the other player's messages, as tests/support/PeerMessages.h reads them, in a battle
// that both devices show. No message may crash a device or fail inside its battle.
//
//   cmake --preset fuzz && cmake --build --preset fuzz && build/fuzz/fuzz_message tools/fuzz_message/seeds
#include <cstdlib>
#include <memory>

#include "engine/base/Log.h"
#include "engine/templates/Template.h"
#include "support/PeerMessages.h"

namespace {

std::unique_ptr<OnlineBattle> newBattle() {
    auto online = std::make_unique<OnlineBattle>(
        1, 2, [] { engine::load<engine::Template>("layouts/battle/views")->spawn(); });  // a hosts
    online->until([&] { return online->isFighting(); });
    return online;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    static auto& online = *new std::unique_ptr<OnlineBattle>;  // its pictures are gone before it would be, at the end
    static int inputs = 0;
    if (!online || online->a.battle->IsCompleteBattle || online->b.battle->IsCompleteBattle || ++inputs % 500 == 0) {
        online.reset();  // one log at a time
        online = newBattle();
    }

    sendMessages(*online, {reinterpret_cast<const char*>(data), size});
    int frames = 0;
    online->until([&] { return ++frames > 8; });  // until the model has carried it out
    if (engine::log::failureCount() > 0) {
        for (const engine::log::Line& line : online->log.lines()) std::fputs((line.text + "\n").c_str(), stderr);
        std::abort();
    }
    return 0;
}
