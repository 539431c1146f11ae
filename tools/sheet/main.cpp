// Contact sheets for those who draw and animate; kHelp says which.
#include <algorithm>
#include <cstdio>
#include <pugixml.hpp>

#include "engine/base/AssetFolder.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/pictures/Skeleton.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/World.h"
#include "names/UnitClass.h"
#include "sheet/Picture.h"
#include "sheet/Sounds.h"

using namespace engine;

namespace {

const char* const kHelp = R"(sheet FOLDER [WHAT…]: draws contact sheets for those who draw and animate. WHAT is

  DRAWING[=RIG]  such as orc_axe or buildings/castle: looks.png shows it in all its looks, enlarged and at battle size,
                 and DRAWING.png every animation as a strip of frames. With a rig it moves by that instead of its own
  GROUP/         the pictures that don't move of a group, such as cards/, or of one drawing of it, screen/icons/
  nothing        everything: all units, all else that moves (moving.png), and all groups)";

constexpr Color kGrass = Color::rgb(0xa9d05a);
constexpr float kEnlarged = 2;  // texture pixels shown one to one

struct Figure {
    std::string drawing;             // "units/orc_axe"
    std::vector<std::string> looks;  // "", ".golden", ".red.golden"…
    std::shared_ptr<const SkeletonData> data;
    Rect bounds;  // as it is drawn, in logical pixels from the foot

    std::string name() const { return drawing.substr(drawing.find('/') + 1); }
    std::string fileName() const {  // other groups may have drawings of equal names
        return drawing.starts_with("units/") ? name() : join(drawing.substr(0, drawing.find('/')), "-", name());
    }
};

// Figures are painted one by one at their place, so that every one can be at another moment.
class Stage {
public:
    Stage(float width, float height) : picture(static_cast<int>(width), static_cast<int>(height), kGrass) {
        list_.clear({{0, 0}, {width, height}});
    }

    void show(const Figure& figure, const std::string& look, Vec2 foot, float scale, std::string_view animation = {},
              float time = 0) {
        auto& skeleton = world_.create("figure").add<Skeleton>(figure.data, loadOnce(figure.drawing + look));
        if (!animation.empty()) {
            SkeletonEntryPtr entry = skeleton.set(animation, false);
            entry->mixDuration = 0;
            entry->trackTime = time;
        }
        const float mirror = look.starts_with(".red") ? -scale : scale;
        skeleton.paint({list_, Affine::of(foot, 0, {mirror, scale}), 1});
    }

    void save(const std::string& file) {
        picture.paint(list_);
        if (!picture.save(file)) std::fprintf(stderr, "cannot write %s\n", file.c_str());
    }

    Picture picture;

private:
    static std::shared_ptr<SpriteSet> loadOnce(const std::string& name) {
        static std::vector<std::shared_ptr<SpriteSet>> known;
        for (const auto& set : known)
            if (set->name == name) return set;
        return known.emplace_back(loadSpriteSet(name));
    }

    World world_;
    DrawList list_;
};

std::vector<std::string> looksOf(const std::string& drawing) {
    std::vector<std::string> looks;
    const files::Path path = bakedFolder() / drawing;
    const std::string end = ".sprites", stem = path.filename();
    for (const std::string& file : files::list(path.parent_path())) {
        if (!file.starts_with(stem) || !file.ends_with(end)) continue;
        std::string look = file.substr(stem.size(), file.size() - stem.size() - end.size());
        if (look.empty() || look[0] == '.') looks.push_back(look);
    }
    std::stable_sort(looks.begin(), looks.end(), [](const auto& a, const auto& b) { return a.size() < b.size(); });
    return looks;
}

// Logs what is wrong.
void addFigure(std::vector<Figure>& figures, const std::string& drawing, const std::string& rig, SkeletonTimes times) {
    auto set = loadSpriteSet(drawing);
    if (!set) return log::error("there is no drawing ", drawing);
    auto data = loadSkeletonData(rig, *set, times);
    if (!data) return;
    World world;
    Rect bounds = world.create("figure").add<Skeleton>(data, set).worldBounds();
    figures.push_back({drawing, looksOf(drawing), data, {bounds.min * 100, bounds.max * 100}});
}

std::vector<Figure> findFigures(const std::vector<std::string>& wanted) {
    std::vector<Figure> figures;
    auto isThere = [&](const std::string& drawing) {
        return std::any_of(figures.begin(), figures.end(), [&](const Figure& f) { return f.drawing == drawing; });
    };
    for (int i = 0; i < enumCount<SOLDIER_CLASS>; ++i) {
        const UnitClass& row = unitClass(static_cast<SOLDIER_CLASS>(i));
        const std::string drawing = join("units/", row.Drawing);
        if (row.Drawing.empty() || isThere(drawing) || !files::exists(bakedFolder() / (drawing + ".sprites"))) continue;
        std::string rig(row.Rig);
        bool isWanted = wanted.empty();
        for (const std::string& name : wanted) {
            std::size_t sign = name.find('=');
            if (name.substr(0, sign) != row.Drawing) continue;
            isWanted = true;
            if (sign != std::string::npos) rig = name.substr(sign + 1);
        }
        if (isWanted)
            addFigure(figures, drawing, rig,
                      {row.AttackFrames, row.AttackDealDamageFrameIndex, std::max(row.RaiseFrameTimes, 0.8f)});
    }
    for (const std::string& name : wanted)
        if (name.find('/') != std::string::npos) {
            std::size_t sign = name.find('=');
            std::string rig = name.substr(sign == std::string::npos ? name.find('/') + 1 : sign + 1);
            addFigure(figures, name.substr(0, sign), rig, {});
        }
    return figures;
}

