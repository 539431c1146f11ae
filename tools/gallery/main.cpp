#include "Gallery.h"
#include "engine/Camera.h"
#include "platform/Application.h"

using namespace engine;

int main(int argc, char** argv) {
    platform::Application app("Gallery", argc, argv, {"--page"});
    return app.run([&](World& world) {
        world.create("camera").add<Camera>();
        auto own = app.options().own.find("--page");
        for (const gallery::Page& page : gallery::pages())
            if (own != app.options().own.end() && own->second == page.name) page.build(world, world.create("canvas"));
    });
}
