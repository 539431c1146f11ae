/*
 * Cuts text into codes and gives each code its measures and its picture on a texture page. A code
 * below runs::kFirst is a letter drawn by FreeType, one from there on is a run written by the
 * machine font, and measures and picture branch on that. All results are kept in one Atlas, built
 * on first use. Pictures live until forget drops them together with their pages, so references to
 * them must not be held across that call.
 */
#include "engine/scene/Glyphs.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_STROKER_H

#include <hb.h>

#include <map>
#include <tuple>

#include "engine/base/AssetFolder.h"
#include "engine/base/Characters.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Runs.h"

namespace engine::glyphs {

// An installed game brings its own.
std::string fontFile() {
    const std::string name = "LeagueSpartan-Black.otf";
    const files::Path own = assetFolder() / "fonts" / name;
    return files::exists(own) ? own.string() : "/usr/share/fonts/opentype/league-spartan/" + name;
}

namespace {
constexpr int kSide = 1024;
// trim drops everything once there are more, so a seventh page makes the next trim start afresh.
constexpr std::size_t kMostPages = 6;
constexpr float kLowerLip = 0.05f;  // how much farther the outline reaches below, in parts of the size
constexpr int kMeasured = 64;       // pixels of a run whose measures are taken
constexpr float kBolder = 0.02f;    // in parts of the size: few fonts are as bold as ours
constexpr int kLargestRun = 96;     // pixels; larger ones are stretched
// Lies beyond the last Unicode character, 0x10FFFF, so it can't be mistaken for a letter. It
// differs from 0, which means that there is nothing to see.
constexpr char32_t kMissing = 0xFFFFFFFF;

struct Atlas {
    // If the font can't be opened, face, stroker and shaper stay null: letters then get the
    // default measures, empty pictures and no kerning, while runs still go to the machine font.
    Atlas() {
        const std::string file = fontFile();
        if (FT_Init_FreeType(&library) != 0 || FT_New_Face(library, file.c_str(), 0, &face) != 0) {
            log::error("no font ", file, ": texts stay invisible");
            face = nullptr;
            return;
        }
        FT_Stroker_New(library, &stroker);
        const std::string content = files::read(file).value_or("");
        // The blob takes a copy, because content ends with this constructor. Font, face and blob
        // hold references to one another, so ours can be given up at once.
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
        // Frees the face too, which is why it has no call of its own; the stroker must go before
        // the library.
        if (library) FT_Done_FreeType(library);
    }

