/*
 * Keeps a text with its style, lays it out when needed and paints it within the control's
 * rectangle. Setters only note that the layout is stale, and block() renews it at the next
 * question, so several changes cost one layout. Painting and both bounds start from corner(),
 * which places the finished block.
 */
#include "engine/controls/TextControl.h"

#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"

namespace engine {

namespace {
template <class T>
bool change(T& value, T to) {
    if (value == to) return false;
    value = std::move(to);
    return true;
}
}  // namespace

// `|=` keeps an earlier change that no layout has taken up yet.
void TextControl::setText(std::string text) { stale_ |= change(text_, std::move(text)); }
void TextControl::setFontSize(float size) { stale_ |= change(fontSize_, size); }
void TextControl::setBreaksLines(bool on) { stale_ |= change(breaksLines_, on); }
void TextControl::setTagged(bool on) { stale_ |= change(tagged_, on); }
void TextControl::setOutline(float width) { stale_ |= change(outline_, width); }
void TextControl::setSpacing(float width) { stale_ |= change(spacing_, width); }
// Only moves the finished block, as the vertical alignment does, so nothing goes stale.
void TextControl::setAlignsByShape(bool on) { byShape_ = on; }
void TextControl::setAlign(AlignX x, AlignY y) {
    stale_ |= change(alignX_, x);
    alignY_ = y;
}

const TextBlock& TextControl::block() const {
    // Compared at each call, since the rectangle can change without a setter here.
    float width = breaksLines_ ? area().size().x : 0;
    if (stale_ || width != width_) {
        TextStyle style;
        style.size = fontSize_;
        // White, because paint() brings the control's colour as a tint; a new colour needs no new
        // layout.
        style.color = {1, 1, 1, 1};
        style.outlineWidth = outline_;
        style.spacing = spacing_;
        // Relies on both enums having the same order.
        style.align = static_cast<TextAlign>(alignX_);
        style.width = width;
        style.markup = tagged_;
        block_ = TextBlock(text_, style);
        width_ = width;
        stale_ = false;
    }
    return block_;
}

Vec2 TextControl::corner() const {
    const TextBlock& text = block();
    Rect room = area(), letters = byShape_ ? text.ink() : Rect{{0, 0}, text.size()};
    Vec2 free = room.size() - letters.size();
    // The values 0, 1, 2 become parts of the free room, turned round for y, which grows upwards.
    // Where the text is wider than the room the free part is negative: 140 in 100, centred, starts
    // at -20.
    Vec2 part{static_cast<float>(alignX_) * 0.5f, 1 - static_cast<float>(alignY_) * 0.5f};
    return room.min + free * part - letters.min;
}

void TextControl::paint(const Painter& painter) const {
    if (text_.empty()) return;
    Vec2 at = corner();
    block().paint(painter.list, painter.place(object()) * Affine::of(at, 0, {1, 1}),
                  color().withAlpha(color().a * painter.alpha));
}

Rect TextControl::worldBounds() const {
    Vec2 at = corner(), outline = Vec2{1, 1} * (fontSize_ * outline_);
    return boundsOf({at - outline, at + block().size() + outline}, object().transform());
}

Rect TextControl::worldInk() const {
    const Rect ink = block().ink();
    const Vec2 at = corner();
    return boundsOf({at + ink.min, at + ink.max}, object().transform());
}

COMPONENT(TextControl) {
    EXTENDS(Graphic);
    table.attribute("text", &TextControl::setText);
    table.attribute("font", &TextControl::setFontSize);
    table.attribute(
        "alignX", +[](TextControl& text, AlignX x) { text.setAlign(x, text.alignY()); });
    table.attribute(
        "alignY", +[](TextControl& text, AlignY y) { text.setAlign(text.alignX(), y); });
    table.attribute("alignsByShape", &TextControl::setAlignsByShape);
    table.attribute("breaksLines", &TextControl::setBreaksLines);
    table.attribute("tagged", &TextControl::setTagged);
    table.attribute("outline", &TextControl::setOutline);
}

}  // namespace engine