// What moves besides the units: "buildings/castle=castle". The asset index knows by which rig.
std::vector<std::string> otherFigures() {
    pugi::xml_document index;
    index.load_file((assetFolder() / "index.xml").c_str());
    std::vector<std::string> found;
    for (pugi::xml_node row : index.document_element().children()) {
        const std::string drawing = row.attribute("drawing").value(), rig = row.attribute("rig").value();
        const std::size_t open = drawing.find('{');  // such a row speaks of all drawings that begin like this
        const std::string group = drawing.substr(0, drawing.find('/'));
        for (const std::string& file :
             drawing.empty() ? std::vector<std::string>() : files::list(bakedFolder() / group)) {
            const std::string stem = file.substr(0, file.find('.')), name = join(group, "/", stem);
            const std::string figure = join(name, "=", rig.starts_with('{') ? stem : rig);
            const bool isMeant = open == drawing.npos ? name == drawing : name.starts_with(drawing.substr(0, open));
            auto isThis = [&](const std::string& known) { return known.starts_with(name + "="); };
            if (isMeant && std::none_of(found.begin(), found.end(), isThis) &&
                files::exists(assetFolder() / "rigs" / (figure.substr(name.size() + 1) + ".xml")) &&
                !loadSpriteSet(name)->joints.empty())
                found.push_back(figure);
        }
    }
    return found;
}

