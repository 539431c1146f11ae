#pragma once
// Where a dragged team comes to stand when the finger is over a building.
#include "engine/base/Vec.h"

// Out of a castle, away from its middle; at the field's edge above or below it.
engine::Vec2 pushOffCastle(engine::Vec2 place, float width, engine::Vec2 castle, float radius,
                           const engine::Rect& field);
// Beside a fence part, on the side where its middle is, but never beyond the limit line (x).
engine::Vec2 pushOffFence(engine::Vec2 place, float width, const engine::Rect& fence, float limit);
