// The game in a web browser. page.js tells what the page's address may say.
#include <emscripten.h>

#include "app/Game.h"
#include "engine/base/AssetFolder.h"
#include "engine/base/Log.h"
#include "engine/scene/Browser.h"
#include "names/AssetNames.h"
#include "online/client/CurrentWire.h"
#include "online/client/NetworkWire.h"
#include "platform/Application.h"
#include "tools/brakmoor/Meet.h"
#include "tools/brakmoor/page/Marks.h"
#include "tools/brakmoor/page/Witness.h"

EM_JS(float, pageLoaded, (), { return Page.MOST; });
EM_JS(void, pageHasMet, (const char* word), { Page.hasMet(UTF8ToString(word)); });
EM_JS(bool, filesHaveScenes, (), { return Files.haveScenes(); });
EM_JS(bool, filesCanFight, (), { return Files.canFight(); });

int main(int argc, char** argv) try {
    std::string scene;
    std::optional<std::string> friendsWord, laterWord;
    // The browser goes on calling the game when main() has ended.
    auto& app = *new platform::Application(
        "Brakmoor", argc, argv,
        {{"--scene", "NAME", "begins there: GameScene is a battle", scene},
         {"--meet", "WORD", "fights a friend who does the same, with the same word, before anything else", friendsWord},
         {"--with", "WORD", "looks for a friend with the same word first, whenever it looks for a battle", laterWord}});
    return app.run([&](engine::World& world) {
        online::currentWire = std::make_shared<online::NetworkWire>(world, "");
        // A stranger doesn't wait for what is still missing then.
        world.part<engine::Browser>().hasScenes = [] {
            return MatchSearch::IsForFriend() ? filesCanFight() : filesHaveScenes();
        };
        world.part<engine::Browser>().loaded = pageLoaded();
        const bool isScene =
            !scene.empty() && engine::files::exists(engine::assetFolder() / "Scenes" / (scene + ".xml"));
        startGame(world, isScene ? scene : SCENE_NAME::SPLASH);
        MatchSearch::MeetingWord = ::friendsWord(laterWord.value_or(""));
        if (friendsWord) Meet::begin(world, *friendsWord, [] { pageHasMet(MatchSearch::MeetingWord->c_str()); });
        letScriptsSee(world);
        addMarks(world);
    });
} catch (const std::exception& e) {
    engine::log::error(e.what());
    return 1;
}
