#pragma once
#include <string_view>

#include "engine/scene/TexturePages.h"

namespace engine {

// A piece of text as one picture. Places are real pixels from the start of the base line, y up.
struct Writing {
    float advance = 0;      // to where the next letter begins
    int left = 0, top = 0;  // the picture's upper left corner
    int width = 0, height = 0;
    Pixels pixels;  // letters are white; emoji have their colours
};

// What the machine itself can write: texts in scripts that the game's font lacks.
class MachineFont {
public:
    virtual ~MachineFont() = default;
    // A word or a sign, which needs no break and reads in one direction; `size` is that of the font in pixels. Without
    // pixels when the machine doesn't know how.
    virtual Writing write(std::string_view run, float size) = 0;
};

}  // namespace engine
