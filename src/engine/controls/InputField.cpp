#include "engine/controls/InputField.h"

#include <cmath>

#include "engine/controls/Button.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/World.h"

namespace engine {

namespace {
constexpr float kPale = 0.45f;    // of the placeholder
constexpr float kMarked = 0.3f;   // of the colour behind a selected text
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

bool InputField::isEditing() const { return world().system<Input>().typist() == &object(); }

void InputField::setText(std::string to) {
    to = withoutControls(to);
    if (limit > 0) to = std::string(firstCharacters(to, limit));
    if (to == text()) return;
    TextControl::setText(to);
    caret_ = characters(to);
    selected_ = false;
    changed.send(std::move(to));
}

void InputField::setPlaceholder(std::string text) {
    placeholder_ = std::move(text);
    layoutAgain();
}

void InputField::activate() {
    caret_ = characters(text());
    selected_ = false;
    if (isInteractable && object().isActive()) world().system<Input>().setTypist(&object());
}

void InputField::selectAll() { selected_ = !text().empty(); }

void InputField::deactivate() {
    if (isEditing()) world().system<Input>().setTypist(nullptr);
}

void InputField::activated(bool active) {
    if (!active) deactivate();
}

void InputField::OnEndTyping() {
    selected_ = false;
    if (object().isActive()) ended.send(text());
}

// ---- editing ----

void InputField::replace(int from, int to, std::string_view by) {
    std::string_view old = text(), head = firstCharacters(old, from);
    std::string tail(old.substr(firstCharacters(old, to).size())), added = withoutControls(by);
    if (limit > 0) added = std::string(firstCharacters(added, std::max(limit - from - characters(tail), 0)));
    int caret = from + characters(added);
    setText(join(head, added, tail));
    caret_ = caret;
}

void InputField::OnType(std::string_view typed) {
    int all = characters(text());
    selected_ ? replace(0, all, typed) : replace(caret_, caret_, typed);
}

void InputField::OnKey(Key key) {
    int all = characters(text());
    bool erases = key == Key::BACKSPACE || key == Key::DELETE;
    if (erases && selected_) return replace(0, all, "");
    selected_ = false;
    if (key == Key::BACKSPACE && caret_ > 0) replace(caret_ - 1, caret_, "");
    if (key == Key::DELETE && caret_ < all) replace(caret_, caret_ + 1, "");
    if (key == Key::LEFT) caret_ = std::max(caret_ - 1, 0);
    if (key == Key::RIGHT) caret_ = std::min(caret_ + 1, all);
    if (key == Key::HOME) caret_ = 0;
    if (key == Key::END) caret_ = all;
    if (key == Key::ENTER) deactivate();
}

void InputField::OnPointerClick(const PointerEvent& event) {
    if (!isInteractable || !takesInput(object())) return;
    if (!isEditing()) activate();
    float x = object().transform().inverse().apply(event.position).x - corner().x - slide();
    selected_ = false;
    for (caret_ = 0; caret_ < characters(text()); ++caret_)
        if (x < (widthBefore(caret_) + widthBefore(caret_ + 1)) / 2) break;
}

// ---- looks ----

float InputField::widthBefore(int letter) const { return textWidth(firstCharacters(text(), letter), fontSize()); }

float InputField::slide() const {
    float caret = corner().x + widthBefore(caret_);
    return isEditing() ? std::clamp(caret, area().min.x, area().max.x - kCaretWidth) - caret : 0;
}

void InputField::paint(const Painter& painter) const {
    const Affine place = painter.place(object());
    const float left = corner().x + slide(), middle = corner().y + block().size().y / 2;
    const Color tint = color().withAlpha(color().a * painter.alpha);
    auto bar = [&](float from, float width, float alpha) {
        Rect mark = Rect::around({from + width / 2, middle}, {width, fontSize()});
        painter.list.rectangle(mark, place, tint.withAlpha(tint.a * alpha));
    };
    const Vec2 rim{kCaretWidth, fontSize()};  // the outline may reach over the edges
    painter.list.pushClip(boundsOf({area().min - rim, area().max + rim}, place));
    if (selected_) bar(left, widthBefore(characters(text())), kMarked);
    block().paint(painter.list, place * Affine::of({left, corner().y}, 0, {1, 1}),
                  tint.withAlpha(tint.a * (text().empty() ? kPale : 1)));
    if (isEditing() && !selected_ && std::fmod(world().unscaledTime(), 2 * kBlink) < kBlink)
        bar(left + widthBefore(caret_), kCaretWidth, 1);
    painter.list.popClip();
}

COMPONENT(InputField) {
    EXTENDS(TextControl);
    table.attribute("placeholder", &InputField::setPlaceholder);
    table.attribute("limit", &InputField::limit);
    table.attribute("interactable", &InputField::isInteractable);
    table.event("change", &InputField::changed);
    table.event("end", &InputField::ended);
}

}  // namespace engine
