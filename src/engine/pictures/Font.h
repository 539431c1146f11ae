#pragma once
// Text in the game's one font, with its dark outline. What that font lacks is written by the machine beside it.
//
//   TextBlock label("Level 3", {.size = 22});
//   label.paint(list, place);
#include <string_view>
#include <vector>

#include "engine/scene/DrawList.h"

namespace engine {

enum class TextAlign { LEFT, CENTER, RIGHT };

struct TextStyle {
    float size = 24;  // logical pixels
    Color color = Color::rgb(0xfffdf4);
    Color outline = Color::rgb(0x2b1a2e);
    float outlineWidth = 0.22f;  // of the size, half of it outside the letters; 0 for none
    TextAlign align = TextAlign::LEFT;
    float spacing = 0;         // between letters, as a part of the size
    float width = 0;           // lines are broken to fit; 0: only where the text says so
    float lineHeight = 1.15f;  // of the size
    bool markup = false;       // reads <color=#RRGGBB>, <size=n> and their ends; never for texts from elsewhere
};

// A text that is laid out once and painted often.
class TextBlock {
public:
    TextBlock() = default;
    TextBlock(std::string_view utf8, const TextStyle& style);

    Vec2 size() const { return size_; }  // widest line (or the style's width, if one is given) and all line heights
    Rect ink() const { return ink_; }    // what the letters themselves cover, without outline
    int lineCount() const { return lines_; }

    // `place` leads from the block, with the origin at its lower left corner, to the screen. The tint multiplies.
    void paint(DrawList& list, const Affine& place, Color tint = {}) const;

private:
    struct Letter {
        char32_t code;
        float size;
        Vec2 at;  // left end of the base line
        Color color;
    };
    void turn(std::size_t first, std::size_t last, float spacing);  // a line, into the order in which it is read

    std::vector<Letter> letters_;
    Vec2 size_;
    Rect ink_;
    int lines_ = 0;
    Color outline_;
    float outlineWidth_ = 0;
};

// Width of one line without markup.
float textWidth(std::string_view utf8, float size);
// Where in it the caret stands after so many bytes, from the left.
float caretPlace(std::string_view utf8, float size, std::size_t typed);

}  // namespace engine
