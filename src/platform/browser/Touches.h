#pragma once
// Fingers, mouse, arrow keys and turns of the phone, as the page tells of them.
#include "engine/scene/World.h"

namespace platform::touches {

void listen();                      // from now on, over the game's picture
void handOn(engine::World& world);  // all that has come since, in its order
void forget();                      // nobody shall hear of it any more

}  // namespace platform::touches
