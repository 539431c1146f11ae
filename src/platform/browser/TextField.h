#pragma once
// A text field of the page in the place of the control that wants to have what is typed. With it come the phone's
// keyboard, texts that are composed of several keys, selecting and pasting, as the player knows them.
#include "engine/scene/World.h"

namespace platform::textField {

// A finger has just left the screen there. An iPhone shows its keyboard only for a field that is entered at this very
// moment, so it is, before the game has decided anything.
void expectAt(engine::Vec2 place);
void follow(engine::World& world);  // before every step
bool isOpen();

}  // namespace platform::textField
