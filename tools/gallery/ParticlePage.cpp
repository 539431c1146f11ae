/*
 * Spawns a layout of particle effects and paints a named field for each child; child i gets cell
 * i, so the layout must place its children to match.
 */
#include "Gallery.h"
#include "engine/templates/Template.h"

namespace gallery {

using namespace engine;

void buildParticles(World& world) {
    const SceneObject& effects = load<Template>("layouts/gallery/particles")->spawn();
    paint(world, [&effects](DrawList& list, float) {
        for (int i = 0; i < effects.childCount(); ++i) {
            Rect field = cell(i, 3, 2);
            well(list, field);
            write(list, effects.child(i)->name(), {field.center().x, field.max.y - 20}, {.size = 18, .color = kGold});
        }
    });
}

}  // namespace gallery
