/*
 * Shows four abilities of the draw list in a grid of two by two: stretching, filling with a
 * colour, blending and clipping. All is drawn anew in each frame from the time alone, so nothing
 * is remembered between frames. Fill, blend and clip stay set on the list, so each part puts them
 * back before the next one draws.
 */
#include "Gallery.h"
#include "engine/scene/Resources.h"
#include "engine/scene/TexturePages.h"

namespace gallery {

using namespace engine;

void buildPaint(World& world) {
    const Sprite* plum = load<Sprite>("screen/plates/plate_plum");
    const Sprite* amber = load<Sprite>("screen/plates/plate_amber");
    const Sprite* shield = load<Sprite>("screen/icons/icon_shield");
    if (!plum || !amber || !shield) return;
    paint(world, [=](DrawList& list, float time) {
        // Swings between 0 and 1, once in about 3.1 seconds.
        float swing = 0.5f + 0.5f * std::sin(time * 2);
        auto field = [&](int number, const char* text) {
            Rect area = cell(number, 2, 2);
            well(list, area);
            write(list, text, {area.center().x, area.max.y - 24}, {.size = 18, .color = kGold});
            return area.center();
        };

        Vec2 middle = field(0, "stretched by nine cuts");
        // The width goes from 90 to 240 while the height stays 200.
        list.stretched(*plum, {{-280, -120}, {-190 + 150 * swing, 80}}, Affine::of(middle, 0, {1, 1}), {});
        list.stretched(*amber, {{0, 0}, {280, 80}}, Affine::of(middle, 0, {1, 1}), {});
        list.stretched(*amber, {{0, -120}, {60 + 220 * swing, -20}}, Affine::of(middle, 0, {1, 1}), {});

        middle = field(1, "the flash of a hit");
        for (int i = 0; i < 5; ++i) {
            // From left to right the fill grows from 0 over a quarter each to 1.
            list.setFill(kCream, static_cast<float>(i) / 4);
            list.sprite(*shield, Affine::of(middle + Vec2{static_cast<float>(i - 2) * 120, -20}, 10, {1.7f, 1.7f}), {});
        }
        list.setFill({}, 0);

        middle = field(2, "covering and glowing");
        const Color colors[] = {kTeam, kEnemy, Color::rgb(0x58a846)};
        for (int side = 0; side < 2; ++side) {
            list.setBlend(side ? Blend::GLOW : Blend::NORMAL);
            for (int i = 0; i < 3; ++i) {
                // Three spots 120 degrees apart on a circle of 36 pixels, turning once in 9
                // seconds.
                Vec2 off = Affine::of({}, static_cast<float>(i) * 120 + time * 40, {1, 1}).apply({0, 36});
                Vec2 place = middle + Vec2{static_cast<float>(side) * 310 - 155, -15} + off;
                list.sprite(softSpot(), Affine::of(place, 0, {2.6f, 2.6f}), colors[i]);
            }
        }
        list.setBlend(Blend::NORMAL);

        middle = field(3, "a window cuts what it shows");
        Rect window = Rect::around(middle - Vec2{0, 20}, {480, 180});
        list.rectangle(window, {}, kNight);
        list.pushClip(window);
        for (int i = -1; i < 7; ++i) {
            // In a second each shield moves 90 pixels, just to where its neighbour began, so the
            // jump back is not seen.
            float x = (static_cast<float>(i) + std::fmod(time, 1.0f)) * 90 - 240;
            list.sprite(*shield, Affine::of(middle + Vec2{x, -20}, 0, {1.2f, 1.2f}), {});
        }
        list.popClip();
    });
}

}  // namespace gallery
