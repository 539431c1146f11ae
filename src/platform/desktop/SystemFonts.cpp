/*
 * Draws a run of text with the fonts installed on the system. The run is cut into characters, each
 * gets a font, and neighbours with the same font are joined into parts. HarfBuzz places the glyphs
 * of a part, FreeType paints them, and they are laid on one sheet that grows as needed. Fontconfig
 * lists the fonts once, at the first run, best match first; a font's file is opened when a
 * character first needs it. Pixels are r, g, b, a from the lowest byte, with the colours already
 * multiplied by alpha.
 */
#include "platform/desktop/SystemFonts.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <hb-ft.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/base/Characters.h"
#include "engine/base/Text.h"

namespace platform {

using engine::Writing;

namespace {

constexpr float kBolder = 0.035f;  // of the size, for a font that has no bold letters

struct Font {
    FcPattern* pattern = nullptr;
    FcCharSet* letters = nullptr;  // the pattern's own
    FT_Face face = nullptr;        // opened when it is needed
    bool isTried = false, isThin = false;
    hb_font_t* shaper = nullptr;
};

// A picture that letters are laid on, and grows with them.
struct Sheet {
    // Its left and top are measured from where the pen began on the baseline. Top counts upwards,
    // while the rows of pixels go down.
    Writing writing;

    void hold(int left, int top, int width, int height) {
        Writing& w = writing;
        // An empty sheet has no corner yet. Its zeros would otherwise count as one and stretch the
        // first picture to the pen's start.
        const bool isFirst = w.pixels.empty();
        const int right = isFirst ? left + width : std::max(left + width, w.left + w.width);
        const int bottom = isFirst ? top - height : std::min(top - height, w.top - w.height);
        // Say the sheet has left 0, top 10, width 8, height 10, and a letter comes at left 6, top
        // 12, 5 wide and 12 high. It grows to width 11, height 12 and top 12, and the old rows
        // move down by 2.
        Writing grown{w.advance, isFirst ? left : std::min(left, w.left), isFirst ? top : std::max(top, w.top)};
        grown.width = right - grown.left;
        grown.height = grown.top - bottom;
        grown.pixels.resize(static_cast<std::size_t>(grown.width * grown.height));
        for (int y = 0; y < w.height; ++y)
            std::copy_n(w.pixels.begin() + y * w.width, w.width,
                        grown.pixels.begin() + (y + grown.top - w.top) * grown.width + w.left - grown.left);
        w = std::move(grown);
    }
    // Lays one pixel over what is there; hold() must have made room for it.
    void lay(int left, int top, int x, int y, std::uint32_t color) {
        std::uint32_t& to =
            writing.pixels[static_cast<std::size_t>((writing.top - top + y) * writing.width + left + x - writing.left)];
        std::uint32_t mixed = 0;
        for (int shift = 0; shift < 32; shift += 8) {
            // What lies under keeps the share that the new alpha leaves: 200 under an alpha of 128
            // becomes 200 * 127 / 255 = 99. This is right only for colours already multiplied by
            // their alpha.
            const std::uint32_t under = (to >> shift & 255) * (255 - (color >> 24)) / 255;
            mixed |= std::min(255u, (color >> shift & 255) + under) << shift;
        }
        to = mixed;
    }
};

// The mean colour of a part of a picture whose pixels are b, g, r, a.
std::uint32_t colorOf(const FT_Bitmap& bitmap, float left, float top, float side) {
    // At scale 0.5 a side is 2, and column 3 takes the pixels 6 and 7. At scale 2 a side is 0.5,
    // and column 3 takes pixel 1 alone, as at least one is wanted.
    const int x0 = static_cast<int>(left), y0 = static_cast<int>(top);
    const int x1 = std::min(std::max(x0 + 1, engine::roundToInt(left + side)), static_cast<int>(bitmap.width));
    const int y1 = std::min(std::max(y0 + 1, engine::roundToInt(top + side)), static_cast<int>(bitmap.rows));
    std::uint32_t sums[4] = {}, count = 0;
    for (int y = y0; y < y1; ++y)
        for (int x = x0; x < x1; ++x, ++count)
            for (int part = 0; part < 4; ++part) sums[part] += bitmap.buffer[y * bitmap.pitch + 4 * x + part];
    // Widths are rounded up, so the last column may begin beyond the picture; it stays clear.
    if (count == 0) return 0;
    // Red and blue change places here, from b, g, r, a to r, g, b, a.
    return sums[2] / count | sums[1] / count << 8 | sums[0] / count << 16 | sums[3] / count << 24;
}

}  // namespace

struct SystemFonts::Installed {
    Installed() {
        FT_Init_FreeType(&library);
        config = FcInitLoadConfigAndFonts();
        texts = list("sans-serif");
        pictures = list("emoji");
    }
    ~Installed() {
        for (std::vector<Font>* fonts : {&texts, &pictures})
            for (Font& font : *fonts) {
                // The shaper uses the face and goes before it, and all faces go before their
                // library. A font that was never opened has null for both, which these calls put
                // up with.
                hb_font_destroy(font.shaper);
                FT_Done_Face(font.face);
                FcPatternDestroy(font.pattern);
            }
        FT_Done_FreeType(library);
        FcConfigDestroy(config);
    }

