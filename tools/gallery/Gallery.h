#pragma once
// One page for every feature of the engine layer, to look at and to try.
#include <functional>
#include <string>
#include <vector>

#include "engine/base/Text.h"
#include "engine/pictures/Font.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Screen.h"
#include "engine/scene/World.h"

namespace gallery {

struct Page {
    const char* name;   // for --page
    const char* title;  // what there is to see
    void (*build)(engine::World& world);
};
const std::vector<Page>& pages();
// A page is a scene of its name: world.setSceneBuilder(buildPage).
void buildPage(engine::World& world, const std::string& name);

// The part of the screen that belongs to the page, in the middle on tall ones.
engine::Rect pageArea();

inline const engine::Color kCream = engine::Color::rgb(0xfffdf4), kGold = engine::Color::rgb(0xffe27a),
                           kNight = engine::Color::rgb(0x2b1a2e), kTeam = engine::Color::rgb(0x2f86ee),
                           kEnemy = engine::Color::rgb(0xe8423c);

// Paints freely on the screen, behind all objects; `draw` gets the seconds since the page began.
void paint(engine::World& world, std::function<void(engine::DrawList&, float)> draw);
void write(engine::DrawList& list, const std::string& text, engine::Vec2 middle, engine::TextStyle style = {});
void well(engine::DrawList& list, engine::Rect area);  // a dark field to show something on
engine::Rect cell(int number, int columns, int rows);  // of the page area cut into equal fields, row by row

void buildEases(engine::World&);
void buildTexts(engine::World&);
void buildParticles(engine::World&);
void buildEffects(engine::World&);
void buildSprites(engine::World&);
void buildPaint(engine::World&);
void buildSkeletons(engine::World&);
void buildControls(engine::World&);
void buildLists(engine::World&);
void buildScreens(engine::World&);
void buildUnits(engine::World&);
void buildBuildings(engine::World&);
void buildStickers(engine::World&);
void buildClips(engine::World&);

}  // namespace gallery
