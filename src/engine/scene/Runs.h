#pragma once
// Pieces of text that the game's font lacks, each written by the machine as one picture. To whoever lays out a text
// such a run is a letter like any other, with a code above all that Unicode has; see Glyphs.h.
#include <string>
#include <string_view>

#include "engine/scene/MachineFont.h"

namespace engine::runs {

inline constexpr char32_t kFirst = 0x110000;

char32_t codeOf(std::string_view run);
const std::string& textOf(char32_t code);
// Whether these two characters belong to one run: letters of the same direction that may join.
bool isOne(std::string_view character, std::string_view next);

// By the machine, or a box for each character when it can't. `size` is that of the game's letters beside it.
Writing write(MachineFont* machine, const std::string& run, int size);

// The white shape of a picture with so many pixels around it.
Writing spread(const Writing& writing, float radius);
// The same picture, drawn out downwards.
Writing drawOut(const Writing& writing, int pixels);
bool isColored(const Writing& writing);

}  // namespace engine::runs
