/*
 * Edits a single line of text and shows as much of it as fits, with a caret or a marked selection.
 * Typed text and keys come in while the field is the typist of the world's Typing system. They go
 * through replace(), which builds the new line and hands it to setText(), or move the caret alone.
 * After either, show() picks the letters that fit around the caret, and update() colours the mark
 * in each frame. Caret and visible range count characters, not bytes, so the text is cut through
 * part().
 */
#include "engine/controls/InputField.h"

#include <cmath>
#include <limits>

#include "engine/base/Characters.h"
#include "engine/controls/Button.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"

namespace engine {

namespace {
constexpr float kPale = 0.65f;    // of the placeholder
constexpr float kMarked = 0.3f;   // of the colour over a selected text
constexpr float kBlink = 0.5f;    // seconds that the caret shows, and as long does not
constexpr float kCaretWidth = 2;  // logical pixels
}  // namespace

void InputField::created() {
    label_ = object().component<TextControl>();
    label_->setTagged(false);
    mark_ = &world().create("Caret", &object()).add<Image>();
    mark_->catchesTouches = false;
    mark_->setAlpha(0);
    show();
}

bool InputField::isEditing() const { return world().system<Typing>().typist() == &object(); }

void InputField::setText(std::string to) {
    to = plainLine(to);
    if (limit > 0) to = std::string(firstCharacters(to, limit));
    // An equal text sends no notice and leaves the caret alone, so a listener of `changed` may set
    // the same text again without an endless loop.
    if (to == text_) return;
    text_ = std::move(to);
    caret_ = countCharacters(text_);
    selected_ = false;
    // Before the notice, so that listeners find text, caret and picture in agreement.
    show();
    changed.send();
}

void InputField::setPlaceholder(std::string text) {
    placeholder_ = std::move(text);
    show();
}

void InputField::setColor(Color color) {
    color_ = color;
    show();
}

void InputField::activate() {
    caret_ = countCharacters(text_);
    selected_ = false;
    if (isInteractable && object().isActive()) world().system<Typing>().setTypist(&object());
    show();
}

// Call it after activate(), which clears the selection.
void InputField::selectAll() { selected_ = !text_.empty(); }

void InputField::deactivate() {
    // Another field may be the typist by now, and its editing must go on.
    if (isEditing()) world().system<Typing>().setTypist(nullptr);
}

void InputField::activated(bool active) {
    if (!active) deactivate();
}

void InputField::OnEndTyping() {
    selected_ = false;
    first_ = 0;
    show();
    if (object().isActive()) ended.send();
}

// ---- editing ----

std::string_view InputField::part(int from, int to) const {
    // The view points into text_ and holds only until that changes. `from` must not lie beyond
    // `to`, or substr() may throw.
    return firstCharacters(text_, to).substr(firstCharacters(text_, from).size());
}

void InputField::replace(int from, int to, std::string_view by) {
    const std::string tail(part(to, countCharacters(text_)));
    // What is typed may belong to the character before it, as accents do.
    std::string head = plainLine(join(part(0, from), by));
    // The limit cuts what is typed, not what stands behind the caret. With limit 5, "xyz" typed in
    // the middle of "abcd" leaves room for 3 characters before "cd": the text becomes "abxcd", the
    // caret 3.
    if (limit > 0) head = firstCharacters(head, std::max(limit - countCharacters(tail), 0));
    setText(head + tail);
    // setText() puts the caret at the end when the text changes, so its real place can be set only
    // afterwards.
    caret_ = std::min(countCharacters(head), countCharacters(text_));
    show();
}

void InputField::OnType(std::string_view typed) {
    selected_ ? replace(0, countCharacters(text_), typed) : replace(caret_, caret_, typed);
}

void InputField::OnKey(TypingKey key) {
    using enum TypingKey;
    const int all = countCharacters(text_);
    // With a selection both keys remove the whole text; the other keys just drop the selection.
    if ((key == BACKSPACE || key == DELETE) && selected_) return replace(0, all, "");
    selected_ = false;
    if (key == BACKSPACE && caret_ > 0) replace(caret_ - 1, caret_, "");
    if (key == DELETE && caret_ < all) replace(caret_, caret_ + 1, "");
    if (key == LEFT) caret_ = std::max(caret_ - 1, 0);
    if (key == RIGHT) caret_ = std::min(caret_ + 1, all);
    if (key == HOME) caret_ = 0;
    if (key == END) caret_ = all;
    show();
    if (key == ENTER) deactivate();
}

void InputField::OnPointerClick(const PointerEvent& event) {
    if (!isInteractable || !takesInput(object())) return;
    if (!isEditing()) activate();
    const float touched = object().transform().inverse().apply(event.position).x;
    selected_ = false;
    float nearest = std::numeric_limits<float>::max();
    // last_ is included because the caret can also stand behind the last visible letter. With
    // places at 0, 10 and 20, a touch at 14 is nearest to 10; of two equally near places the left
    // one wins.
    for (int i = first_; i <= last_; ++i)
        if (const float away = std::abs(place(i) - touched); away < nearest) {
            nearest = away;
            caret_ = i;
        }
    show();
}

// ---- looks ----

float InputField::width(int from, int to) const { return textWidth(part(from, to), label_->fontSize()); }

float InputField::left() const {
    const Rect area = object().rectangle()->area();
    // The alignment's number, halved, is the share of the free room that goes to the left. With
    // 100 of width, 60 of letters and the number 1, the text begins 20 from the edge.
    return area.min.x + (area.size().x - width(first_, last_)) * static_cast<float>(label_->alignX()) / 2;
}

float InputField::place(int caret) const {
    // caretPlace() gets its offset in bytes within the visible part, hence size() and not a count
    // of characters.
    return left() + caretPlace(part(first_, last_), label_->fontSize(), part(first_, caret).size());
}

// Letters that have no room leave at the side where the caret is not.
void InputField::show() {
    // Without the label there is nothing to draw yet; created() calls this again once it has it.
    if (!label_) return;
    const float room = object().rectangle()->size().x - kCaretWidth;
    const int all = countCharacters(text_);
    // The window moves only as far as the caret forces it. With ten letters of 10 each and room
    // for 50, a caret at 10 shows letters 5 to 10; moved to 3, it shows 3 to 8.
    first_ = std::min(first_, caret_);
    while (first_ < caret_ && width(first_, caret_) > room) ++first_;
    last_ = all;
    while (last_ > caret_ && width(first_, last_) > room) --last_;

    const bool isHint = text_.empty();
    // While the platform shows the text itself, the label stays empty, so that it isn't seen
    // twice.
    const bool isElsewhere = isEditing() && world().system<Typing>().isShownByPlatform;
    label_->setText(isElsewhere ? "" : isHint ? placeholder_ : std::string(part(first_, last_)));
    label_->setColor(color_.withAlpha(color_.a * (isHint ? kPale : 1)));

    const Rect area = object().rectangle()->area();
    Rectangle& mark = Rectangle::of(mark_->object());
    mark.setPivot({0, 0.5f});
    mark.setSize({selected_ ? width(first_, last_) : kCaretWidth, label_->fontSize()});
    mark_->object().setLocalPosition({selected_ ? left() : place(caret_), area.center().y, 0});
}

void InputField::update(float) {
    const Typing& typing = world().system<Typing>();
    // A selection shows steadily; a caret shows in the first half of each second: at 7.3 s it is
    // there, at 7.6 s it isn't.
    const bool shows = isEditing() && !typing.isShownByPlatform &&
                       (selected_ || std::fmod(world().unscaledTime(), 2 * kBlink) < kBlink);
    mark_->setColor(color_.withAlpha(shows ? color_.a * (selected_ ? kMarked : 1) : 0));
}

COMPONENT(InputField) {
    table.attribute("text", &InputField::setText);
    table.attribute("color", &InputField::setColor);
    table.attribute("placeholder", &InputField::setPlaceholder);
    table.attribute("limit", &InputField::limit);
    table.attribute("interactable", &InputField::isInteractable);
    table.event("change", &InputField::changed);
    table.event("end", &InputField::ended);
}

}  // namespace engine
