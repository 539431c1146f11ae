// Contact sheets for those who draw and animate:
//
//   sheet FOLDER [DRAWING[=RIG]…]    writes looks.png and one DRAWING.png a unit into the folder
//
// looks.png shows every unit in all its looks, enlarged and at battle size; DRAWING.png shows each of its animations as
// a strip of frames. Without names, all units that are drawn; with a rig, the drawing moves by that instead of its own.
#include <algorithm>
#include <cstdio>

#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/Skeleton.h"
#include "engine/World.h"
#include "foundation/UnitClass.h"
#include "sheet/Picture.h"

using namespace engine;

namespace {

constexpr Color kGrass = Color::rgb(0xa9d05a);
constexpr float kEnlarged = 2;  // texture pixels shown one to one

struct Unit {
    const UnitClass* row;
    std::shared_ptr<const SkeletonData> data;
    Rect bounds;  // as it is drawn, in logical pixels from the foot
};

// Figures are painted one by one at their place, so that every one can be at another moment.
class Stage {
public:
    Stage(int width, int height) : picture(width, height, kGrass) {
        list_.clear({{0, 0}, {static_cast<float>(width), static_cast<float>(height)}});
    }

    void show(const Unit& unit, const std::string& look, Vec2 foot, float scale, std::string_view animation = {},
              float time = 0) {
        auto set = loadSprites(std::string(unit.row->Drawing) + look);
        if (!set) return;
        auto& skeleton = world_.create("figure").add<Skeleton>(unit.data, set);
        if (!animation.empty()) {
            SkeletonEntryPtr entry = skeleton.set(animation, false);
            entry->mixDuration = 0;
            entry->trackTime = time;
        }
        const float mirror = look.starts_with(".red") ? -scale : scale;
        skeleton.paint({list_, Affine::of(foot, 0, {mirror, scale}), 1});
    }

    bool save(const std::string& file) {
        picture.paint(list_);
        return picture.save(file);
    }

    Picture picture;

private:
    static std::shared_ptr<SpriteSet> loadSprites(const std::string& name) {
        static std::vector<std::shared_ptr<SpriteSet>> known;
        for (const auto& set : known)
            if (set->name == "units/" + name) return set;
        auto set = loadSpriteSet("units/" + name);
        if (set) known.push_back(set);
        return set;
    }

    World world_;
    DrawList list_;
};

std::vector<Unit> findUnits(const std::vector<std::string>& wanted) {
    std::vector<Unit> units;
    World world;
    for (int i = 0; i < enumCount<SOLDIER_CLASS>; ++i) {
        const UnitClass& row = unitClass(static_cast<SOLDIER_CLASS>(i));
        auto sameDrawing = [&](const Unit& u) { return u.row->Drawing == row.Drawing; };
        if (row.Drawing.empty() || std::any_of(units.begin(), units.end(), sameDrawing)) continue;
        std::string rig(row.Rig);
        bool isWanted = wanted.empty();
        for (const std::string& name : wanted) {
            std::size_t sign = name.find('=');
            if (name.substr(0, sign) != row.Drawing) continue;
            isWanted = true;
            if (sign != std::string::npos) rig = name.substr(sign + 1);
        }
        if (!isWanted) continue;
        auto set = loadSpriteSet(join("units/", row.Drawing));
        if (!set) continue;
        auto data = loadSkeletonData(
            rig, *set, {row.AttackFrames, row.AttackDealDamageFrameIndex, std::max(row.RaiseFrameTimes, 0.8f)});
        if (!data) continue;
        Rect bounds = world.create("unit").add<Skeleton>(data, set).worldBounds();
        units.push_back({&row, data, {bounds.min * 100, bounds.max * 100}});
    }
    return units;
}

void drawLooks(const std::vector<Unit>& units, const std::string& file) {
    const std::vector<std::string> looks{"", ".golden", ".ultimate", ".red", ".red.golden", ".red.ultimate"};
    float height = 10, width = 0;
    for (const Unit& u : units) {
        height += u.bounds.size().y * kEnlarged + 24;
        width = std::max(width, u.bounds.size().x);
    }
    const float large = width * kEnlarged + 10, small = width + 8;
    Stage stage(static_cast<int>((large + small) * 6), static_cast<int>(height));
    float y = height;
    for (const Unit& u : units) {
        y -= u.bounds.size().y * kEnlarged + 24;
        stage.picture.text({6, y + u.bounds.size().y * kEnlarged + 8}, std::string(u.row->Drawing));
        for (std::size_t i = 0; i < looks.size(); ++i) {
            auto at = static_cast<float>(i) + 0.5f;
            stage.show(u, looks[i], {at * large, y + 14}, kEnlarged);
            stage.show(u, looks[i], {6 * large + at * small, y + 14}, 1);
        }
    }
    stage.save(file);
}

constexpr int kFrames = 9;

// Evenly over an animation, but closer together where it strikes.
std::vector<float> momentsOf(const SkeletonData::Animation& a) {
    std::vector<float> times;
    for (int i = 0; i < kFrames; ++i) times.push_back(a.seconds * static_cast<float>(i) / (kFrames - 1));
    if (a.events.empty()) return times;
    const float hit = a.events.front().time, rest = a.seconds - hit;
    return {0, hit * 0.3f, hit * 0.6f, hit * 0.8f, hit * 0.9f, hit * 0.95f, hit, hit + rest * 0.3f, hit + rest * 0.7f};
}

void drawAnimations(const Unit& unit, const std::string& file) {
    const Vec2 cell = Vec2{unit.bounds.size().x * 1.25f + 12, unit.bounds.size().y * 1.2f + 12} * kEnlarged;
    const auto& animations = unit.data->animations;
    const float height = cell.y * static_cast<float>(animations.size());
    Stage stage(static_cast<int>(cell.x * kFrames), static_cast<int>(height));
    for (std::size_t row = 0; row < animations.size(); ++row) {
        const SkeletonData::Animation& a = animations[row];
        const float y = height - cell.y * static_cast<float>(row + 1);
        std::string title = join(a.name, "  ", a.seconds, " s");
        for (const SkeletonData::Event& e : a.events) title += join("  ", e.name, " at ", e.time);
        const std::vector<float> times = momentsOf(a);
        for (int i = 0; i < kFrames; ++i)
            stage.show(unit, "", {(static_cast<float>(i) + 0.45f) * cell.x, y + 16}, kEnlarged, a.name,
                       times[static_cast<std::size_t>(i)]);
        stage.picture.text({6, y + cell.y - 14}, title);
    }
    stage.save(file);
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) {
        std::fprintf(stderr, "sheet FOLDER [DRAWING[=RIG]…]\n");
        return 2;
    }
    const std::string folder = arguments[1];
    const std::vector<Unit> units = findUnits({arguments + 2, arguments + count});
    if (units.empty() || !files::makeFolder(folder)) {
        std::fprintf(stderr, "no such drawing, or no such folder\n");
        return 1;
    }
    drawLooks(units, folder + "/looks.png");
    for (const Unit& unit : units)
        if (!unit.data->animations.empty()) drawAnimations(unit, join(folder, "/", unit.row->Drawing, ".png"));
}
