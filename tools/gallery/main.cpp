/*
 * Runs the gallery as an application: buildPage is set as the scene builder before loadScene asks
 * for the first page or the one chosen by --page.
 */
#include "Gallery.h"
#include "engine/templates/Template.h"
#include "platform/Application.h"

int main(int argc, char** argv) {
    std::string page = gallery::pages()[0].name;
    platform::Application app("Gallery", argc, argv, {{"--page", "NAME", "begins with that page", page}},
                              "every feature of the engine layer, a page each");
    return app.run([&](engine::World& world) {
        engine::useSceneFiles(world);
        world.setSceneBuilder(gallery::buildPage);
        world.loadScene(page);
    });
}