    std::vector<Font> list(const char* family) const {
        std::vector<Font> fonts;
        // The heaviest weight is asked for, so that bold fonts come early in the list.
        FcPattern* wanted = FcPatternBuild(nullptr, FC_FAMILY, FcTypeString, family, FC_WEIGHT, FcTypeInteger,
                                           FC_WEIGHT_BLACK, nullptr);
        FcConfigSubstitute(config, wanted, FcMatchPattern);
        FcDefaultSubstitute(wanted);
        FcResult result;
        // FcTrue leaves out fonts that add no characters to those before them.
        if (FcFontSet* found = FcFontSort(config, wanted, FcTrue, nullptr, &result)) {
            for (int i = 0; i < found->nfont; ++i) {
                Font font;
                // A new pattern of our own, which outlives the found set and is freed in the
                // destructor, or below when it has no list of characters.
                font.pattern = FcFontRenderPrepare(config, wanted, found->fonts[i]);
                // Stays if the font tells no weight, which then counts as bold enough.
                int weight = FC_WEIGHT_BLACK;
                FcPatternGetInteger(found->fonts[i], FC_WEIGHT, 0, &weight);
                font.isThin = weight < FC_WEIGHT_DEMIBOLD;
                if (FcPatternGetCharSet(font.pattern, FC_CHARSET, 0, &font.letters) == FcResultMatch)
                    fonts.push_back(font);
                else
                    FcPatternDestroy(font.pattern);
            }
            FcFontSetDestroy(found);
        }
        FcPatternDestroy(wanted);
        return fonts;
    }

    bool open(Font& font) {
        // A file is tried once. If that failed, the face is still null and the answer is no from
        // then on.
        if (std::exchange(font.isTried, true)) return font.face;
        FcChar8* file = nullptr;
        // One file may hold several fonts.
        int index = 0;
        FcPatternGetString(font.pattern, FC_FILE, 0, &file);
        FcPatternGetInteger(font.pattern, FC_INDEX, 0, &index);
        if (!file || FT_New_Face(library, reinterpret_cast<const char*>(file), index, &font.face) != 0) return false;
        // Before the shaper is made: it reads the size.
        if (!FT_IS_SCALABLE(font.face)) FT_Select_Size(font.face, 0);
        font.shaper = hb_ft_font_create(font.face, nullptr);
        // The same as in draw(), so that the advances fit the letters as they are painted.
        hb_ft_font_set_load_flags(font.shaper, FT_LOAD_NO_HINTING);
        return true;
    }

    // Which has most of a character. Signs that can be emoji are looked for among these first.
    Font* fontFor(std::string_view character) {
        std::vector<char32_t> codes;
        // Silent ones are left out, so no font gains by having them.
        while (!character.empty())
            if (const char32_t code = engine::nextCodePoint(character); !engine::isSilent(code)) codes.push_back(code);
        const bool isPicture = std::ranges::any_of(codes, engine::isPictograph);
        Font* best = nullptr;
        std::ptrdiff_t most = 0;
        for (std::vector<Font>* fonts : {isPicture ? &pictures : &texts, isPicture ? &texts : &pictures})
            for (Font& font : *fonts) {
                const auto has =
                    std::ranges::count_if(codes, [&](char32_t code) { return FcCharSetHasChar(font.letters, code); });
                // Only more than the best so far counts: the earlier font wins a tie, and one with
                // none of the codes is never taken. If two codes are wanted, a font with both
                // beats an earlier one with one. Opening comes last, so that files of losers stay
                // closed.
                if (has <= most || !open(font)) continue;
                best = &font;
                most = has;
            }
        return best;
    }

    void write(Font& font, std::string_view part, float size, Sheet& to) const {
        float scale = 1;  // of pictures that come in one size only
        if (!FT_IS_SCALABLE(font.face)) {
            // Pictures 128 pixels high, wanted at size 32, get a scale of 0.25.
            scale = size / font.face->size->metrics.y_ppem;
        } else {
            FT_Set_Char_Size(font.face, 0, static_cast<FT_F26Dot6>(size * 64), 0, 0);
            // The shaper keeps what it has read of the face's size and must be told of the new
            // one.
            hb_ft_font_changed(font.shaper);
        }
        hb_buffer_t* buffer = hb_buffer_create();
        hb_buffer_add_utf8(buffer, part.data(), static_cast<int>(part.size()), 0, static_cast<int>(part.size()));
        hb_buffer_guess_segment_properties(buffer);
        hb_shape(font.shaper, buffer, nullptr, 0);
        unsigned count = 0;
        const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
        const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
        // Places come in 64ths of a pixel: an advance of 640 is 10 pixels at scale 1. The pen is
        // the sheet's own advance, so the next part goes on where this one ends.
        for (unsigned i = 0; i < count; ++i) {
            const float x = to.writing.advance + static_cast<float>(places[i].x_offset) / 64 * scale;
            draw(font, glyphs[i].codepoint, x, static_cast<float>(places[i].y_offset) / 64 * scale, size, scale, to);
            to.writing.advance += static_cast<float>(places[i].x_advance) / 64 * scale;
        }
        hb_buffer_destroy(buffer);
    }