    FT_Library library = nullptr;
    FT_Face face = nullptr;
    FT_Stroker stroker = nullptr;
    hb_font_t* shaper = nullptr;  // FreeType does not read the pairs of this kind of font
    std::map<char32_t, Measures> measures;
    std::map<std::pair<char32_t, char32_t>, float> kernings;
    // By code, height in pixels and stroke in hundredths of the size.
    std::map<std::tuple<char32_t, int, int>, Picture> pictures;
    std::vector<PageId> pages;
    // Belongs to the last page only; store replaces it whenever it adds one.
    PagePacker packer{0, 0};
};

std::unique_ptr<MachineFont> machineFont;
bool isUsed = false;  // reading the font takes a while, and the first picture of the game has no text

Atlas& atlas() {
    isUsed = true;
    static Atlas only;
    return only;
}

// Written once at 64 pixels and divided by that, so the result fits all sizes: an advance of 96
// pixels becomes 1.5.
Measures measureRun(char32_t code) {
    const Writing run = runs::write(machineFont.get(), runs::textOf(code), kMeasured);
    const auto place = [](int x, int y) { return Vec2{static_cast<float>(x), static_cast<float>(y)} / kMeasured; };
    return {run.advance / kMeasured, {place(run.left, run.top - run.height), place(run.left + run.width, run.top)}};
}

// Without scaling FreeType answers in font units: at 1000 units per em an advance of 600 becomes
// 0.6. A letter that can't be loaded keeps the default advance and an empty ink.
Measures measure(FT_Face face, char32_t code) {
    if (code >= runs::kFirst) return measureRun(code);
    Measures m;
    if (!face || FT_Load_Char(face, code, FT_LOAD_NO_SCALE) != 0) return m;
    float em = 1 / static_cast<float>(face->units_per_EM);
    const FT_Glyph_Metrics& raw = face->glyph->metrics;
    m.advance = static_cast<float>(raw.horiAdvance) * em;
    m.ink.min = Vec2{static_cast<float>(raw.horiBearingX), static_cast<float>(raw.horiBearingY - raw.height)} * em;
    m.ink.max = Vec2{static_cast<float>(raw.horiBearingX + raw.width), static_cast<float>(raw.horiBearingY)} * em;
    return m;
}

// Shapes both letters together and compares the first one's advance with what it has alone. At
// 1000 units per em, 560 instead of 600 gives -0.04. Ligatures are off, since they would merge the
// pair into one glyph; if there still aren't exactly two glyphs, the result is 0.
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

// Puts a picture on a page.
Picture store(Atlas& a, const Writing& writing) {
    const auto& [advance, left, top, width, height, pixels] = writing;
    if (width == 0 || height == 0) return {};
    int x, y;
    // Two more pixels each way leave room for the clear rim. When the last page is full a new one
    // begins, and earlier pages aren't tried again. What doesn't fit on an empty page gives an
    // empty picture.
    if (a.pages.empty() || !a.packer.place(width + 2, height + 2, x, y)) {
        a.pages.push_back(texturePages().add(kSide, kSide, {}, false));
        a.packer = PagePacker(kSide, kSide);
        if (!a.packer.place(width + 2, height + 2, x, y)) return {};
    }
    ++x;
    ++y;
    TexturePage& page = *texturePages().find(a.pages.back());
    for (int row = 0; row < height; ++row) std::copy_n(pixels.begin() + row * width, width, page.row(y + row) + x);
    page.markChanged(y, y + height);
    // One clear pixel around it belongs to the picture, so that its edge stays soft between two pixels.
    auto place = [](int px, int py) { return Vec2{static_cast<float>(px), static_cast<float>(py)}; };
    // Both rectangles include the rim and so have the same size in pixels: a picture of 10 by 12
    // with left 1 and top 9 covers (0, -4) to (12, 10).
    return {a.pages.back(),
            {place(x - 1, y - 1) / kSide, place(x + width + 1, y + height + 1) / kSide},
            {place(left - 1, top - height - 1), place(left + width + 1, top + 1)}};
}

// White, with the grey of the drawn letter as alpha.
Writing writingOf(const FT_BitmapGlyphRec& drawn) {
    const FT_Bitmap& bitmap = drawn.bitmap;
    // The advance stays 0, as store has no use for it; measures supplies the real one.
    Writing letter{0, drawn.left, drawn.top, static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows), {}};
    // Rows lie pitch bytes apart, which may be more than the width. The factor repeats the grey in
    // all four bytes, 0x80 becoming 0x80808080: white with premultiplied alpha.
    for (int row = 0; row < letter.height; ++row)
        for (int column = 0; column < letter.width; ++column)
            letter.pixels.push_back(bitmap.buffer[row * bitmap.pitch + column] * 0x01010101u);
    return letter;
}

int lipOf(int pixels) { return roundToInt(kLowerLip * static_cast<float>(pixels)); }

Picture paintRun(Atlas& a, char32_t code, int pixels, float stroke) {
    // The run must fit on one page, so a long one is drawn smaller and stretched. With ink 20
    // sizes wide and no stroke, 1008 / 20.2 allows 49 pixels; asked for 80, the area grows by 80 /
    // 49. The pixels asked for must be at least 1, or the clamp has no valid range.
    const float widest = (kSide - 16) / (measures(code).ink.size().x + stroke + 0.2f);
    const int drawn = std::clamp(static_cast<int>(widest), 1, std::min(pixels, kLargestRun));
    Writing run = runs::write(machineFont.get(), runs::textOf(code), drawn);
    const bool isColored = runs::isColored(run);
    // Half the stroke lies outside the letter's edge. At 50 pixels and a stroke of 0.1, a plain
    // run grows by (0.02 + 0.05) * 50 = 3.5 pixels; a coloured one isn't made bolder.
    const float wider = ((isColored ? 0 : kBolder) + stroke / 2) * static_cast<float>(drawn);
    if (wider > 0) run = runs::spread(run, wider);
    if (stroke > 0) run = runs::drawOut(run, lipOf(drawn));
    Picture done = store(a, run);
    const float stretch = static_cast<float>(pixels) / static_cast<float>(drawn);
    done.area = {done.area.min * stretch, done.area.max * stretch};
    done.hasOwnColors = isColored && stroke == 0;
    return done;
}

Picture paint(Atlas& a, char32_t code, int pixels, float stroke) {
    if (code >= runs::kFirst) return paintRun(a, code, pixels, stroke);
    if (!a.face) return {};
    FT_Set_Pixel_Sizes(a.face, 0, static_cast<FT_UInt>(pixels));
    // The stroker needs an outline, so bitmaps inside the font are refused. Without hinting the
    // shape keeps the proportions that measure reports.
    if (FT_Load_Char(a.face, code, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return {};
    FT_Glyph glyph;
    if (FT_Get_Glyph(a.face->glyph, &glyph) != 0) return {};
    int lip = 0;
    if (stroke > 0) {
        // FreeType counts in 64ths of a pixel: a stroke of 0.1 at 40 pixels gives 128, a radius of
        // 2 pixels.
        auto radius = static_cast<FT_Fixed>(stroke / 2 * static_cast<float>(pixels) * 64);
        FT_Stroker_Set(a.stroker, radius, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // Takes only the outer border, so the outline comes out as a filled shape. This call and
        // the conversion to a bitmap each replace the glyph and free the old one; the single
        // FT_Done_Glyph below frees whichever is left.
        FT_Glyph_StrokeBorder(&glyph, a.stroker, false, true);
        lip = lipOf(pixels);
    }
    Picture done;
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
        const Writing letter = writingOf(*reinterpret_cast<FT_BitmapGlyph>(glyph));
        done = store(a, lip > 0 ? runs::drawOut(letter, lip) : letter);
    }
    FT_Done_Glyph(glyph);
    return done;
}

// The code of a character that is a letter of the font, also when it came as a letter and its accents.
char32_t letterOf(std::string_view character) {
    char32_t letter = nextCodePoint(character);
    if (letter < 0x80 && character.empty()) return letter;
    if (isInvisible(letter)) return 0;
    // Joins the accents one by one: e and U+0301 become U+00E9, which the font is then asked for.
    // If two don't combine into one character, the whole goes to the machine font.
    while (!character.empty()) {
        const char32_t mark = nextCodePoint(character);
        hb_codepoint_t whole = 0;
        if (!hb_unicode_compose(hb_unicode_funcs_get_default(), letter, mark, &whole)) return kMissing;
        letter = whole;
    }
    if (isBlank(letter)) return ' ';
    // Without a font, letters that get this far count as present and don't become runs.
    return !atlas().face || FT_Get_Char_Index(atlas().face, letter) != 0 ? letter : kMissing;
}
}  // namespace

void setMachineFont(std::unique_ptr<MachineFont> font) {
    forget();
    // Measures of runs came from the old machine font. Those of letters go as well and are simply
    // taken again when needed.
    if (isUsed) atlas().measures.clear();
    machineFont = std::move(font);
}

// The text must not be empty, since the plain path reads its first character unchecked.
char32_t take(std::string_view& utf8) {
    const auto isPlain = [&](std::size_t at) {
        return at >= utf8.size() || static_cast<unsigned char>(utf8[at]) < 0x80;
    };
    // The second byte matters as well: an accent after a plain letter belongs to it and must go
    // through letterOf.
    if (isPlain(0) && isPlain(1)) {  // nothing of it can belong to anything else
        const auto letter = static_cast<char32_t>(utf8.front());
        utf8.remove_prefix(1);
        return letter;
    }
    const std::string_view all = utf8, character = nextCharacter(utf8);
    if (const char32_t letter = letterOf(character); letter != kMissing) return letter;
    // Looks ahead with rest, and utf8 follows only once the next character is also missing and
    // belongs to the same run. The character that ends the run thus stays for the next call.
    for (std::string_view rest = utf8; !rest.empty(); utf8 = rest) {
        const std::string_view next = nextCharacter(rest);
        if (letterOf(next) != kMissing || !runs::isOne(character, next)) break;
    }
    // What was taken is the difference in length: of 12 bytes with 3 left, the first 9 are the
    // run.
    return runs::codeOf(all.substr(0, all.size() - utf8.size()));
}

char32_t firstCodePoint(char32_t code) {
    if (code < runs::kFirst) return code;
    std::string_view run = runs::textOf(code);
    return nextCodePoint(run);
}

const Measures& measures(char32_t code) {
    Atlas& a = atlas();
    // The entry stays even if measuring fails, so a bad letter isn't tried again each time. Adding
    // others to the map doesn't move it, so the reference holds until setMachineFont clears the
    // map.
    auto [at, isNew] = a.measures.try_emplace(code);
    if (isNew) at->second = measure(a.face, code);
    return at->second;
}

float kerning(char32_t left, char32_t right) {
    // Runs have no glyph in the font, so there is no pair to look up.
    if (left == ' ' || right == ' ' || left >= runs::kFirst || right >= runs::kFirst) return 0;
    Atlas& a = atlas();
    auto [at, isNew] = a.kernings.try_emplace({left, right});
    if (isNew) at->second = measurePair(a.shaper, left, right);
    return at->second;
}

const Picture& picture(char32_t code, int pixels, float stroke) {
    Atlas& a = atlas();
    // Strokes that round to the same hundredth share the picture that was painted first.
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
    // Pictures name these pages, so both must go together. Measures and kernings depend on no page
    // and stay.
    for (PageId page : a.pages) texturePages().release(page);
    a.pages.clear();
    a.pictures.clear();
}

}  // namespace engine::glyphs
