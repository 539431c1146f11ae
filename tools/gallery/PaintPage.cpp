#include "Gallery.h"
#include "engine/TexturePages.h"

namespace gallery {

using namespace engine;

namespace {
// A round plate with a light upper edge, painted here so that the page needs no baked pictures.
const Sprite& plate() {
    static const Sprite sprite = [] {
        constexpr int kSide = 64;
        constexpr float kRadius = 20;
        std::vector<std::uint32_t> pixels;
        auto inside = [](float x, float y, float shrink) {
            Vec2 from{std::max(std::abs(x - kSide / 2) - (kSide / 2 - kRadius), 0.0f),
                      std::max(std::abs(y - kSide / 2) - (kSide / 2 - kRadius), 0.0f)};
            return clamp01(kRadius - shrink - from.length());
        };
        for (int row = 0; row < kSide; ++row)
            for (int column = 0; column < kSide; ++column) {
                float x = static_cast<float>(column) + 0.5f, y = static_cast<float>(row) + 0.5f;
                Color dark = kNight, face = row < 14 ? Color::rgb(0xcdb8e8) : Color::rgb(0x8a6bb0);
                Color c = lerp(dark, face, inside(x, y, 4)) * inside(x, y, 0);
                auto byte = [](float v) { return static_cast<std::uint32_t>(v * 255 + 0.5f); };
                pixels.push_back(byte(c.r) | byte(c.g) << 8 | byte(c.b) << 16 | byte(c.a) << 24);
            }
        Sprite s;
        s.page = texturePages().add(kSide, kSide, std::move(pixels));
        s.size = {kSide, kSide};
        s.drawn = {{0, 0}, s.size};
        s.left = s.right = s.top = s.bottom = 22;
        return s;
    }();
    return sprite;
}
}  // namespace

void buildPaint(World& world) {
    paint(world, [](DrawList& list, float time) {
        float swing = 0.5f + 0.5f * std::sin(time * 2);
        auto label = [&](const char* text, float x, float y) {
            write(list, text, {x, y}, {.size = 18, .color = kGold});
        };

        well(list, {{27, 380}, {660, kTop}});
        label("stretched by nine cuts", 343, 645);
        list.stretched(plate(), {{50, 400}, {120 + 180 * swing, 620}}, {}, {});
        list.stretched(plate(), {{330, 510}, {640, 620}}, {}, kGold);
        list.stretched(plate(), {{330, 400}, {380, 440 + 50 * swing}}, {}, kTeam);
        list.stretched(plate(), {{400, 400}, {640, 490}}, Affine{}, kEnemy);

        well(list, {{680, 380}, {1307, kTop}});
        label("the flash of a hit", 993, 645);
        for (int i = 0; i < 5; ++i) {
            list.setFill(kCream, static_cast<float>(i) / 4);
            list.sprite(plate(), Affine::of({745 + static_cast<float>(i) * 124, 510}, 10, {1.5f, 1.5f}), kEnemy);
        }
        list.setFill({}, 0);

        well(list, {{27, kBottom + 10}, {660, 360}});
        label("covering and glowing", 343, 335);
        const Color colors[] = {kTeam, kEnemy, Color::rgb(0x58a846)};
        for (int side = 0; side < 2; ++side) {
            list.setBlend(side ? Blend::GLOW : Blend::NORMAL);
            for (int i = 0; i < 3; ++i) {
                Vec2 off = Affine::of({}, static_cast<float>(i) * 120 + time * 40, {1, 1}).apply({0, 36});
                Vec2 middle = Vec2{190 + static_cast<float>(side) * 310, 200} + off;
                list.sprite(softSpot(), Affine::of(middle, 0, {2.6f, 2.6f}), colors[i]);
            }
        }
        list.setBlend(Blend::NORMAL);

        well(list, {{680, kBottom + 10}, {1307, 360}});
        label("a window cuts what it shows", 993, 335);
        Rect window = Rect::around({993, 195}, {480, 180});
        list.rectangle(window, {}, kNight);
        list.pushClip(window);
        for (int i = -1; i < 7; ++i)
            list.sprite(plate(),
                        Affine::of({753 + (static_cast<float>(i) + std::fmod(time, 2.0f)) * 90, 195}, 0, {1.2f, 1.2f}),
                        i % 2 ? kCream : kGold);
        list.popClip();
    });
}

}  // namespace gallery