    static void draw(const Font& font, unsigned glyph, float x, float y, float size, float scale, Sheet& to) {
        const int bitmaps = FT_IS_SCALABLE(font.face) ? FT_LOAD_NO_BITMAP : 0;  // small ones of old fonts
        // A glyph that can't be drawn leaves a gap, since write() moves the pen on regardless.
        if (FT_Load_Glyph(font.face, glyph, FT_LOAD_NO_HINTING | FT_LOAD_COLOR | bitmaps) != 0) return;
        FT_GlyphSlot slot = font.face->glyph;
        if (slot->format == FT_GLYPH_FORMAT_OUTLINE) {
            // At size 40 this adds 40 * 0.035 * 64 = 89 units, about 1.4 pixels.
            if (font.isThin) FT_Outline_Embolden(&slot->outline, static_cast<FT_Pos>(size * kBolder * 64));
            // An outline can be moved by fractions before it is painted, which keeps the spacing
            // even; a ready picture is laid on whole pixels. The move shows up in bitmap_left and
            // bitmap_top, so x and y must not count again.
            FT_Outline_Translate(&slot->outline, engine::roundToInt(x * 64), engine::roundToInt(y * 64));
            x = y = 0;
        }
        // Glyphs that are pictures already pass through unchanged.
        if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0) return;
        const FT_Bitmap& bitmap = slot->bitmap;
        const bool isColored = bitmap.pixel_mode == FT_PIXEL_MODE_BGRA;
        // Grey pictures are copied pixel by pixel below, which works at their own size only; other
        // kinds of pixels aren't read at all.
        if (!isColored && (bitmap.pixel_mode != FT_PIXEL_MODE_GRAY || scale != 1)) return;
        const int width = static_cast<int>(std::ceil(static_cast<float>(bitmap.width) * scale));
        const int height = static_cast<int>(std::ceil(static_cast<float>(bitmap.rows) * scale));
        // A space, for example, which needs no room on the sheet.
        if (width == 0 || height == 0) return;
        const int left = engine::roundToInt(x + static_cast<float>(slot->bitmap_left) * scale);
        const int top = engine::roundToInt(y + static_cast<float>(slot->bitmap_top) * scale);
        to.hold(left, top, width, height);
        // A grey value is how much of the pixel is covered. Repeated in all four bytes it becomes
        // white of that alpha: 128 gives 0x80808080.
        for (int row = 0; row < height; ++row)
            for (int column = 0; column < width; ++column)
                to.lay(left, top, column, row,
                       isColored ? colorOf(bitmap, static_cast<float>(column) / scale, static_cast<float>(row) / scale,
                                           1 / scale)
                                 : bitmap.buffer[row * bitmap.pitch + column] * 0x01010101u);
    }

    FT_Library library = nullptr;
    FcConfig* config = nullptr;
    // Not changed after the constructor, since fontFor() hands out pointers into them.
    std::vector<Font> texts, pictures;
};

SystemFonts::SystemFonts() = default;
// Down here because deleting an Installed needs its full type.
SystemFonts::~SystemFonts() = default;

// The run has to hold at least one character. Its text must live until the return, as the parts
// point into it.
Writing SystemFonts::write(std::string_view run, float size) {
    if (!installed_) installed_ = std::make_unique<Installed>();
    struct Part {
        Font* font;
        std::string_view text;
    };
    std::vector<Part> parts;  // neighbours in the same font may join
    while (!run.empty()) {
        const std::string_view character = engine::nextCharacter(run);
        Font* font = installed_->fontFor(character);
        // One character that no font can show gives up the whole run, and the caller gets an empty
        // picture.
        if (!font) return {};
        // Both pieces lie side by side in the run, so a longer view from the same start covers
        // them.
        if (!parts.empty() && parts.back().font == font)
            parts.back().text = {parts.back().text.data(), parts.back().text.size() + character.size()};
        else
            parts.push_back({font, character});
    }
    // The pen goes from left to right, so a run that begins from the right needs its last part
    // first. The letters within a part are put in order by HarfBuzz.
    if (std::string_view first = parts.front().text; engine::isFromRight(engine::nextCodePoint(first)))
        std::ranges::reverse(parts);
    Sheet sheet;
    for (const Part& part : parts) installed_->write(*part.font, part.text, size, sheet);
    return sheet.writing;
}

}  // namespace platform
