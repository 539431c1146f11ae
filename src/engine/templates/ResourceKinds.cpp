// How pictures, figures and sounds come into the resource store.
#include "engine/base/AssetFolder.h"
#include "engine/base/Log.h"
#include "engine/pictures/Figure.h"
#include "engine/scene/ReadValue.h"
#include "engine/scene/Resources.h"
#include "engine/sound/AudioClip.h"

namespace engine {

namespace {

// An empty value counts as one that was not given.
std::string_view valueOr(const Asset& asset, std::string_view name, std::string_view otherwise) {
    std::string_view value = asset.value(name);
    return value.empty() ? otherwise : value;
}

// A drawing in its base look is named after it; every further style sheet adds its name.
std::string setName(const Asset& asset) {
    // The drawing "units/a" with the looks "blue red" gives "units/a.red". The order of the looks
    // is part of the name, so "red gold" and "gold red" are two sets.
    constexpr std::string_view kBaseLook = "blue";
    std::string name(valueOr(asset, "drawing", asset.path));
    for (const std::string& look : split(asset.value("looks"), ' '))
        if (!look.empty() && look != kBaseLook) name += "." + look;
    return name;
}

std::shared_ptr<const SpriteSet> makeSpriteSet(World&, const Asset& asset) { return loadSpriteSet(setName(asset)); }

// The last part of the path is the sprite's name in its set.
std::shared_ptr<const Sprite> makeSprite(World&, const Asset& asset) {
    std::string_view path = valueOr(asset, "sprite", asset.path);
    // "units/a/head" is the sprite "head" in the set "units/a". A path without a slash names no
    // set and gives null.
    std::size_t slash = path.rfind('/');
    if (slash == path.npos) return nullptr;
    auto set = share<SpriteSet>(path.substr(0, slash));
    const Sprite* sprite = set ? set->find(path.substr(slash + 1)) : nullptr;
    // The pointer leads to the sprite but shares ownership of the set, so the set lives as long as
    // one of its sprites is held.
    return sprite ? std::shared_ptr<const Sprite>(set, sprite) : nullptr;
}

// All looks of a drawing share its bones and animations.
struct SharedRigs {
    // Weak, so the figures alone keep the bones alive. When the last one goes, its entry stays
    // behind empty, and the next figure with that key loads the data again.
    std::map<std::string, std::weak_ptr<const SkeletonData>> all;
};

std::shared_ptr<const Figure> makeFigure(World& world, const Asset& asset) {
    std::string_view rig = asset.value("rig"), drawing = asset.value("drawing");
    if (rig.empty() || drawing.empty()) return nullptr;
    auto look = share<SpriteSet>(setName(asset));
    if (!look) return nullptr;

    SkeletonTimes times;
    // A time that isn't given keeps the default of SkeletonTimes.
    for (auto [name, time] : {std::pair("attack", &times.attack), {"hit", &times.hit}, {"raise", &times.raise}})
        if (!asset.value(name).empty()) readValue(asset.value(name), *time);
    // The times are in the key because the data is made with them: the same rig with another
    // attack time needs data of its own. The look is left out, so whichever look comes first
    // supplies the sprites for loading. `known` refers into the map, and filling it below fills
    // the entry.
    auto& known =
        world.part<SharedRigs>().all[join(rig, " ", drawing, " ", times.attack, " ", times.hit, " ", times.raise)];
    auto data = known.lock();
    if (!data) known = data = loadSkeletonData(rig, *look, times);
    if (!data) return nullptr;
    return std::make_shared<Figure>(Figure{data, look});
}

std::shared_ptr<const AudioClip> makeClip(World&, const Asset& asset) {
    const files::Path file = bakedFolder() / join(valueOr(asset, "sound", asset.path), AudioClip::kEnding);
    std::optional<std::string> content = files::read(file);
    // No file is an ordinary null, while a file that can't be decoded throws with its path.
    if (!content) return nullptr;
    std::optional<AudioClip> clip = AudioClip::decode(std::move(*content));
    if (!clip) throw std::runtime_error(file.string() + ": it is broken");
    clip->name = file.stem().string();
    return std::make_shared<const AudioClip>(std::move(*clip));
}

const Resources::Kind<SpriteSet> spriteSets(makeSpriteSet);
const Resources::Kind<Sprite> sprites(makeSprite, true);
const Resources::Kind<Figure> figures(makeFigure);
const Resources::Kind<AudioClip> clips(makeClip);

}  // namespace

}  // namespace engine
