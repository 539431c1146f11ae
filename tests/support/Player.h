#pragma once
// What a player does, by the same road as real touches:
//
//   press("FightBtn");
//   drag("Card", "DeckSlot");
//   EXPECT_EQ(text("AverageTxt"), "3.5");
//
// Controls are found by name among the active ones of the current world. What is missing or covered by something else
// fails the test.
#include <gtest/gtest.h>

#include "engine/controls/Input.h"
#include "engine/controls/TextControl.h"
#include "engine/scene/Rectangle.h"

namespace player {

// What a touch at the middle of a control meets: the control itself or something on it, else what covers it.
inline engine::SceneObject* hit(const engine::SceneObject& control) {
    return engine::Input::hit(control.world(), control.rectangle()->worldBounds().center());
}
inline bool canBeTouched(const engine::SceneObject& control) {
    const engine::SceneObject* object = hit(control);
    while (object && object != &control) object = object->parent();
    return object;
}

// Of several by that name the one that can be touched: others may wait off the screen, or below a dialog. Null: none.
inline engine::SceneObject* seen(std::string_view name) {
    const engine::World& world = engine::World::current();
    for (const engine::Rectangle* rectangle : world.findAll<engine::Rectangle>())
        if (rectangle->object().name() == name && canBeTouched(rectangle->object())) return &rectangle->object();
    return world.find(name);
}

inline engine::SceneObject* find(std::string_view name) {
    engine::SceneObject* found = seen(name);
    if (!found) ADD_FAILURE() << "nothing active is called " << name;
    return found;
}

// Where a finger has to touch: the middle of a control.
inline engine::Vec2 placeOf(std::string_view name) {
    engine::SceneObject* object = find(name);
    if (!object || !object->rectangle()) return {};
    if (!canBeTouched(*object)) {
        const engine::SceneObject* other = hit(*object);
        ADD_FAILURE() << name << " cannot be touched, but " << (other ? other->name() : "nothing") << " in its place";
    }
    return object->rectangle()->worldBounds().center();
}

inline void press(engine::Vec2 place) {
    engine::World& world = engine::World::current();
    world.system<engine::Input>().press(0, place);
    world.step();
    world.system<engine::Input>().release(0, place);
    world.step();
}
inline void press(std::string_view name) { press(placeOf(name)); }

// Over ten frames, as a finger moves.
inline void drag(engine::Vec2 from, engine::Vec2 to) {
    engine::World& world = engine::World::current();
    auto& input = world.system<engine::Input>();
    input.press(0, from);
    for (int i = 1; i <= 10; ++i) {
        world.step();
        input.move(0, engine::lerp(from, to, static_cast<float>(i) / 10));
    }
    world.step();
    input.release(0, to);
    world.step();
}
inline void drag(std::string_view from, std::string_view to) { drag(placeOf(from), placeOf(to)); }

// Waits as a player does, for a minute unless told otherwise.
template <class Condition>
testing::AssertionResult comes(Condition condition, float longest = 60) {
    engine::World& world = engine::World::current();
    for (double end = world.unscaledTime() + longest; !condition(); world.step())
        if (world.unscaledTime() > end) return testing::AssertionFailure() << "in scene " << world.sceneName();
    return testing::AssertionSuccess();
}

inline std::string text(std::string_view name) {
    engine::SceneObject* object = find(name);
    auto control = object ? object->find<engine::TextControl>() : nullptr;
    if (object && !control) ADD_FAILURE() << name << " has no text";
    return control ? control->text() : std::string();
}

}  // namespace player
