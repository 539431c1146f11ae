/*
 * Keeps one text field of the page over the control that is typed into, and carries text both
 * ways. The script queues what is typed; follow hands it to Typing, then closes, opens or moves
 * the field to suit the current typist, and last sends the control's own text back if it differs.
 * expectAt can open the field before there is a typist. The functions share `field`, so opening
 * one for another control replaces its whole state.
 */
#include "platform/browser/TextField.h"

#include <emscripten.h>

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/base/Text.h"
#include "engine/controls/InputField.h"
#include "engine/controls/TextControl.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Screen.h"

EM_JS(void, textFieldOpen, (const char* text, const char* hint, const char* color, int align),
      { TextField.open(UTF8ToString(text), UTF8ToString(hint), UTF8ToString(color), align); });
EM_JS(void, textFieldPlace, (float x, float y, float width, float height, float size),
      { TextField.place(x, y, width, height, size); });
EM_JS(void, textFieldFocus, (bool isTouched), { TextField.focus(isTouched); });
EM_JS(bool, textFieldSet, (const char* text), { return TextField.set(UTF8ToString(text)); });
EM_JS(void, textFieldClose, (), { TextField.close(); });

namespace platform::textField {

namespace {

struct Field {
    engine::Ref<engine::SceneObject> control;
    std::string text;         // that both the page and the control have
    std::uint64_t frame = 0;  // until which the control has not yet taken it
    std::optional<engine::Rect> place;
    int patience = 0;  // pictures in which the control may still become the one that is typed into
    bool isOpen = false;
} field;

// When isOver is set, follow presses ENTER and ignores the text.
struct Typed {
    bool isOver;
    std::string text;
};
std::vector<Typed> typed;

std::string cssOf(engine::Color color) {
    const auto byte = [](float part) { return engine::roundToInt(part * 255); };
    return engine::join("rgb(", byte(color.r), " ", byte(color.g), " ", byte(color.b), ")");
}

void place(const engine::SceneObject& control) {
    const engine::Rect seen = engine::screen().visible(), own = control.rectangle()->worldBounds();
    if (field.place && field.place->min == own.min && field.place->max == own.max) return;
    field.place = own;
    const engine::Vec2 whole = seen.size();
    // Shares of the visible part, with y counted from the top: if that spans 0 to 10 and the
    // control's upper edge is at 8, y is 0.2.
    textFieldPlace((own.min.x - seen.min.x) / whole.x, (seen.max.y - own.max.y) / whole.y, own.size().x / whole.x,
                   own.size().y / whole.y, control.component<engine::TextControl>()->fontSize() / whole.y);
}

void open(engine::SceneObject& control, bool isTouched) {
    const auto& input = *control.component<engine::InputField>();
    // This also clears the remembered place, so the new field is positioned even if its bounds
    // equal the last one's.
    field = {};
    field.control = engine::Ref<engine::SceneObject>(&control);
    field.text = input.text();
    field.isOpen = true;
    textFieldOpen(field.text.c_str(), input.placeholder().c_str(), cssOf(input.color()).c_str(),
                  static_cast<int>(control.component<engine::TextControl>()->alignX()));
    place(control);
    textFieldFocus(isTouched);
}

void close() {
    field = {};
    textFieldClose();
}

}  // namespace

bool isOpen() { return field.isOpen; }

void expectAt(engine::Vec2 at) {
    constexpr int kPatience = 15;
    engine::SceneObject* control = engine::Input::hit(engine::World::current(), at);
    const auto input = control ? control->component<engine::InputField>() : nullptr;
    if (!input || !input->isInteractable || field.isOpen) return;
    open(*control, true);
    field.patience = kPatience;
}

void follow(engine::World& world) {
    engine::Typing& typing = world.system<engine::Typing>();
    typing.isShownByPlatform = true;
    engine::SceneObject* typist = typing.typist();
    // After expectAt, 15 calls may pass without a typist before the field is closed. Returning
    // here leaves the queue alone, so nothing typed meanwhile is lost.
    if (!typist && field.isOpen && field.control && field.patience-- > 0) return;
    for (Typed& each : std::exchange(typed, {})) {
        // Text meant for a control that is no longer the typist is dropped, not given to the next
        // one.
        if (!field.isOpen || !typist || !(field.control == typist)) continue;
        if (each.isOver) {
            typing.press(engine::TypingKey::ENTER);
        } else {
            field.text = each.text;
            // Typed in frame 40, the text is compared again from frame 41 on. Earlier, the
            // control's old text could overwrite what the player has just typed.
            field.frame = world.frame() + 1;
            typing.typeWhole(std::move(each.text));
        }
    }
    // When the typist changes, the old field closes here and the new one opens below in the same
    // call.
    if (field.isOpen && (!typist || !(field.control == typist))) close();
    if (!typist || !typist->component<engine::InputField>()) return;
    if (!field.isOpen) open(*typist, false);
    field.patience = 0;
    place(*typist);
    // The control may have its own mind about it: too long, or changed by the game.
    const std::string& text = typist->component<engine::InputField>()->text();
    // The text is remembered only if the page took it; otherwise the next call tries again.
    if (world.frame() >= field.frame && text != field.text && textFieldSet(text.c_str())) field.text = text;
}

}  // namespace platform::textField

extern "C" EMSCRIPTEN_KEEPALIVE void textFieldTyped(bool isOver, const char* text) {
    platform::textField::typed.push_back({isOver, text});
}
