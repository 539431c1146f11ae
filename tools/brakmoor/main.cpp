// The game.
#include "app/Game.h"
#include "online/client/CurrentWire.h"
#include "platform/Application.h"
#include "profile/Decks.h"
#include "server/embedded/EmbeddedWire.h"
#include "tools/brakmoor/Crowd.h"
#include "tools/brakmoor/Finger.h"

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
    return app.run([&](engine::World& world) {
        auto service = std::make_shared<server::EmbeddedService>(
            world.isTemporary() ? engine::files::Path() : online::folderOf(world) / "service");
        online::currentWire = std::make_shared<server::EmbeddedWire>(world, std::move(service));
        if (auto map = engine::enumFromText<MINI_MAP>(option("--map"))) PLAYER_SCENE_DATA::SELECTED_MINI_MAP = *map;
        if (int size = engine::parseInt(option("--crowd")).value_or(0); size > 0) Crowd::add(world, size);
        if (!option("--touch").empty()) Finger::add(world, option("--touch"));
        startGame(world, option("--scene").empty() ? SCENE_NAME::SPLASH : option("--scene"));
    });
}
