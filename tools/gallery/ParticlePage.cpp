#include "Gallery.h"
#include "engine/Particles.h"
#include "engine/Screen.h"

namespace gallery {

using namespace engine;

namespace {
struct Show {
    const char* name;
    ParticleEffect effect;
};

std::vector<Show> effects() {
    auto rgb = [](std::uint32_t hex, float alpha = 1) { return Color::rgb(hex).withAlpha(alpha); };
    ParticleEffect fire, sparks, dust, splash, confetti, heal;
    fire.loop = fire.glow = true;
    fire.rate = 45;
    fire.spread = 30;
    fire.area = {26, 6};
    fire.lifetimes = {0.5f, 1.1f};
    fire.speeds = {70, 150};
    fire.sizes = {40, 70};
    fire.over = {{0, rgb(0xfff09a, 0), 0.6f}, {0.15f, rgb(0xffc050, 0.7f), 1}, {1, rgb(0xe8423c, 0), 0.3f}};

    sparks.loop = sparks.glow = true;
    sparks.duration = 0.8f;
    sparks.bursts = {{0, 26}};
    sparks.lifetimes = {0.3f, 0.7f};
    sparks.speeds = {160, 420};
    sparks.sizes = {8, 18};
    sparks.drag = 2.5f;
    sparks.over = {{0, rgb(0xffffff), 1}, {0.3f, rgb(0xffe27a), 1}, {1, rgb(0xff8030, 0), 0.4f}};

    dust.loop = true;
    dust.rate = 22;
    dust.area = {60, 4};
    dust.lifetimes = {0.7f, 1.3f};
    dust.speeds = {15, 60};
    dust.spread = 120;
    dust.sizes = {30, 60};
    dust.over = {{0, rgb(0xf3e3c1, 0.9f), 0.3f}, {1, rgb(0xc5a18a, 0), 1.4f}};

    splash.loop = true;
    splash.duration = 1;
    splash.bursts = {{0, 40}, {0.12f, 20}};
    splash.spread = 60;
    splash.area = {20, 4};
    splash.lifetimes = {0.7f, 0.9f};
    splash.speeds = {200, 380};
    splash.sizes = {10, 24};
    splash.gravity = {0, -900};
    splash.over = {{0, rgb(0xffffff), 1}, {0.7f, rgb(0x7fe0e6), 1}, {1, rgb(0x2fa6cf, 0), 0.6f}};

    confetti.loop = true;
    confetti.rate = 30;
    confetti.direction = -90;
    confetti.spread = 40;
    confetti.area = {120, 10};
    confetti.lifetimes = {1.6f, 2.0f};
    confetti.speeds = {60, 110};
    confetti.sizes = {12, 20};
    confetti.turns = {-200, 200};
    confetti.over = {{0, kGold, 0}, {0.1f, kGold, 1}, {0.5f, kTeam, 1}, {0.9f, kEnemy, 1}, {1, kEnemy, 0}};

    heal.loop = heal.glow = true;
    heal.rate = 14;
    heal.area = {50, 40};
    heal.lifetimes = {1, 1.4f};
    heal.speeds = {40, 70};
    heal.spread = 10;
    heal.sizes = {20, 34};
    heal.over = {{0, rgb(0x6ff3d0, 0), 0.2f}, {0.3f, rgb(0x6ff3d0), 1}, {1, rgb(0x58a846, 0), 0.1f}};
    return {{"fire", fire},     {"sparks", sparks},     {"dust", dust},
            {"splash", splash}, {"confetti", confetti}, {"healing", heal}};
}
}  // namespace

void buildParticles(World& world) {
    std::vector<Show> shows = effects();
    auto fieldOf = [](std::size_t i) {
        Vec2 corner{27 + static_cast<float>(i % 3) * 430, kBottom + 10 + (i < 3 ? 300.0f : 0.0f)};
        return Rect{corner, corner + Vec2{420, 290}};
    };
    paint(world, [=](DrawList& list, float) {
        for (std::size_t i = 0; i < shows.size(); ++i) {
            well(list, fieldOf(i));
            write(list, shows[i].name, {fieldOf(i).center().x, fieldOf(i).max.y - 20}, {.size = 18, .color = kGold});
        }
    });
    for (std::size_t i = 0; i < shows.size(); ++i) {
        SceneObject& source = world.create(shows[i].name);
        Vec2 at = fieldOf(i).center() + Vec2{0, i == 4 ? 90.0f : i == 1 || i == 5 ? 0.0f : -80.0f};
        source.setPosition((at - Vec2{kWidth, kLeastScreenHeight} / 2) / kPixelsPerUnit);
        source.add<ParticleSystem>(shows[i].effect);
    }
}

}  // namespace gallery
