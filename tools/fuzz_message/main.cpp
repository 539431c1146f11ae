// Throws anything at the entry for the other player's messages. Each line of the input is one message; one that begins
// with "g" goes to the guest, every other one to the host. No message may crash a device or fail inside its battle.
//
//   cmake --preset fuzz && cmake --build --preset fuzz && build/fuzz/fuzz_message tools/fuzz_message/seeds
#include <cstdlib>
#include <memory>

#include "battle/session/NetworkServerController.h"
#include "battle/session/OnlineBattle.h"
#include "engine/base/Log.h"

namespace {

std::unique_ptr<OnlineBattle> newBattle() {
    auto online = std::make_unique<OnlineBattle>(1, 2);  // a hosts
    online->until([&] { return online->isFighting(); });
    return online;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    static std::unique_ptr<OnlineBattle> online;
    static int inputs = 0;
    engine::log::Capture quiet;
    if (!online || online->a.battle->IsCompleteBattle || online->b.battle->IsCompleteBattle || ++inputs % 500 == 0)
        online = newBattle();

    for (std::string line : engine::split({reinterpret_cast<const char*>(data), size}, '\n')) {
        bool isForGuest = line.starts_with('g');
        GameManagerController& battle = isForGuest ? *online->b.battle : *online->a.battle;
        // "ME" and "YOU" stand for the client ids of the sender and the receiver, which no fuzzer would guess.
        const std::string& sender = isForGuest ? online->a.battle->GetClientID() : online->b.battle->GetClientID();
        line = engine::replaceAll(engine::replaceAll(line, "ME", sender), "YOU", battle.GetClientID());
        engine::World::Use use(battle.world());
        battle.NetworkServer_GC->OnReceiveMessageFromServer(std::string_view(line).substr(isForGuest ? 1 : 0));
    }
    int frames = 0;
    online->until([&] { return ++frames > 8; });  // until the model has carried it out
    if (engine::log::failureCount() > 0) {
        for (const engine::log::Line& line : quiet.lines()) std::fputs((line.text + "\n").c_str(), stderr);
        std::abort();
    }
    return 0;
}
