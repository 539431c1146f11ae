#pragma once
#include "engine/templates/Template.h"

// A burst around a button that was let go. Without a template there is none.
void playButtonRelease(const engine::Template* burst, engine::SceneObject& button);
