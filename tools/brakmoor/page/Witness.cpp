#include "tools/brakmoor/page/Witness.h"

#include <emscripten.h>

#include "engine/base/Json.h"
#include "engine/controls/Canvas.h"
#include "engine/controls/Input.h"
#include "engine/controls/TextControl.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Screen.h"

namespace {

struct Seen {
    std::string scene, text;
    float x = 0, y = 0;
    bool isTouchable = false;
    FIELDS(scene, text, x, y, isTouchable)
};

engine::World* seen = nullptr;

bool isWithin(const engine::SceneObject* object, const engine::SceneObject& whole) {
    for (; object; object = object->parent())
        if (object == &whole) return true;
    return false;
}

bool isInField(const engine::SceneObject* object) {
    for (; object; object = object->parent())
        if (const auto canvas = object->component<engine::Canvas>()) return canvas->inWorld;
    return false;
}

}  // namespace

extern "C" EMSCRIPTEN_KEEPALIVE const char* gameSee(const char* name) {
    static std::string answer;
    engine::World::Use use(*seen);
    Seen found{seen->sceneName(), "", 0, 0, false};
    if (*name) {
        const engine::SceneObject* object = seen->find(name);
        if (!object || !object->rectangle()) return "null";
        engine::Vec2 middle = object->rectangle()->worldBounds().center();
        if (isInField(object)) middle = engine::Camera::main()->worldToScreen(engine::Vec3(middle));
        const engine::Rect visible = engine::screen().visible();
        found.x = (middle.x - visible.min.x) / visible.size().x;
        found.y = (visible.max.y - middle.y) / visible.size().y;
        const engine::SceneObject* hit = engine::Input::hit(*seen, middle);
        // What still slides in from outside can't be touched yet.
        found.isTouchable = visible.contains(middle) && (isWithin(hit, *object) || (hit && isWithin(object, *hit)));
        if (const auto text = object->find<engine::TextControl>()) found.text = text->text();
    }
    answer = engine::json::toText(found);
    return answer.c_str();
}

EM_JS(void, pageLetSee, (), { Page.letSee(); });

void letScriptsSee(engine::World& world) {
    seen = &world;
    pageLetSee();
}
