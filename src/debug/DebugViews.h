#pragma once
// Draws over the game what it works with. Units and teams are those of the host model: the device that does not host
// shows none.
#include "engine/scene/Drawable.h"

class DebugViews : public engine::Drawable {
public:
    bool IsTargets = false;     // a line from each unit to what it goes for
    bool IsRanges = false;      // how far each unit reaches
    bool IsTeams = false;       // state and size of each team
    bool IsTouchAreas = false;  // green: does something; red: keeps touches from what lies below

    void paint(const engine::Painter& painter) const override;
    engine::Rect worldBounds() const override;
};
