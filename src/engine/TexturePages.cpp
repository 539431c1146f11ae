/*
 * Keeps pages of pixels in numbered slots and can gather sprites from several pages on one. A
 * page's number is its index in the list, so a released slot is emptied and filled again later,
 * but not removed. Packing copies pixels and then redirects the sprites; the pages they came from
 * stay as they are, for their owners to release.
 */
#include "engine/TexturePages.h"

#include <algorithm>

namespace engine {

// The row `to` is not included, and equal ends mean that nothing waits. Two ranges merge to one
// that covers both: 2 to 5 and then 10 to 12 gives 2 to 12.
void TexturePage::markChanged(int from, int to) {
    bool clean = changedFrom == changedTo;
    changedFrom = clean ? from : std::min(changedFrom, from);
    changedTo = clean ? to : std::max(changedTo, to);
}

TexturePages& texturePages() {
    static TexturePages pages;
    return pages;
}

// The first page gets number 0, an opaque white one. release() passes over that number, so it
// stays for as long as the process needs pages.
TexturePages::TexturePages() { add(4, 4, std::vector<std::uint32_t>(16, 0xffffffff), false); }

PageId TexturePages::add(int width, int height, std::vector<std::uint32_t> pixels, bool smooth) {
    auto page = std::make_unique<TexturePage>();
    page->width = width;
    page->height = height;
    page->pixels = std::move(pixels);
    // Missing pixels become zero, which is clear, so pack() can ask for an empty page with an
    // empty list. It also makes sure that row() finds every row.
    page->pixels.resize(static_cast<std::size_t>(width) * static_cast<std::size_t>(height));
    page->smooth = smooth;
    page->markChanged(0, height);
    auto free = std::find(pages_.begin(), pages_.end(), nullptr);
    // Inserting may move the list, so the search result has to be replaced by the new position
    // before it is used.
    if (free == pages_.end()) free = pages_.insert(free, nullptr);
    *free = std::move(page);
    return static_cast<PageId>(free - pages_.begin());
}

void TexturePages::release(PageId page) {
    if (page != 0 && page < pages_.size()) pages_[page].reset();
}

TexturePage* TexturePages::find(PageId page) const { return page < pages_.size() ? pages_[page].get() : nullptr; }

// Fills a row from the left and opens the next below it when the width runs out; earlier rows are
// not tried again. On a page 100 wide, 60 x 30 lands at 0, 0 and then 50 x 20 at 0, 30. When it
// answers false, x and y are untouched.
bool PagePacker::place(int width, int height, int& x, int& y) {
    if (width > width_) return false;
    if (x_ + width > width_) {
        y_ += rowHeight_;
        x_ = rowHeight_ = 0;
    }
    if (y_ + height > height_) return false;
    x = x_;
    y = y_;
    x_ += width;
    rowHeight_ = std::max(rowHeight_, height);
    return true;
}

PageId TexturePages::pack(std::span<Sprite* const> sprites, int side) {
    constexpr int kGap = 4;  // clear pixels around each picture, so that neighbours never shine through
    struct Job {
        Sprite* sprite;
        const TexturePage* from;
        int left, top, width, height;
    };
    std::vector<Job> jobs;
    for (Sprite* s : sprites)
        if (const TexturePage* from = find(s->page)) {
            auto w = static_cast<float>(from->width), h = static_cast<float>(from->height);
            int left = roundToInt(s->uv.min.x * w), top = roundToInt(s->uv.min.y * h);
            jobs.push_back({s, from, left, top, roundToInt(s->uv.max.x * w) - left, roundToInt(s->uv.max.y * h) - top});
        }
    // Tall ones first, so that a row holds similar heights and wastes little. Equal heights keep
    // the order in which they were given.
    std::stable_sort(jobs.begin(), jobs.end(), [](const Job& a, const Job& b) { return a.height > b.height; });

    // Growing the list moves only the pointers, so the pages remembered in the jobs stay where
    // they are. add() also marks all rows as changed, which covers the copying below.
    PageId id = add(side, side, {});
    TexturePage& page = *pages_[id];
    PagePacker packer(side, side);
    for (const Job& job : jobs) {
        int x, y;
        // A picture without room keeps its old page and uv. The loop goes on, since a smaller one
        // may still fit.
        if (!packer.place(job.width + 2 * kGap, job.height + 2 * kGap, x, y)) continue;
        x += kGap;
        y += kGap;
        for (int row = 0; row < job.height; ++row)
            std::copy_n(job.from->row(job.top + row) + job.left, job.width, page.row(y + row) + x);
        auto scale = 1 / static_cast<float>(side);
        job.sprite->page = id;
        job.sprite->uv = {Vec2{static_cast<float>(x), static_cast<float>(y)} * scale,
                          Vec2{static_cast<float>(x + job.width), static_cast<float>(y + job.height)} * scale};
    }
    return id;
}

const Sprite& softSpot() {
    static const Sprite sprite = [] {
        constexpr int kSide = 64;
        std::vector<std::uint32_t> pixels;
        for (int y = 0; y < kSide; ++y)
            for (int x = 0; x < kSide; ++x) {
                Vec2 from{static_cast<float>(x) + 0.5f - kSide / 2, static_cast<float>(y) + 0.5f - kSide / 2};
                // Falls from 1 in the middle to 0 at a distance of 32 pixels. The next line
                // smooths both ends: halfway, 0.5 gives 0.25 * 2 = 0.5, stored as 128.
                float light = clamp01(1 - from.length() / (kSide / 2));
                auto v = static_cast<std::uint32_t>(light * light * (3 - 2 * light) * 255 + 0.5f);
                // Repeats the byte in all four channels, which is white premultiplied with its own
                // alpha: 128 becomes 0x80808080.
                pixels.push_back(v * 0x01010101u);
            }
        Sprite s;
        s.name = "soft spot";
        s.page = texturePages().add(kSide, kSide, std::move(pixels));
        s.size = {kSide, kSide};
        s.drawn = {{0, 0}, s.size};
        return s;
    }();
    return sprite;
}

}  // namespace engine
