#include "engine/scene/Glyphs.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_STROKER_H

#include <hb.h>

#include <map>
#include <tuple>

#include "engine/base/AssetFolder.h"
#include "engine/base/Log.h"
#include "engine/scene/TexturePages.h"

namespace engine::glyphs {

// An installed game brings its own.
std::string fontFile() {
    const std::string name = "LeagueSpartan-Black.otf";
    const files::Path own = assetFolder() / "fonts" / name;
    return files::exists(own) ? own.string() : "/usr/share/fonts/opentype/league-spartan/" + name;
}

namespace {
constexpr int kSide = 1024;
constexpr std::size_t kMostPages = 6;
constexpr float kLowerLip = 0.05f;  // how much farther the outline reaches below, in parts of the size

struct Atlas {
    Atlas() {
        const std::string file = fontFile();
        if (FT_Init_FreeType(&library) != 0 || FT_New_Face(library, file.c_str(), 0, &face) != 0) {
            log::error("no font ", file, ": texts stay invisible");
            face = nullptr;
            return;
        }
        FT_Stroker_New(library, &stroker);
        const std::string content = files::read(file).value_or("");
        hb_blob_t* blob = hb_blob_create(content.data(), static_cast<unsigned>(content.size()),
                                         HB_MEMORY_MODE_DUPLICATE, nullptr, nullptr);
        hb_face_t* shapes = hb_face_create(blob, 0);
        shaper = hb_font_create(shapes);
        hb_face_destroy(shapes);
        hb_blob_destroy(blob);
    }
    ~Atlas() {
        hb_font_destroy(shaper);
        if (stroker) FT_Stroker_Done(stroker);
        if (library) FT_Done_FreeType(library);
    }

    FT_Library library = nullptr;
    FT_Face face = nullptr;
    FT_Stroker stroker = nullptr;
    hb_font_t* shaper = nullptr;  // FreeType does not read the pairs of this kind of font
    std::map<char32_t, Measures> measures;
    std::map<std::pair<char32_t, char32_t>, float> kernings;
    std::map<std::tuple<char32_t, int, int>, Picture> pictures;
    std::vector<PageId> pages;
    PagePacker packer{0, 0};
};

bool isUsed = false;  // reading the font takes a while, and the first picture of the game has no text

Atlas& atlas() {
    isUsed = true;
    static Atlas only;
    return only;
}

Measures measure(FT_Face face, char32_t code) {
    Measures m;
    if (!face || FT_Load_Char(face, code, FT_LOAD_NO_SCALE) != 0) return m;
    float em = 1 / static_cast<float>(face->units_per_EM);
    const FT_Glyph_Metrics& raw = face->glyph->metrics;
    m.advance = static_cast<float>(raw.horiAdvance) * em;
    m.ink.min = Vec2{static_cast<float>(raw.horiBearingX), static_cast<float>(raw.horiBearingY - raw.height)} * em;
    m.ink.max = Vec2{static_cast<float>(raw.horiBearingX + raw.width), static_cast<float>(raw.horiBearingY)} * em;
    return m;
}

float measurePair(hb_font_t* shaper, char32_t left, char32_t right) {
    if (!shaper) return 0;
    hb_buffer_t* buffer = hb_buffer_create();
    const std::uint32_t letters[] = {left, right};
    hb_buffer_add_utf32(buffer, letters, 2, 0, 2);
    hb_buffer_guess_segment_properties(buffer);
    const hb_feature_t noLigatures{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END};
    hb_shape(shaper, buffer, &noLigatures, 1);
    unsigned count = 0;
    const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    hb_position_t apart =
        count == 2 ? places[0].x_advance - hb_font_get_glyph_h_advance(shaper, glyphs[0].codepoint) : 0;
    hb_buffer_destroy(buffer);
    return static_cast<float>(apart) / static_cast<float>(hb_face_get_upem(hb_font_get_face(shaper)));
}

// Puts a grey picture on a page, white with that alpha, drawn out downwards by `lip` pixels.
Picture store(Atlas& a, const FT_Bitmap& bitmap, int left, int top, int lip) {
    int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows) + lip;
    if (width == 0 || bitmap.rows == 0) return {};
    int x, y;
    if (a.pages.empty() || !a.packer.place(width + 2, height + 2, x, y)) {
        a.pages.push_back(texturePages().add(kSide, kSide, {}, false));
        a.packer = PagePacker(kSide, kSide);
        if (!a.packer.place(width + 2, height + 2, x, y)) return {};
    }
    ++x;
    ++y;
    TexturePage& page = *texturePages().find(a.pages.back());
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column) {
            std::uint32_t grey = 0;
            for (int from = std::max(row - lip, 0); from <= row && from < static_cast<int>(bitmap.rows); ++from)
                grey = std::max<std::uint32_t>(grey, bitmap.buffer[from * bitmap.pitch + column]);
            page.row(y + row)[x + column] = grey * 0x01010101u;
        }
    page.markChanged(y, y + height);
    // One clear pixel around it belongs to the picture, so that its edge stays soft between two pixels.
    auto place = [](int px, int py) { return Vec2{static_cast<float>(px), static_cast<float>(py)}; };
    return {a.pages.back(),
            {place(x - 1, y - 1) / kSide, place(x + width + 1, y + height + 1) / kSide},
            {place(left - 1, top - height - 1), place(left + width + 1, top + 1)}};
}

Picture paint(Atlas& a, char32_t code, int pixels, float stroke) {
    if (!a.face) return {};
    FT_Set_Pixel_Sizes(a.face, 0, static_cast<FT_UInt>(pixels));
    if (FT_Load_Char(a.face, code, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return {};
    FT_Glyph glyph;
    if (FT_Get_Glyph(a.face->glyph, &glyph) != 0) return {};
    int lip = 0;
    if (stroke > 0) {
        auto radius = static_cast<FT_Fixed>(stroke / 2 * static_cast<float>(pixels) * 64);
        FT_Stroker_Set(a.stroker, radius, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&glyph, a.stroker, false, true);
        lip = roundToInt(kLowerLip * static_cast<float>(pixels));
    }
    Picture done;
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
        auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        done = store(a, drawn->bitmap, drawn->left, drawn->top, lip);
    }
    FT_Done_Glyph(glyph);
    return done;
}
}  // namespace

const Measures& measures(char32_t code) {
    Atlas& a = atlas();
    auto [at, isNew] = a.measures.try_emplace(code);
    if (isNew) at->second = measure(a.face, code);
    return at->second;
}

float kerning(char32_t left, char32_t right) {
    if (left == ' ' || right == ' ') return 0;
    Atlas& a = atlas();
    auto [at, isNew] = a.kernings.try_emplace({left, right});
    if (isNew) at->second = measurePair(a.shaper, left, right);
    return at->second;
}

const Picture& picture(char32_t code, int pixels, float stroke) {
    Atlas& a = atlas();
    auto [at, isNew] = a.pictures.try_emplace({code, pixels, roundToInt(stroke * 100)});
    if (isNew) at->second = paint(a, code, pixels, stroke);
    return at->second;
}

void trim() {
    if (isUsed && atlas().pages.size() > kMostPages) forget();
}

void forget() {
    if (!isUsed) return;
    Atlas& a = atlas();
    for (PageId page : a.pages) texturePages().release(page);
    a.pages.clear();
    a.pictures.clear();
}

}  // namespace engine::glyphs
