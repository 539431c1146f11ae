// The game.
#include "app/Game.h"
#include "platform/Application.h"

int main(int argc, char** argv) {
    platform::Application app("Brakmoor", argc, argv, {"--scene"});
    return app.run([&](engine::World& world) {
        auto scene = app.options().own.find("--scene");  // "GameScene" begins with a battle
        startGame(world, scene == app.options().own.end() ? SCENE_NAME::MENU : std::string_view(scene->second));
    });
}
