/*
 * Keeps texture pages in numbered slots and makes pixels when they are asked for. A page either
 * keeps the pixels it was given or lists pieces of picture files; then the first pixels() after it
 * was added or after letGo() runs compose(), which reads the files. Slots are filled again after
 * release(), so number, not the PageId, tells two pages apart. PagePacker holds no pixels; it
 * hands out places.
 */
#include "engine/scene/TexturePages.h"

#include <algorithm>

namespace engine {

void TexturePage::markChanged(int from, int to) {
    // Equal ends mean that nothing is marked. Two marks become one range with the gap between
    // them: 0 to 4 and 10 to 12 give 0 to 12.
    bool clean = changedFrom == changedTo;
    changedFrom = clean ? from : std::min(changedFrom, from);
    changedTo = clean ? to : std::max(changedTo, to);
}

const Pixels& TexturePage::pixels() const {
    if (pixels_.empty()) compose();
    return pixels_;
}

void TexturePage::letGo() {
    // What was written through row() goes too, as the next pixels() reads the files again.
    if (!pieces.empty()) Pixels().swap(pixels_);
}

void TexturePage::compose() const {
    const auto line = static_cast<std::size_t>(width);
    const std::size_t all = line * static_cast<std::size_t>(height);
    std::vector<const PagePiece*> byFile;  // each is read once
    for (const PagePiece& piece : pieces) byFile.push_back(&piece);
    std::ranges::stable_sort(byFile, {}, [](const PagePiece* piece) { return piece->file.get(); });
    const PictureFile* open = nullptr;
    Pixels picture;
    for (const PagePiece* piece : byFile) {
        if (piece->file.get() != open) {
            open = piece->file.get();
            picture = open->read(open->path);
        }
        const auto from = static_cast<std::size_t>(open->width);
        if (picture.size() < from * static_cast<std::size_t>(open->height)) continue;  // damaged
        // A picture that fills the page is taken over without a copy.
        if (piece->width == width && piece->height == height && picture.size() == all) {
            pixels_ = std::move(picture);
            return;
        }
        pixels_.resize(all);
        for (int row = 0; row < piece->height; ++row)
            std::copy_n(&picture[static_cast<std::size_t>(piece->top + row) * from] + piece->left, piece->width,
                        &pixels_[static_cast<std::size_t>(piece->y + row) * line] + piece->x);
    }
    // With no readable piece the page still gets its full size, all clear, so row() has something
    // to point into.
    pixels_.resize(all);
}

TexturePages& texturePages() {
    static TexturePages pages;
    return pages;
}

// Takes slot 0, which release() leaves alone.
TexturePages::TexturePages() { add(4, 4, std::vector<std::uint32_t>(16, 0xffffffff), false); }

PageId TexturePages::add(int width, int height, Pixels pixels, bool smooth) {
    auto page = std::make_unique<TexturePage>();
    page->width = width;
    page->height = height;
    page->pixels_ = std::move(pixels);
    page->pixels_.resize(static_cast<std::size_t>(width) * static_cast<std::size_t>(height));
    page->smooth = smooth;
    return add(std::move(page));
}

PageId TexturePages::add(int width, int height, std::vector<PagePiece> pieces) {
    auto page = std::make_unique<TexturePage>();
    page->width = width;
    page->height = height;
    page->pieces = std::move(pieces);
    return add(std::move(page));
}

PageId TexturePages::add(std::unique_ptr<TexturePage> page) {
    static int made = 0;
    page->number = ++made;
    page->markChanged(0, page->height);
    auto free = std::find(pages_.begin(), pages_.end(), nullptr);
    if (free == pages_.end()) free = pages_.insert(free, nullptr);
    *free = std::move(page);
    return static_cast<PageId>(free - pages_.begin());
}

void TexturePages::release(PageId page) {
    if (page != 0 && page < pages_.size()) pages_[page].reset();
}

TexturePage* TexturePages::find(PageId page) const { return page < pages_.size() ? pages_[page].get() : nullptr; }

bool PagePacker::place(int width, int height, int& x, int& y) {
    if (width > width_) return false;
    // Closes the row: on a page 100 wide, 60 by 20 goes to 0, 0 and 60 by 10 then to 0, 20.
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

const Sprite& softSpot() {
    static const Sprite sprite = [] {
        constexpr int kSide = 64;
        std::vector<std::uint32_t> pixels;
        for (int y = 0; y < kSide; ++y)
            for (int x = 0; x < kSide; ++x) {
                Vec2 from{static_cast<float>(x) + 0.5f - kSide / 2, static_cast<float>(y) + 0.5f - kSide / 2};
                float light = clamp01(1 - from.length() / (kSide / 2));
                // Four equal bytes are white premultiplied by its alpha. Halfway out light is 0.5,
                // which the smooth curve keeps, so v is 128.
                auto v = static_cast<std::uint32_t>(light * light * (3 - 2 * light) * 255 + 0.5f);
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
