/*
 * Builds a sprite set from the description alone and leaves the pixels in the file until a texture
 * page asks for them through readPixels. Each sprite gets either a page of its own or a rectangle
 * on one page that the set shares, and this first page and uv are noted in homes. The destructor
 * gives back the pages listed there.
 */
#include "engine/pictures/SpriteSet.h"

#include <fstream>

#include "engine/base/AssetFolder.h"
#include "engine/base/Log.h"
#include "engine/pictures/SpriteFile.h"
#include "engine/scene/TexturePages.h"

namespace engine {

SpriteSet::~SpriteSet() {
    // Goes by homes and not by Sprite::page, which may by then name a page that the set did not
    // add.
    for (const Home& home : homes) texturePages().release(home.page);
}

const Sprite* SpriteSet::find(std::string_view sprite) const {
    for (const Sprite& s : sprites)
        if (s.name == sprite) return &s;
    return nullptr;
}

namespace {
// What describes a large picture is a thousandth of its file.
std::optional<std::string> readDescription(const files::Path& path) {
    std::ifstream file(path, std::ios::binary);
    std::string line;
    if (!std::getline(file, line)) return std::nullopt;
    // getline drops the line break; it is put back only where the file had one, so the decoder
    // gets the bytes as they stand.
    if (!file.eof()) line += '\n';
    return line;
}

std::optional<SpriteFile> readFile(const files::Path& path, SpriteFile::Part part) {
    auto content = part == SpriteFile::Part::ALL ? files::read(path) : readDescription(path);
    if (!content) return std::nullopt;
    std::string error;
    auto file = SpriteFile::decode(*content, error, part);
    // A file that can't be read has returned above without a line from here; only a failed
    // decoding is logged.
    if (!file) log::error(path.string(), ": ", error);
    return file;
}

Pixels readPixels(const std::string& path) {
    auto file = readFile(path, SpriteFile::Part::ALL);
    return file ? std::move(file->pixels) : Pixels();
}

PageId pageOf(const std::shared_ptr<const PictureFile>& file, std::array<int, 4> place) {
    const auto [left, top, width, height] = place;
    return texturePages().add(width, height, {{file, left, top, width, height}});
}
}  // namespace

std::shared_ptr<SpriteSet> loadSpriteSet(std::string_view name) {
    files::Path path = bakedFolder() / (std::string(name) + ".sprites");
    auto file = readFile(path, SpriteFile::Part::DESCRIPTION);
    if (!file) return nullptr;

    auto set = std::make_shared<SpriteSet>();
    set->name = name;
    const auto picture =
        std::make_shared<const PictureFile>(PictureFile{path.string(), file->width, file->height, readPixels});
    constexpr int kLarge = 500'000;  // pixels: of a land's two pictures a battle may show one
    const Vec2 texel{1.0f / static_cast<float>(file->width), 1.0f / static_cast<float>(file->height)};
    PageId common = 0;
    for (const SpriteFile::Picture& p : file->pictures) {
        Sprite& s = set->sprites.emplace_back();
        s.name = p.name;
        Vec2 corner{static_cast<float>(p.place[0]), static_cast<float>(p.place[1])};
        Vec2 extent{static_cast<float>(p.place[2]), static_cast<float>(p.place[3])};
        // 800 by 625 is exactly 500,000 and gets its own page, with uv left at its default; 700 by
        // 700 goes on the common page, which is added with the first such picture.
        if (p.place[2] * p.place[3] >= kLarge) {
            s.page = pageOf(picture, p.place);
        } else {
            if (!common) common = pageOf(picture, {0, 0, file->width, file->height});
            s.page = common;
            // In a file of 200 by 100, a picture at 50, 20 that is 100 by 40 gets uv 0.25, 0.2 to
            // 0.75, 0.6.
            s.uv = {corner * texel, (corner + extent) * texel};
        }
        set->homes.push_back({s.page, s.uv});
        s.size = {p.size[0], p.size[1]};
        s.drawn.min = {p.corner[0], p.corner[1]};
        // 100 by 40 pixels at density 2 cover 50 by 20 logical pixels.
        s.drawn.max = s.drawn.min + extent / p.density;
        s.pivot = {p.pivot[0], p.pivot[1]};
        s.left = p.cuts[0], s.top = p.cuts[1], s.right = p.cuts[2], s.bottom = p.cuts[3];
    }
    set->firstRim = file->firstRim;
    for (const SpriteFile::Joint& j : file->joints) {
        // Drops a joint whose index lies past the last sprite, so that a stored index of 0 or more
        // fits sprites; -1 passes.
        if (j.picture >= static_cast<int>(set->sprites.size())) continue;
        set->joints.push_back({j.name, {j.place[0], j.place[1]}, j.picture});
    }
    return set;
}

}  // namespace engine
