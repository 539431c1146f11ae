/*
 * Collects what the page's scripts report about fingers, wheel, keys and turning, and hands it to
 * the engine's Input in the order of arrival. The exported functions append to one queue, which
 * handOn empties before a step. Two things don't wait: a release also goes to the text field at
 * once, and back is answered immediately.
 */
#include "platform/browser/Touches.h"

#include <emscripten.h>

#include <utility>
#include <vector>

#include "engine/controls/Input.h"
#include "engine/scene/Screen.h"
#include "platform/browser/TextField.h"

EM_JS(void, touchesListen, (), { Touches.listen(); });
EM_JS(void, backListen, (), { Back.listen(); });

namespace platform::touches {

namespace {
struct Event {
    // The script sends these as plain numbers, so their order must stay in step with it.
    enum Kind { PRESS, MOVE, RELEASE, CANCEL, KEY, TURN, SCROLL } kind;
    int finger;        // or the key
    float x, y;        // from 0 to 1
    engine::Vec2 way;  // of a wheel, in its smallest turns to the right and down
};
std::vector<Event> events;
}  // namespace

void listen() {
    touchesListen();
    backListen();
}
// Drops only what waits here; touches already handed over must be cancelled in Input.
void forget() { events.clear(); }

void handOn(engine::World& world) {
    engine::Input& input = world.system<engine::Input>();
    // The queue is emptied before the first event is handled, so one that arrives meanwhile stays
    // for the next call.
    for (const Event& event : std::exchange(events, {})) {
        const engine::Vec2 at = engine::screen().at(event.x, event.y);
        switch (event.kind) {
            case Event::PRESS: input.press(event.finger, at); break;
            case Event::MOVE: input.move(event.finger, at); break;
            case Event::RELEASE: input.release(event.finger, at); break;
            case Event::CANCEL: input.cancel(event.finger); break;
            case Event::KEY: input.press(static_cast<engine::Key>(event.finger)); break;
            case Event::TURN: input.turn(); break;
            case Event::SCROLL:
                // Only the sideways turn changes its sign: 3 right and 2 down become -3 and 2,
                // times kNotch.
                input.scroll(at, engine::Vec2{-event.way.x, event.way.y} * engine::Input::kNotch);
                break;
        }
    }
}

}  // namespace platform::touches

extern "C" {
EMSCRIPTEN_KEEPALIVE void touchesTouched(int kind, int finger, float x, float y) {
    using namespace platform::touches;
    events.push_back({static_cast<Event::Kind>(kind), finger, x, y, {}});
    if (kind == Event::RELEASE) platform::textField::expectAt(engine::screen().at(x, y));
}
EMSCRIPTEN_KEEPALIVE void touchesScrolled(float right, float down) {  // where the mouse has just moved
    using namespace platform::touches;
    events.push_back({Event::SCROLL, 0, events.back().x, events.back().y, {right, down}});
}
// Not queued, because the script needs the answer from this very call.
EMSCRIPTEN_KEEPALIVE bool touchesBack() {
    engine::World& world = engine::World::current();
    return world.system<engine::Input>().pressBack(world);
}
EMSCRIPTEN_KEEPALIVE void touchesKey(int key) {
    using namespace platform::touches;
    events.push_back({Event::KEY, key, 0, 0, {}});
}
EMSCRIPTEN_KEEPALIVE void touchesTurned() {
    using namespace platform::touches;
    events.push_back({Event::TURN, 0, 0, 0, {}});
}
}
