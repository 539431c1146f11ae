#include "engine/pictures/PackSprites.h"

#include <algorithm>

#include "engine/pictures/SpriteSet.h"
#include "engine/scene/Resources.h"
#include "engine/scene/TexturePages.h"

namespace engine {

namespace {
constexpr int kSide = 2048;
constexpr int kGap = 4;           // clear pixels around each picture, so that neighbours never shine through
constexpr float kFilled = 0.85f;  // of the page; rows of unequal pictures leave gaps
constexpr int kMost = 4;          // pages; a call to the graphics card reads eight, and others have theirs

struct Move {
    std::shared_ptr<const SpriteSet> set;
    std::size_t sprite;
    int left, top, width, height;  // on the page of its set, in pixels
    int x = 0, y = 0;              // on the common one
    int area() const { return (width + 2 * kGap) * (height + 2 * kGap); }
};

// Where the sprites lie in memory is no part of what a resource is.
Sprite& spriteOf(const Move& move) { return const_cast<Sprite&>(move.set->sprites[move.sprite]); }

std::vector<Move> allAtHome(World& world, std::initializer_list<std::string_view> folders,
                            std::span<const Sprite* const> more) {
    std::vector<Move> moves;
    for (const auto& set : world.part<Resources>().loaded<SpriteSet>()) {
        const bool isWanted =
            std::ranges::any_of(folders, [&](std::string_view folder) { return set->name.starts_with(folder); });
        for (std::size_t i = 0; i < set->sprites.size(); ++i) {
            const SpriteSet::Home& home = set->homes[i];
            const TexturePage& page = *texturePages().find(home.page);
            const Vec2 size{static_cast<float>(page.width), static_cast<float>(page.height)};
            const Vec2 from = home.uv.min * size, to = home.uv.max * size;
            const int left = roundToInt(from.x), top = roundToInt(from.y);
            const Move move{set, i, left, top, roundToInt(to.x) - left, roundToInt(to.y) - top};
            spriteOf(move).page = home.page;
            spriteOf(move).uv = home.uv;
            if (isWanted || std::ranges::find(more, &set->sprites[i]) != more.end()) moves.push_back(move);
        }
    }
    return moves;
}

struct PackedPages {
    std::vector<PageId> ids;
    ~PackedPages() {
        for (PageId id : ids) texturePages().release(id);
    }
};

// Takes as many of the first ones as a page holds out of the list and lays them on a new one.
PageId packPage(std::vector<Move>& rest) {
    std::size_t count = 0;
    for (int area = 0; count < rest.size() && (area += rest[count].area()) < kFilled * kSide * kSide;) ++count;
    const auto end = rest.begin() + static_cast<std::ptrdiff_t>(count);
    std::vector<Move> moves(rest.begin(), end), left;
    rest.erase(rest.begin(), end);
    std::ranges::stable_sort(moves, std::greater(), &Move::height);

    PagePacker packer(kSide, kSide);
    std::erase_if(moves, [&](Move& m) {
        if (packer.place(m.width + 2 * kGap, m.height + 2 * kGap, m.x, m.y)) return false;
        left.push_back(m);
        return true;
    });
    rest.insert(rest.begin(), left.begin(), left.end());
    int height = 0;
    std::vector<PagePiece> pieces;
    for (const Move& m : moves) {
        // The page of a set holds one piece: the whole picture of its file, or a large one cut out of it.
        const PagePiece& home = texturePages().find(m.set->homes[m.sprite].page)->pieces[0];
        pieces.push_back({home.file, home.left + m.left, home.top + m.top, m.width, m.height, m.x + kGap, m.y + kGap});
        height = std::max(height, m.y + m.height + 2 * kGap);
    }
    const Vec2 texel{1.0f / kSide, 1.0f / static_cast<float>(height)};
    const PageId page = texturePages().add(kSide, height, pieces);
    for (std::size_t i = 0; i < moves.size(); ++i) {
        const PagePiece& p = pieces[i];
        Sprite& sprite = spriteOf(moves[i]);
        sprite.page = page;
        sprite.uv = {Vec2{static_cast<float>(p.x), static_cast<float>(p.y)} * texel,
                     Vec2{static_cast<float>(p.x + p.width), static_cast<float>(p.y + p.height)} * texel};
    }
    return page;
}
}  // namespace

void packSprites(World& world, std::initializer_list<std::string_view> folders, std::span<const Sprite* const> more) {
    std::vector<Move> moves = allAtHome(world, folders, more);
    std::ranges::stable_sort(moves, {}, &Move::area);
    PackedPages packed;
    for (int i = 0; i < kMost && !moves.empty(); ++i) packed.ids.push_back(packPage(moves));
    std::swap(world.part<PackedPages>().ids, packed.ids);
}

void unpackSprites(World& world) { packSprites(world, {}); }

}  // namespace engine
