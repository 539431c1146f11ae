// The browser decodes the picture files beside the game, and Pictures.js lays them on the card.
#include "platform/Pictures.h"

#include <emscripten.h>

#include <map>
#include <string>

#include "engine/base/Text.h"
#include "engine/scene/TexturePages.h"

namespace platform::pictures {

const bool kAreDecodedHere = false;
const std::size_t kRoom = 32'000'000;

namespace {

EM_JS(void, picturesOrder, (int page, const char* lines), { Pictures.order(page, UTF8ToString(lines)); });
EM_JS(bool, picturesAreOrdered, (int page), { return Pictures.areOrdered(page); });
EM_JS(float, picturesLay, (int page, unsigned texture, int width, int height, int levels, bool isCovered),
      { return Pictures.lay(page, texture, width, height, levels, isCovered); });
EM_JS(void, picturesForget, (int page), { Pictures.forget(page); });

}  // namespace

// There are no threads here, and nothing but small pages of the game's own making.
std::optional<Levels> read(const engine::TexturePage& page, int smallerCopies, bool) {
    return levelsOf(page, smallerCopies);
}

void begin(const engine::TexturePage&, int) {}  // the browser reads all that is ordered

float lay(const engine::TexturePage& page, unsigned texture, int smallerCopies) {
    if (!picturesAreOrdered(page.number)) {
        std::map<std::string, std::string> lines;
        for (const engine::PagePiece& p : page.pieces)
            lines[p.file->path] +=
                engine::join(" ", p.left, " ", p.top, " ", p.width, " ", p.height, " ", p.x, " ", p.y);
        std::string all;
        for (const auto& [path, numbers] : lines) all += path + numbers + "\n";
        picturesOrder(page.number, all.c_str());
    }
    int levels = 1;
    while (levels <= smallerCopies && std::max(page.width, page.height) >> levels) ++levels;
    return picturesLay(page.number, texture, page.width, page.height, levels, engine::texturePages().isCovered);
}

void forget(int page) { picturesForget(page); }

}  // namespace platform::pictures
