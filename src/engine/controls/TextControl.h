#pragma once
#include <string>

#include "engine/base/NamedEnum.h"
#include "engine/controls/Graphic.h"
#include "engine/pictures/Font.h"

namespace engine {

NAMED_ENUM(AlignX, LEFT, CENTER, RIGHT)
NAMED_ENUM(AlignY, TOP, MIDDLE, BOTTOM)

// A text in the rectangle of a control. It may reach over the edges.
class TextControl final : public Graphic {
public:
    TextControl() { setColor(TextStyle().color); }

    const std::string& text() const { return text_; }
    void setText(std::string text);
    float fontSize() const { return fontSize_; }  // logical pixels
    void setFontSize(float size);
    void setAlign(AlignX x, AlignY y);
    AlignX alignX() const { return alignX_; }
    AlignY alignY() const { return alignY_; }
    void setAlignsByShape(bool on);  // puts the letters themselves in the middle, not their lines
    void setBreaksLines(bool on);    // at the rectangle's width
    // <color=#RRGGBB>…</color> and <size=n>…</size>. Off for every text that comes from elsewhere.
    void setTagged(bool on);
    void setOutline(float width);  // as a part of the font size, 0 for none
    void setSpacing(float width);  // between letters, as a part of the font size
    float spacing() const { return spacing_; }

    Vec2 textSize() const { return block().size(); }  // what the text takes
    Rect worldInk() const;                            // what its letters cover

    void paint(const Painter& painter) const override;
    Rect worldBounds() const override;

private:
    const TextBlock& block() const;  // laid out anew when something changed
    Vec2 corner() const;             // the block's lower left, from the object's origin

    std::string text_;
    float fontSize_ = 20, outline_ = TextStyle().outlineWidth, spacing_ = 0;
    AlignX alignX_ = AlignX::CENTER;
    AlignY alignY_ = AlignY::MIDDLE;
    bool breaksLines_ = false, tagged_ = true, byShape_ = false;
    mutable TextBlock block_;
    mutable float width_ = 0;  // that block_ was laid out for
    mutable bool stale_ = true;
};

}  // namespace engine
