/*
 * Draws the curve of each easing function in a cell of its own and lets a dot run below it with
 * the same easing. The curves are painted anew in each frame, while the dots are scene objects
 * that a tween moves. Both take their place from cornerOf(), which keeps them together.
 */
#include "Gallery.h"
#include "engine/pictures/SpriteRenderer.h"
#include "engine/scene/TexturePages.h"

namespace gallery {

using namespace engine;

void buildEases(World& world) {
    // kWide is the width of a cell in four columns: 1292 / 4 - 12 = 311.
    constexpr float kWide = 311, kLow = 40, kHigh = 50;
    auto cornerOf = [](int i) { return cell(i, 4, 4).min; };
    paint(world, [=](DrawList& list, float) {
        for (int i = 0; i < enumCount<Ease>; ++i) {
            Vec2 corner = cornerOf(i), before;
            well(list, cell(i, 4, 4));
            write(list, std::string(enumNames<Ease>[i]), corner + Vec2{kWide / 2, 117}, {.size = 18, .color = kGold});
            for (int k = 0; k <= 60; ++k) {
                float t = static_cast<float>(k) / 60;
                Vec2 at = corner + Vec2{20 + t * (kWide - 40), kLow + ease(static_cast<Ease>(i), t) * kHigh};
                // The first point has no predecessor, so 61 points give 60 lines.
                if (k) list.line(before, at, 3, kCream);
                before = at;
            }
        }
    });
    // The dots are real tweens of real objects; one world unit is 100 pixels around the middle of the screen.
    auto onField = [](Vec2 place) { return (place - screen().size() / 2) / kPixelsPerUnit; };
    for (int i = 0; i < enumCount<Ease>; ++i) {
        SceneObject& dot = world.create("dot");
        Vec2 from = onField(cornerOf(i) + Vec2{20, 16}), to = onField(cornerOf(i) + Vec2{kWide - 20, 16});
        dot.setPosition(from);
        auto& look = dot.add<SpriteRenderer>(&softSpot());
        look.size = {26, 26};
        look.setColor(kGold);
        // Only x is moved; the height stays as setPosition() left it.
        tween::moveX(dot, to.x, 1.6f).ease(static_cast<Ease>(i)).thereAndBack(Tween::kForever);
    }
}

}  // namespace gallery
