#include "Gallery.h"
#include "engine/templates/Template.h"
#include "platform/Application.h"

int main(int argc, char** argv) {
    platform::Application app("Gallery", argc, argv, {{"--page", "NAME", "begins with that page"}});
    return app.run([&](engine::World& world) {
        engine::useSceneFiles(world);
        world.setSceneBuilder(gallery::buildPage);
        auto page = app.options().own.find("--page");
        world.loadScene(page == app.options().own.end() ? gallery::pages()[0].name : page->second);
    });
}
