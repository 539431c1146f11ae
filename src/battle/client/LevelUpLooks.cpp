/*
 * Spells the paths and names under which a castle, column, cannon, queen or fence of a given side,
 * level and land is found, and swaps such looks on live objects. Two asset makers work in the
 * other direction: they read land, level and side out of a requested asset's values and fill in
 * the style sheets or sprite that draw it. Both directions read kLands, so a word changed there
 * changes in paths and makers alike. A change first makes sure that the new look exists and then
 * puts it on, at once or between two fades.
 */
#include "battle/client/LevelUpLooks.h"

#include "engine/base/AssetIndex.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/controls/ShowSoon.h"
#include "engine/pictures/Figure.h"
#include "engine/scene/Resources.h"
#include "services/ResourceManager.h"

using engine::join;

namespace {

// One land's words: the directory under Spines, the beginnings of the castle and column file
// names, the word between "wall_" and "_castle" in fence names, and the style sheet. An empty
// sheet means that the drawing is used without a land's style.
struct Land {
    std::string_view folder, castle, wall, fence, sheet;
};
// By MINI_MAP.
constexpr Land kLands[] = {{"Grassland", "ui_castle_", "ui_tower_", "castle", ""},
                           {"Iceberg", "ui_iceberg_castle_", "ui_iceberg_tower_", "iceberg", "iceberg"},
                           {"Smugland", "ui_orc_castle_", "ui_orc_tower_", "orc", "smugland"},
                           {"Vocalno", "ui_skeleton_castle_", "ui_volcano_tower_", "volcano", "volcano"}};
// This catches a missing or extra row only. Two rows in the wrong order still compile and give
// each land the other's looks.
static_assert(std::size(kLands) == engine::enumCount<MINI_MAP>);

// The index is not checked, so map has to be one of the real lands.
const Land& land(MINI_MAP map) { return kLands[static_cast<std::size_t>(map)]; }
std::string_view folderOf(bool isHome) { return isHome ? "Blue" : "Red"; }
std::string_view colorOf(bool isHome) { return isHome ? "blue" : "red"; }

// The style sheets of a building, in the order in which its drawing names them.
std::string sheets(std::string_view side, std::string_view level, std::string_view landSheet) {
    std::string all = engine::lowerCase(side);
    // Level 1, like any other text than "2" or "3", adds nothing and leaves the basic drawing.
    // "Red", "3" and "volcano" give "red level3 volcano".
    if (level == "2" || level == "3") all += join(" level", level);
    if (!landSheet.empty()) all += join(" ", landSheet);
    return all;
}

// From {land}, {level} and {side}.
void fillBuilding(engine::Asset& asset) {
    // Stays empty for a land that is not in the table, which then looks like Grassland.
    std::string_view sheet;
    for (const Land& one : kLands)
        if (one.folder == asset.value("land")) sheet = one.sheet;
    asset.values["looks"] = sheets(asset.value("side"), asset.value("level"), sheet);
}
const engine::AssetMaker buildingAssets("building", fillBuilding);

// From {name}: "wall_castle_lv02_c" or "wall_orc_castle_red_lv03", with "_far" or "_near" for the half beyond or before
// the gate, and "_ruin" when it has fallen.
void fillFence(engine::Asset& asset) {
    std::string_view name = asset.value("name");
    auto has = [name](std::string_view part) { return name.find(part) != name.npos; };
    // Names carry the side in two ways: as a colour, or as a last letter where c and d are the
    // enemy's. The letter may end the name or be followed by "_far" or "_near", hence both tests;
    // "_castle" does not match "_c_".
    const bool isEnemy = has("_red") || has("_c_") || has("_d_") || name.ends_with("_c") || name.ends_with("_d");
    std::string_view sheet;
    for (const Land& one : kLands)
        if (name.starts_with(join("wall_", one.fence, "_castle"))) sheet = one.sheet;
    std::string looks = sheets(colorOf(!isEnemy), has("lv02") ? "2" : has("lv03") ? "3" : "1", sheet);
    // Blue is the set without a suffix, so it is skipped. "wall_orc_castle_red_lv03_far_ruin"
    // gives the looks "red level3 smugland" and the sprite
    // "buildings/fence.red.level3.smugland/far_ruin". A name without "_far" counts as the near
    // half.
    std::string set = "buildings/fence";
    for (const std::string& look : engine::split(looks, ' '))
        if (look != "blue") set += join(".", look);
    asset.values["sprite"] = join(set, has("_far") ? "/far" : "/near", has("_ruin") ? "_ruin" : "");
}
const engine::AssetMaker fenceAssets("fence", fillFence);

constexpr float kFadeOut = 0.2f, kFadeIn = 0.2f, kRise = 0.65f;
constexpr float kBurrowed = 0.5f;  // of its height, as it begins to rise

// Without animation the change happens before this returns. Otherwise it waits for the fade-out,
// so change is copied into the callback, while object and look are held by reference and must
// still exist then.
template <class Look, class Change>
void changeFaded(Look& look, bool isAnim, Change change) {
    if (!isAnim) return change();
    engine::SceneObject& object = look.object();
    engine::tween::fade(object, look, 0, kFadeOut).then([&object, &look, change] {
        change();
        engine::tween::fade(object, look, 1, kFadeIn);
    });
}

// What is new shoots up out of the cloud, a little too high at first.
void rise(engine::SceneObject& building) {
    // The present scale is the one to end at, so it is read before the tween starts: a building of
    // scale 0.8 begins at 0.4 and ends at 0.8.
    const float height = building.localScale().y;
    engine::tween::scaleY(building, height, kRise).from(kBurrowed * height).ease(engine::Ease::OUT_BACK);
}

}  // namespace

