// The game.
#include "app/Game.h"
#include "engine/base/AssetFolder.h"
#include "engine/base/Log.h"
#include "online/client/CurrentWire.h"
#include "platform/Application.h"
#include "profile/Decks.h"
#include "server/embedded/EmbeddedWire.h"
#include "tools/brakmoor/Crowd.h"
#include "tools/brakmoor/Finger.h"

static int unknown(const char* what, const std::string& name) {
    engine::log::error("There is no ", what, " ", name);
    return 2;
}

int main(int argc, char** argv) {
    platform::Application app("Brakmoor", argc, argv,
                              {{"--scene", "NAME", "begins there: GameScene is a battle"},
                               {"--map", "NAME", "the land of that battle: HOLLY, ICE, SMUG or VOLCANO"},
                               {"--crowd", "N", "so many units fight in it from the start"},
                               {"--touch", "NAMES", "presses these controls, one every 1.2 seconds; A>B drags"}});
    auto option = [&](const char* name) {
        auto found = app.options().own.find(name);
        return found == app.options().own.end() ? std::string() : found->second;
    };
    const std::string scene = option("--scene"), land = option("--map");
    const auto map = engine::enumFromText<MINI_MAP>(land);
    if (!map && !land.empty()) return unknown("land", land);
    if (!scene.empty() && !engine::files::exists(engine::assetFolder() / "Scenes" / (scene + ".xml")))
        return unknown("scene", scene);
    app.icon = "screen/icons/icon_swords";
    return app.run([&](engine::World& world) {
        auto service = std::make_shared<server::EmbeddedService>(
            world.isTemporary() ? engine::files::Path() : online::folderOf(world) / "service");
        online::currentWire = std::make_shared<server::EmbeddedWire>(world, std::move(service));
        if (map) PLAYER_SCENE_DATA::SELECTED_MINI_MAP = *map;
        if (int size = engine::parseInt(option("--crowd")).value_or(0); size > 0) Crowd::add(world, size);
        if (!option("--touch").empty()) Finger::add(world, option("--touch"));
        startGame(world, scene.empty() ? SCENE_NAME::MENU : scene);
    });
}
