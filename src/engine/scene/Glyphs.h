#pragma once
// The letters of the game's font: their measures, and their pictures as they are needed. What it lacks, the machine
// writes: a run of such letters counts as one, with a code of its own.
#include <memory>
#include <string>
#include <string_view>

#include "engine/scene/MachineFont.h"
#include "engine/scene/Sprite.h"

namespace engine::glyphs {

std::string fontFile();
void setMachineFont(std::unique_ptr<MachineFont> font);  // without one, a box stands for each letter that is missing

// Takes the next letter or run off the front of a text. 0: there is nothing to see.
char32_t take(std::string_view& utf8);
// With which a run begins; a letter itself.
char32_t firstCodePoint(char32_t code);

struct Measures {
    float advance = 0.5f;  // all in parts of the text size
    Rect ink;              // around the letter's place on the base line
};
const Measures& measures(char32_t code);

// How much farther apart two neighbours stand than their advance says; mostly below 0, and 0 beside a blank.
float kerning(char32_t left, char32_t right);

struct Picture {
    PageId page = 0;
    Rect uv;
    Rect area;  // real pixels around the letter's place on the base line; empty when there is nothing to show
    bool hasOwnColors = false;  // an emoji
};
// The letter so many real pixels high, or its outline with a stroke of that part of the size (0: the letter itself).
const Picture& picture(char32_t code, int pixels, float stroke);

// Forgets all pictures, or only when there are very many. Not while a frame is painted.
void forget();
void trim();

}  // namespace engine::glyphs
