/*
 * Renders a scene of the game into memory for each picture, in a fresh world with a fixed seed,
 * and puts the encoded bytes into the site.
 */
#include "tools/pack/PagePictures.h"

#include "app/Game.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Screen.h"
#include "engine/scene/World.h"
#include "tools/sheet/Picture.h"

using namespace engine;

namespace {

// `brakmoor --scene Page/Link --shot …` shows the same.
std::string pictureOf(const std::string& scene, int width, int height, const std::string& form) {
    World world(World::Options{.seed = 1});
    World::Use use(world);
    // Set before the game starts, so that the scene comes up in the picture's own shape.
    screen() = Screen::of(static_cast<float>(width), static_cast<float>(height));
    startGame(world, scene);
    world.run(2);
    DrawList list;
    paintWorld(world, list);
    Picture picture(width, height, {});
    picture.paint(list);
    return picture.encoded(form);
}

}  // namespace

void addPagePictures(Site& site) {
    site["link.jpg"] = pictureOf("Page/Link", 1200, 630, "jpeg");
    site["icon.png"] = pictureOf("Page/Icon", 192, 192, "png");
    // Rendered anew at this size, not scaled up from the smaller icon.
    site["icon-512.png"] = pictureOf("Page/Icon", 512, 512, "png");
}
