// The game in a web browser. The page's address may say more: ?meet looks for another player at once.
#include "app/Game.h"
#include "engine/base/Log.h"
#include "names/AssetNames.h"
#include "online/client/CurrentWire.h"
#include "online/client/NetworkWire.h"
#include "platform/Application.h"
#include "tools/brakmoor/Meet.h"
#include "tools/brakmoor/page/Marks.h"
#include "tools/brakmoor/page/Witness.h"

int main(int argc, char** argv) try {
    std::string scene;
    bool isMeeting = false;
    // The browser goes on calling the game when main() has ended.
    auto& app = *new platform::Application(
        "Brakmoor", argc, argv,
        {{"--scene", "NAME", "begins there: GameScene is a battle", scene},
         {"--meet", "", "looks for another player at once, with a profile that may", isMeeting}});
    return app.run([&](engine::World& world) {
        online::currentWire = std::make_shared<online::NetworkWire>(world, "");
        startGame(world, !scene.empty() ? scene : isMeeting ? SCENE_NAME::MENU : SCENE_NAME::SPLASH);
        if (isMeeting) Meet::begin(world);
        letScriptsSee(world);
        addMarks(world);
    });
} catch (const std::exception& e) {
    engine::log::error(e.what());
    return 1;
}
