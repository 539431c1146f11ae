#include "engine/controls/InputField.h"

#include <cmath>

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

int characters(std::string_view text) {
    int count = 0;
    for (; !text.empty(); ++count) nextCodePoint(text);
    return count;
}

// A line has no line breaks, tabs or other letters without a picture.
std::string withoutControls(std::string_view text) {
    std::string clean;
    for (char c : text)
        if (static_cast<unsigned char>(c) >= ' ' && c != '\x7f') clean += c;
    return clean;
}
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
    to = withoutControls(to);
    if (limit > 0) to = std::string(firstCharacters(to, limit));
    if (to == text_) return;
    text_ = std::move(to);
    caret_ = characters(text_);
    selected_ = false;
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
    caret_ = characters(text_);
    selected_ = false;
    if (isInteractable && object().isActive()) world().system<Typing>().setTypist(&object());
    show();
}

void InputField::selectAll() { selected_ = !text_.empty(); }

void InputField::deactivate() {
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
    return firstCharacters(text_, to).substr(firstCharacters(text_, from).size());
}

void InputField::replace(int from, int to, std::string_view by) {
    const std::string head(part(0, from)), tail(part(to, characters(text_)));
    std::string added = withoutControls(by);
    if (limit > 0) added = std::string(firstCharacters(added, std::max(limit - from - characters(tail), 0)));
    const int caret = from + characters(added);
    setText(head + added + tail);
    caret_ = caret;
    show();
}

void InputField::OnType(std::string_view typed) {
    selected_ ? replace(0, characters(text_), typed) : replace(caret_, caret_, typed);
}

void InputField::OnKey(TypingKey key) {
    using enum TypingKey;
    const int all = characters(text_);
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
    const float left = mark_->object().localPosition().x - width(first_, caret_);
    const float x = object().transform().inverse().apply(event.position).x - left;
    selected_ = false;
    for (caret_ = first_; caret_ < characters(text_); ++caret_)
        if (x < (width(first_, caret_) + width(first_, caret_ + 1)) / 2) break;
    show();
}

// ---- looks ----

float InputField::width(int from, int to) const { return textWidth(part(from, to), label_->fontSize()); }

// Letters that have no room leave at the side where the caret is not.
void InputField::show() {
    if (!label_) return;
    const float room = object().rectangle()->size().x - kCaretWidth;
    const int all = characters(text_);
    first_ = std::min(first_, caret_);
    while (first_ < caret_ && width(first_, caret_) > room) ++first_;
    int last = all;
    while (last > caret_ && width(first_, last) > room) --last;

    const bool isHint = text_.empty();
    const bool isElsewhere = isEditing() && world().system<Typing>().isShownByPlatform;
    label_->setText(isElsewhere ? "" : isHint ? placeholder_ : std::string(part(first_, last)));
    label_->setColor(color_.withAlpha(color_.a * (isHint ? kPale : 1)));

    const Rect area = object().rectangle()->area();
    const float whole = width(first_, last), free = area.size().x - whole;
    const float left = area.min.x + free * static_cast<float>(label_->alignX()) / 2;
    Rectangle& mark = Rectangle::of(mark_->object());
    mark.setPivot({0, 0.5f});
    mark.setSize({selected_ ? whole : kCaretWidth, label_->fontSize()});
    mark_->object().setLocalPosition({left + (selected_ ? 0 : width(first_, caret_)), area.center().y, 0});
}

void InputField::update(float) {
    const Typing& typing = world().system<Typing>();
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