void drawLooks(const std::vector<Figure>& figures, const std::string& file) {
    constexpr std::size_t kColumns = 6;
    auto columns = [&](const Figure& f) { return static_cast<float>(std::min(f.looks.size(), kColumns)); };
    auto rowHeight = [](const Figure& f) { return f.bounds.size().y * kEnlarged + 24; };
    auto cellWidth = [](const Figure& f) { return f.bounds.size().x + 4; };
    float height = 10, width = 0;
    for (const Figure& f : figures) {
        height += rowHeight(f) * static_cast<float>((f.looks.size() + kColumns - 1) / kColumns);
        width = std::max(width, cellWidth(f) * (kEnlarged + 1) * columns(f));
    }
    Stage stage(width, height);
    float y = height;
    for (const Figure& f : figures) {
        // What has no way to stand is shown in the middle of what it does first.
        const bool stands = f.data->animation("anim_stand") || f.data->animations.empty();
        const std::string_view rest = stands ? "anim_stand" : std::string_view(f.data->animations.front().name);
        const float time = stands ? 0 : f.data->animations.front().seconds / 2;
        const float small = cellWidth(f), large = small * kEnlarged;
        for (std::size_t i = 0; i < f.looks.size(); ++i) {
            if (i % kColumns == 0) y -= rowHeight(f);
            const float foot = y + 8 - f.bounds.min.y * kEnlarged, at = static_cast<float>(i % kColumns) + 0.5f;
            stage.picture.text({(at - 0.5f) * large + 6, y + rowHeight(f) - 16}, f.name() + f.looks[i]);
            stage.show(f, f.looks[i], {at * large, foot}, kEnlarged, rest, time);
            stage.show(f, f.looks[i], {columns(f) * large + at * small, foot}, 1, rest, time);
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

void drawAnimations(const Figure& figure, const std::string& file) {
    const Vec2 cell = Vec2{figure.bounds.size().x * 1.25f + 12, figure.bounds.size().y * 1.2f + 12} * kEnlarged;
    const auto& animations = figure.data->animations;
    const float height = cell.y * static_cast<float>(animations.size());
    Stage stage(cell.x * kFrames, height);
    for (std::size_t row = 0; row < animations.size(); ++row) {
        const SkeletonData::Animation& a = animations[row];
        const float y = height - cell.y * static_cast<float>(row + 1);
        std::string title = join(a.name, "  ", a.seconds, " s");
        for (const SkeletonData::Event& e : a.events) title += join("  ", e.name, " at ", e.time);
        const std::vector<float> times = momentsOf(a);
        for (int i = 0; i < kFrames; ++i)
            stage.show(figure, "", {(static_cast<float>(i) + 0.45f) * cell.x, y + 8 - figure.bounds.min.y * kEnlarged},
                       kEnlarged, a.name, times[static_cast<std::size_t>(i)]);
        stage.picture.text({6, y + cell.y - 14}, title);
    }
    stage.save(file);
}

// Those of one group, "screen", or of one drawing of it in all looks, "screen/lands". Small sets share a row.
void drawPictures(const std::string& wanted, const std::string& file) {
    constexpr float kWidth = 1900, kGap = 12, kTitle = 20;
    const std::string group = wanted.substr(0, wanted.find('/'));
    std::vector<std::shared_ptr<SpriteSet>> sets;
    struct Place {
        const Sprite* sprite;
        Vec2 corner;  // upper left, y down
    };
    std::vector<Place> places;
    std::vector<std::pair<std::string, Vec2>> titles;
    Vec2 at{kGap, kGap + kTitle};
    float row = 0;
    auto breakRow = [&] { at = {kGap, at.y + row + kGap + kTitle}, row = 0; };
    for (const std::string& name : files::list(bakedFolder() / group)) {
        const std::string title = join(group, "/", name.substr(0, name.rfind('.')));
        if (wanted != group && title != wanted && !title.starts_with(wanted + ".")) continue;
        auto set = sets.emplace_back(loadSpriteSet(title));
        std::vector<const Sprite*> pictures;
        float width = 0;
        for (std::size_t i = 0; set && i < set->sprites.size(); ++i) {
            if (set->firstRim >= 0 && static_cast<int>(i) >= set->firstRim) break;
            auto isThis = [&](const SpriteSet::Joint& j) { return j.sprite == static_cast<int>(i); };
            if (std::any_of(set->joints.begin(), set->joints.end(), isThis)) continue;  // a part of a figure
            pictures.push_back(&set->sprites[i]);
            width += set->sprites[i].size.x * kEnlarged + kGap;
        }
        if (pictures.empty()) continue;
        if (at.x + width > kWidth && row > 0) breakRow();
        titles.emplace_back(title, at - Vec2{0, 6});
        for (const Sprite* picture : pictures) {
            const Vec2 size = picture->size * kEnlarged;
            if (at.x + size.x > kWidth && row > 0) breakRow();
            places.push_back({picture, at});
            at.x += size.x + kGap;
            row = std::max(row, size.y);
        }
    }
    if (places.empty()) return;
    const float bottom = at.y + row + kGap;
    Picture picture(static_cast<int>(kWidth), static_cast<int>(bottom), Color::rgb(0x8fa2c8));
    DrawList list;
    list.clear({{0, 0}, {kWidth, bottom}});
    for (const Place& p : places) {
        const Vec2 pivot = p.sprite->pivot * p.sprite->size;
        const Vec2 corner{p.corner.x, bottom - p.corner.y - p.sprite->size.y * kEnlarged};
        list.sprite(*p.sprite, Affine::of(corner + pivot * kEnlarged, 0, {kEnlarged, kEnlarged}), {});
    }
    picture.paint(list);
    for (const auto& [title, place] : titles) picture.text({place.x, bottom - place.y}, title);
    if (!picture.save(file)) std::fprintf(stderr, "cannot write %s\n", file.c_str());
}

// False when there are none.
bool drawFigures(const std::vector<std::string>& wanted, const std::string& folder, const char* looks) {
    const std::vector<Figure> figures = findFigures(wanted);
    if (figures.empty()) return false;
    drawLooks(figures, join(folder, "/", looks));
    for (const Figure& figure : figures)
        if (!figure.data->animations.empty()) drawAnimations(figure, join(folder, "/", figure.fileName(), ".png"));
    return true;
}

}  // namespace

int main(int argc, char** argv) {
    std::vector<std::string> wanted;
    bool isSound = false;
    CommandLine line(kHelp, {{"", "FOLDER", "where they are saved", wanted},
                             {"--sounds", "",
                              "lists length, peak and loudness of the sounds that begin with WHAT, and "
                              "draws sounds.png",
                              isSound}});
    if (!line.read(argc, argv)) return line.status();
    if (wanted.empty()) return line.refuse("FOLDER is missing");
    const std::string folder = wanted[0];
    wanted.erase(wanted.begin());
    if (!files::makeFolder(folder)) {
        std::fprintf(stderr, "no folder %s\n", folder.c_str());
        return 1;
    }
    if (isSound) {
        if (showSounds(wanted, folder + "/sounds.png")) return 0;
        std::fprintf(stderr, "no such sound\n");
        return 1;
    }
    if (!wanted.empty() && wanted[0].ends_with('/')) {
        const std::string name = wanted[0].substr(0, wanted[0].size() - 1);
        drawPictures(name, join(folder, "/", name.substr(name.rfind('/') + 1), ".png"));
        return 0;
    }
    if (!drawFigures(wanted, folder, "looks.png")) {
        std::fprintf(stderr, "no such drawing\n");
        return 1;
    }
    if (!wanted.empty()) return 0;
    drawFigures(otherFigures(), folder, "moving.png");
    for (const std::string& group : files::folders(bakedFolder()))
        drawPictures(group, join(folder, "/", group, ".png"));
}
