#include "platform/browser/Touches.h"

#include <emscripten.h>

#include <utility>
#include <vector>

#include "engine/controls/Input.h"
#include "engine/scene/Screen.h"
#include "platform/browser/TextField.h"

// clang-format off
// Everything comes through pageTouched and pageKey. A touch belongs to the picture where it began, wherever it goes; a
// mouse has to be followed over the whole page.
EM_JS(void, pageListen, (), {
    const canvas = document.getElementById('canvas');
    const kinds = ['touchstart', 'touchmove', 'touchend', 'touchcancel'];  // as in Event::Kind
    const tell = (kind, finger, place) => {
        const own = canvas.getBoundingClientRect();
        _pageTouched(kind, finger, (place.clientX - own.left) / own.width, (place.clientY - own.top) / own.height);
    };
    const down = new Set();
    kinds.forEach((name, kind) => canvas.addEventListener(name, event => {
        if (event.cancelable) event.preventDefault();  // no scrolling, zooming or selecting, no mouse that repeats it
        // Some browsers forget to tell that they have taken a finger away.
        const there = new Set(Array.from(event.touches, touch => touch.identifier));
        if (kind == 0)
            for (const finger of down)
                if (!there.has(finger)) { down.delete(finger); _pageTouched(3, finger, 0, 0); }
        for (const touch of event.changedTouches) {
            kind < 2 ? down.add(touch.identifier) : down.delete(touch.identifier);
            tell(kind, touch.identifier, touch);
        }
    }, {passive: false}));

    let isHeld = false;
    const mouse = -1;
    canvas.addEventListener('mousedown', event => {
        if (event.button != 0) return;
        event.preventDefault();
        isHeld = true;
        tell(0, mouse, event);
    });
    addEventListener('mousemove', event => {
        const isLost = isHeld && !(event.buttons & 1);  // let go where nobody could hear it
        if (isLost) isHeld = false;
        tell(isLost ? 2 : 1, mouse, event);
    });
    addEventListener('mouseup', event => {
        if (event.button != 0 || !isHeld) return;
        isHeld = false;
        tell(2, mouse, event);
    });

    const keys = ['ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown'];  // as in engine::Key
    addEventListener('keydown', event => {
        const key = keys.indexOf(event.key);
        if (key < 0 || event.target instanceof HTMLInputElement) return;
        event.preventDefault();
        if (!event.repeat) _pageKey(key);
    });
});
// clang-format on

namespace platform::touches {

namespace {
struct Event {
    enum Kind { PRESS, MOVE, RELEASE, CANCEL, KEY } kind;
    int finger;  // or the key
    float x, y;  // from 0 to 1
};
std::vector<Event> events;
}  // namespace

void listen() { pageListen(); }
void forget() { events.clear(); }

void handOn(engine::World& world) {
    engine::Input& input = world.system<engine::Input>();
    for (const Event& event : std::exchange(events, {})) {
        const engine::Vec2 at = engine::screen().at(event.x, event.y);
        switch (event.kind) {
            case Event::PRESS: input.press(event.finger, at); break;
            case Event::MOVE: input.move(event.finger, at); break;
            case Event::RELEASE: input.release(event.finger, at); break;
            case Event::CANCEL: input.cancel(event.finger); break;
            case Event::KEY: input.press(static_cast<engine::Key>(event.finger)); break;
        }
    }
}

}  // namespace platform::touches

extern "C" {
EMSCRIPTEN_KEEPALIVE void pageTouched(int kind, int finger, float x, float y) {
    using namespace platform::touches;
    events.push_back({static_cast<Event::Kind>(kind), finger, x, y});
    if (kind == Event::RELEASE) platform::textField::expectAt(engine::screen().at(x, y));
}
EMSCRIPTEN_KEEPALIVE void pageKey(int key) {
    using namespace platform::touches;
    events.push_back({Event::KEY, key, 0, 0});
}
}
