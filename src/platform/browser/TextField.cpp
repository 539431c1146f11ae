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

// clang-format off
// Module.field is the field, once there was one. Module.isTyping holds the picture at its size: a keyboard that takes
// half of the window must not make the game smaller, so the picture moves up instead where it would hide the field.
EM_JS(void, fieldOpen, (const char* text, const char* hint, const char* color, int align), {
    const canvas = document.getElementById('canvas');
    if (!Module.field) {
        const field = Module.field = document.createElement('input');
        Object.assign(field, {type: 'text', autocomplete: 'off', spellcheck: false, enterKeyHint: 'done'});
        field.setAttribute('autocapitalize', 'off');
        field.setAttribute('autocorrect', 'off');
        field.style.cssText = 'position:fixed;margin:0;padding:0;border:0;outline:0;background:none;border-radius:0;' +
            'box-sizing:border-box;user-select:text;-webkit-user-select:text;touch-action:manipulation;font-family:game';
        field.addEventListener('compositionstart', () => { field.isComposing = true; });
        field.addEventListener('compositionend', () => { field.isComposing = false; });
        const tell = (kind, text) => {
            const at = stringToNewUTF8(text);
            _pageTyped(kind, at);
            _free(at);
        };
        field.addEventListener('input', () => tell(0, field.value));
        field.addEventListener('keydown', event => {
            if ((event.key == 'Enter' || event.key == 'Escape') && !event.isComposing) tell(1, "");
        });
        // Still the active one: only the window has lost the focus, as when a code is fetched from another one.
        field.addEventListener('blur', () => Module.isTyping && document.activeElement != field && tell(1, ""));
        // Where the keyboard is put away by the phone's own button, the field keeps the focus.
        let free = 0;
        const room = () => window.visualViewport ? visualViewport.height : innerHeight;
        const place = () => {
            if (!Module.isTyping) return;
            const before = free;
            free = room();
            if (before && free > before * 1.3) return field.blur();
            Module.placeField();
        };
        Module.placeField = () => {
            const [x, y, width, height, size] = Module.fieldPlace;
            const own = canvas.getBoundingClientRect(), view = window.visualViewport;
            let end = view ? view.offsetTop + view.height : innerHeight;
            // There the keyboard comes over the page without a word.
            if (document.fullscreenElement && matchMedia('(pointer: coarse)').matches) end = Math.min(end, own.height * 0.42);
            const bottom = canvas.offsetTop + (y + height) * own.height;
            const up = Math.max(0, Math.round(bottom + 8 - end));
            canvas.style.transform = up ? `translateY(${-up}px)` : "";
            Object.assign(field.style, {
                left: own.left + x * own.width + 'px', top: canvas.offsetTop - up + y * own.height + 'px',
                width: width * own.width + 'px', height: height * own.height + 'px',
                fontSize: Math.max(16, size * own.height) + 'px'});  // Safari zooms to smaller ones
        };
        window.visualViewport?.addEventListener('resize', place);
        window.visualViewport?.addEventListener('scroll', place);
        document.addEventListener('fullscreenchange', () => { free = 0; place(); });
        Module.forgetRoom = () => { free = 0; };
    }
    const field = Module.field;
    Module.forgetRoom();
    canvas.style.width = canvas.clientWidth + 'px';
    canvas.style.height = canvas.clientHeight + 'px';
    field.value = UTF8ToString(text);
    field.placeholder = UTF8ToString(hint);
    field.style.color = field.style.caretColor = UTF8ToString(color);
    field.style.textAlign = ['left', 'center', 'right'][align];
    document.body.append(field);
    Module.isTyping = true;
});
EM_JS(void, fieldPlace, (float x, float y, float width, float height, float size), {
    Module.fieldPlace = [x, y, width, height, size];
    Module.placeField();
});
EM_JS(void, fieldFocus, (int isTouched), {
    // An iPhone, which alone knows `standalone`, brings its keyboard only for a focus that a touch gives. The field waits
    // for one, since the next touch would change nothing if it had the focus already.
    if (isTouched || navigator.standalone === undefined) Module.field.focus({preventScroll: true});
});
EM_JS(int, fieldSet, (const char* text), {  // false while the player is composing
    if (Module.field.isComposing) return 0;
    Module.field.value = UTF8ToString(text);
    return 1;
});
EM_JS(void, fieldClose, (), {
    const canvas = document.getElementById('canvas');
    Module.isTyping = false;
    Module.field.blur();
    Module.field.remove();
    canvas.style.transform = canvas.style.width = canvas.style.height = "";
    scrollTo(0, 0);  // an iPhone may have moved the page
});
// clang-format on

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
    fieldPlace((own.min.x - seen.min.x) / whole.x, (seen.max.y - own.max.y) / whole.y, own.size().x / whole.x,
               own.size().y / whole.y, control.component<engine::TextControl>()->fontSize() / whole.y);
}

void open(engine::SceneObject& control, bool isTouched) {
    const auto& input = *control.component<engine::InputField>();
    field = {};
    field.control = engine::Ref<engine::SceneObject>(&control);
    field.text = input.text();
    field.isOpen = true;
    fieldOpen(field.text.c_str(), input.placeholder().c_str(), cssOf(input.color()).c_str(),
              static_cast<int>(control.component<engine::TextControl>()->alignX()));
    place(control);
    fieldFocus(isTouched);
}

void close() {
    field = {};
    fieldClose();
}

}  // namespace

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
    if (!typist && field.isOpen && field.control && field.patience-- > 0) return;
    for (Typed& each : std::exchange(typed, {})) {
        if (!field.isOpen || !typist || !(field.control == typist)) continue;
        if (each.isOver) {
            typing.press(engine::TypingKey::ENTER);
        } else {
            field.text = each.text;
            field.frame = world.frame() + 1;
            typing.typeWhole(std::move(each.text));
        }
    }
    if (field.isOpen && (!typist || !(field.control == typist))) close();
    if (!typist || !typist->component<engine::InputField>()) return;
    if (!field.isOpen) open(*typist, false);
    field.patience = 0;
    place(*typist);
    // The control may have its own mind about it: too long, or changed by the game.
    const std::string& text = typist->component<engine::InputField>()->text();
    if (world.frame() >= field.frame && text != field.text && fieldSet(text.c_str())) field.text = text;
}

}  // namespace platform::textField

extern "C" EMSCRIPTEN_KEEPALIVE void pageTyped(int isOver, const char* text) {
    platform::textField::typed.push_back({isOver != 0, text});
}
