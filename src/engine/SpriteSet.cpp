/*
 * Turns a baked ".sprites" file into a set of sprites and joints. The pixels go to the shared
 * texture pages, and each sprite keeps the number of that page with its own part of it. The set
 * gives the page back when it is destroyed, and the number may then go to other pictures.
 */
#include "engine/SpriteSet.h"

#include "engine/AssetFolder.h"
#include "engine/Log.h"
#include "engine/SpriteFile.h"
#include "engine/TexturePages.h"

namespace engine {

SpriteSet::~SpriteSet() {
    if (page) texturePages().release(page);
}

// The answer points into the set's own list, so it lasts no longer than that. Of two sprites with
// one name the first is found.
const Sprite* SpriteSet::find(std::string_view sprite) const {
    for (const Sprite& s : sprites)
        if (s.name == sprite) return &s;
    return nullptr;
}

std::shared_ptr<SpriteSet> loadSpriteSet(std::string_view name) {
    files::Path path = bakedFolder() / (std::string(name) + ".sprites");
    auto content = files::read(path);
    if (!content) return nullptr;
    std::string error;
    auto file = SpriteFile::decode(*content, error);
    if (!file) {
        log::error(path.string(), ": ", error);
        return nullptr;
    }

    auto set = std::make_shared<SpriteSet>();
    set->name = name;
    set->page = texturePages().add(file->width, file->height, std::move(file->pixels));
    // Pixel places become fractions of the page: on one 256 wide, a picture at x 64 that is 32
    // wide gets u from 0.25 to 0.375.
    const Vec2 texel{1.0f / static_cast<float>(file->width), 1.0f / static_cast<float>(file->height)};
    for (const SpriteFile::Picture& p : file->pictures) {
        Sprite& s = set->sprites.emplace_back();
        s.name = p.name;
        s.page = set->page;
        Vec2 corner{static_cast<float>(p.place[0]), static_cast<float>(p.place[1])};
        Vec2 extent{static_cast<float>(p.place[2]), static_cast<float>(p.place[3])};
        s.uv = {corner * texel, (corner + extent) * texel};
        s.size = {p.size[0], p.size[1]};
        s.drawn.min = {p.corner[0], p.corner[1]};
        s.drawn.max = s.drawn.min + extent / SpriteFile::kDensity;
        s.pivot = {p.pivot[0], p.pivot[1]};
        s.left = p.cuts[0], s.top = p.cuts[1], s.right = p.cuts[2], s.bottom = p.cuts[3];
    }
    for (const SpriteFile::Joint& j : file->joints) {
        if (j.picture >= static_cast<int>(set->sprites.size())) continue;
        set->joints.push_back({j.name, {j.place[0], j.place[1]}, j.picture});
    }
    return set;
}

}  // namespace engine
