#include "Gallery.h"

namespace gallery {

using namespace engine;

void buildTexts(World& world) {
    paint(world, [](DrawList& list, float time) {
        well(list, {{27, kBottom + 10}, {500, kTop}});
        float y = kTop - 24;
        for (float size : {13.0f, 16.0f, 20.0f, 24.0f, 32.0f, 44.0f, 60.0f, 80.0f}) {
            TextBlock line(join("Titan ", size), {.size = size});
            y -= line.size().y;
            line.paint(list, Affine::of({45, y}, 0, {1, 1}));
            y -= 24;
        }

        well(list, {{520, 380}, {910, kTop}});
        const char* story =
            "Two kingdoms face each other across a river. Knock down his castle before he knocks down yours.";
        TextAlign aligns[] = {TextAlign::LEFT, TextAlign::CENTER, TextAlign::RIGHT};
        for (int i = 0; i < 3; ++i)
            write(list, story, {715, kTop - 54 - static_cast<float>(i) * 92},
                  {.size = 18, .align = aligns[i], .width = 360});

        well(list, {{930, 380}, {1307, kTop}});
        write(list, "Costs <color=#ffe27a><size=40>12</size> gold</color>", {1118, 620}, {.size = 24, .markup = true});
        write(list, "<color=#86cdff>Ägypt, Ünal, Žofia, Łódź</color>", {1118, 560}, {.size = 24, .markup = true});
        write(list, "<color=#ff0000>as written", {1118, 510}, {.size = 24});
        write(list, "without outline", {1118, 460}, {.size = 24, .outlineWidth = 0});
        write(list, "0123456789 %+-/:", {1118, 410}, {.size = 24, .color = kGold});

        well(list, {{520, kBottom + 10}, {1307, 360}});
        TextBlock grown("Victory!", {.size = 60, .color = kGold});
        float scale = 1 + 0.7f * std::sin(time * 2), angle = 6 * std::sin(time * 3);
        Affine middle = Affine::of({913, 220}, angle, {scale, scale});
        grown.paint(list, middle * Affine::of(-(grown.size() / 2), 0, {1, 1}));
    });
}

}  // namespace gallery
