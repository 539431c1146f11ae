/*
 * Paints samples of the font in four fields: sizes on the left, alignment and markup at the top,
 * and a moving word below. Everything lies in one painting and is placed from the left corners of
 * the page area, with gaps of 12 pixels between the fields.
 */
#include "Gallery.h"

namespace gallery {

using namespace engine;

void buildTexts(World& world) {
    paint(world, [](DrawList& list, float time) {
        Rect page = pageArea();
        Vec2 upper{page.min.x, page.max.y}, lower = page.min;  // from where the fields are placed
        well(list, {lower, upper + Vec2{473, 0}});
        float y = upper.y - 24;
        for (float size : {13.0f, 16.0f, 20.0f, 24.0f, 32.0f, 44.0f, 60.0f, 80.0f}) {
            TextBlock line(join("Titan ", size), {.size = size});
            // A block is placed by its lower corner, so its height is taken off before it is
            // painted and the gap after.
            y -= line.size().y;
            line.paint(list, Affine::of({upper.x + 18, y}, 0, {1, 1}));
            y -= 24;
        }

        well(list, {upper + Vec2{485, -290}, upper + Vec2{883, 0}});
        const char* story =
            "Two kingdoms face each other across a river. Knock down his castle before he knocks down yours.";
        TextAlign aligns[] = {TextAlign::LEFT, TextAlign::CENTER, TextAlign::RIGHT};
        for (int i = 0; i < 3; ++i)
            write(list, story, upper + Vec2{684, -54 - static_cast<float>(i) * 92},
                  {.size = 18, .align = aligns[i], .width = 360});

        well(list, {upper + Vec2{895, -290}, page.max});
        write(list, "Costs <color=#ffe27a><size=40>12</size> gold</color>", upper + Vec2{1087, -50},
              {.size = 24, .markup = true});
        write(list, "<color=#86cdff>Ägypt, Ünal, Žofia, Łódź</color>", upper + Vec2{1087, -110},
              {.size = 24, .markup = true});
        // Markup is not switched on here, so the tag itself is shown.
        write(list, "<color=#ff0000>as written", upper + Vec2{1087, -160}, {.size = 24});
        write(list, "without outline", upper + Vec2{1087, -210}, {.size = 24, .outlineWidth = 0});
        write(list, "0123456789 %+-/:", upper + Vec2{1087, -260}, {.size = 24, .color = kGold});

        well(list, {lower + Vec2{485, 0}, page.max - Vec2{0, 302}});
        TextBlock grown("Victory!", {.size = 60, .color = kGold});
        float scale = 1 + 0.7f * std::sin(time * 2), angle = 6 * std::sin(time * 3);
        Affine middle = Affine::of(lower + Vec2{883, 144}, angle, {scale, scale});
        // The word is first moved so that its middle lies at zero; only then do scale, from 0.3 to
        // 1.7, and angle work around its own centre.
        grown.paint(list, middle * Affine::of(-(grown.size() / 2), 0, {1, 1}));
    });
}

}  // namespace gallery
