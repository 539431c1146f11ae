#pragma once
// How the pictures in files come onto the graphics card. A desktop decodes them in our own memory and hands the pixels
// over; a browser decodes them beside the game and lays them on the card itself.
#include <cstddef>

namespace engine {
class TexturePage;
}

namespace platform::pictures {

extern const bool kAreDecodedHere;
extern const std::size_t kRoom;  // pixels that stay on the card though nobody sees them

// Only where they are not decoded here: lays what has arrived on a new texture, which is bound, with so many smaller
// copies. Asked again until all of it is there, which is 1.
float lay(const engine::TexturePage& page, unsigned texture, int smallerCopies);
void forget(int page);  // by its number; whatever is on its way for it comes in vain

}  // namespace platform::pictures