// For the home side at level 2 in Iceberg:
// "Spines/Castle/Iceberg/Lv2/Blue/ui_iceberg_castle_blue_level_02_break_SkeletonData". The zero is
// part of the text, so levels must have one digit.
std::string LevelUpLooks::GetCastlePath(bool isHome, int level, MINI_MAP map) {
    return join("Spines/Castle/", land(map).folder, "/Lv", level, "/", folderOf(isHome), "/", land(map).castle,
                colorOf(isHome), "_level_0", level, "_break_SkeletonData");
}

std::string LevelUpLooks::GetWallPath(bool isHome, int level, MINI_MAP map) {
    return join("Spines/Wall/Column/", land(map).folder, "/Lv", level, "/", folderOf(isHome), "/", land(map).wall,
                colorOf(isHome), "_down_level_0", level, "_SkeletonData");
}

std::string LevelUpLooks::GetCannonPath(int level) {
    return join("Spines/Cannon/Lv", level, "/Cannon_Ske_SkeletonData");
}

std::string LevelUpLooks::GetQueenPath(bool isHome, MINI_MAP map) {
    return join("Spines/Queen/", land(map).folder, "/", folderOf(isHome));
}

std::string LevelUpLooks::GetFenceSpriteName(bool isHome, bool isTop, int level, MINI_MAP map) {
    // This land names its fences by letter: a and b at home, c and d for the enemy, the first of
    // each pair beyond the gate. The enemy's far half at level 2 is "wall_castle_lv02_c".
    if (map == MINI_MAP::HOLLY)
        return join("wall_castle_lv0", level, "_", isHome ? (isTop ? "a" : "b") : (isTop ? "c" : "d"));
    // Other lands name the colour and not the half, which fence() appends. Levels other than 2 and
    // 3 fall back to "lv01".
    return join("wall_", land(map).fence, "_castle_", colorOf(isHome), "_lv0", level == 2 || level == 3 ? level : 1);
}

void LevelUpLooks::change(engine::Skeleton& figure, const std::string& path, bool isAnim) {
    auto next = engine::share<engine::Figure>(path);
    if (!next) return engine::log::error("no look for a building: ", path);
    // The handle next is captured by value because the lambda may run only after this function has
    // returned.
    changeFaded(figure, isAnim, [&figure, next, isAnim] {
        figure.wear(next->look);
        if (isAnim) rise(figure.object());
    });
}

void LevelUpLooks::prepare(bool isHome, int level, MINI_MAP map, int part) {
    // Parts 0 to 2 are castle, column and cannon, 3 is the far half of the fence and 4 the near
    // one, which makes up kParts. A picture that cannot be loaded is passed over without a
    // message.
    if (part < 3) {
        const std::string path = part == 0   ? GetCastlePath(isHome, level, map)
                                 : part == 1 ? GetWallPath(isHome, level, map)
                                             : GetCannonPath(level);
        if (const auto figure = engine::load<engine::Figure>(path)) engine::showSoon(*figure->look);
    } else if (const engine::Sprite* half = fence(isHome, part == 3, false, level, map)) {
        engine::showSoon(*half);
    }
}

const engine::Sprite* LevelUpLooks::inLand(std::string_view drawing, std::string_view name, MINI_MAP map) {
    const std::string_view sheet = land(map).sheet;
    // With the sheet "iceberg", "scenery/things" and "tree" become "scenery/things.iceberg/tree";
    // without a sheet the dot goes too.
    return engine::load<engine::Sprite>(join(drawing, sheet.empty() ? "" : ".", sheet, "/", name));
}

const engine::Sprite* LevelUpLooks::fence(bool isHome, bool isTop, bool isBroken, int level, MINI_MAP map) {
    // The order of the suffixes gives names such as "wall_castle_lv02_c_far_ruin", whose parts
    // fillFence searches for; a new spelling has to be made in both places.
    return ResourceManager::GetFenceSprite(
        join(GetFenceSpriteName(isHome, isTop, level, map), isTop ? "_far" : "_near", isBroken ? "_ruin" : ""));
}

void LevelUpLooks::dressDebris(engine::SceneObject& effect, bool isHome) {
    if (isHome) return;  // as the template has it
    // Only particle systems on objects named "Debris" are changed, and each keeps the name of its
    // picture, now taken from the red set.
    for (auto* pieces : effect.findAll<engine::ParticleSystem>())
        if (pieces->object().name() == "Debris" && pieces->effect.sprite)
            pieces->effect.sprite =
                engine::load<engine::Sprite>(join("buildings/missiles.red/", pieces->effect.sprite->name));
}

void LevelUpLooks::change(engine::SpriteRenderer& fence, const engine::Sprite* sprite, bool isAnim) {
    if (!sprite) return engine::log::error("no look for a fence of ", fence.object().name());
    changeFaded(fence, isAnim, [&fence, sprite] { fence.sprite = sprite; });
}
