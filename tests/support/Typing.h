#pragma once
// What a player types, by the same road as a real keyboard.
#include "engine/controls/Typing.h"

namespace typing {

inline void type(std::string text) {
    engine::World& world = engine::World::current();
    world.system<engine::Typing>().type(std::move(text));
    world.step();
}
inline void press(engine::TypingKey key) {
    engine::World& world = engine::World::current();
    world.system<engine::Typing>().press(key);
    world.step();
}

}  // namespace typing
