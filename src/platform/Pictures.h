#pragma once
// How the pictures in files come onto the graphics card. A desktop decodes them in our own memory and hands the pixels
// over; a browser decodes them beside the game and lays them on the card itself.
#include <cstddef>
#include <optional>
#include <vector>

#include "engine/scene/TexturePages.h"

namespace platform::pictures {

extern const bool kAreDecodedHere;
extern const std::size_t kRoom;  // pixels that stay on the card though nobody sees them

// The pixels of a page, and then of its copies, each half as wide and high as the one before.
struct Levels {
    engine::TexturePage page;
    std::vector<engine::Pixels> smaller;
};
Levels levelsOf(engine::TexturePage page, int smallerCopies);
// Begins to read them beside the game, unless enough are being read.
void begin(const engine::TexturePage& page, int smallerCopies);
// Whoever can wait has them read beside the game, and asks again until they are there.
std::optional<Levels> read(const engine::TexturePage& page, int smallerCopies, bool canWait);

// Only where they are not decoded here: lays what has arrived on a new texture, which is bound, with so many smaller
// copies. Asked again until all of it is there, which is 1.
float lay(const engine::TexturePage& page, unsigned texture, int smallerCopies);
void forget(int page);  // by its number; whatever is on its way for it comes in vain

}  // namespace platform::pictures
