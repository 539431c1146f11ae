#pragma once
#include <SDL_rect.h>

#include <optional>
#include <vector>

#include "engine/base/Fields.h"

namespace platform {

// Where the window stands on the desktop while it is neither maximised nor full: the corner is that of its frame, the
// size that of what lies within.
struct Placement {
    int x = 0, y = 0, width = 0, height = 0;
    bool isMaximised = false, isFull = false;
    FIELDS(x, y, width, height, isMaximised, isFull)
    bool operator==(const Placement&) const = default;
};

// Where it opens. `screens` are the free areas of all screens, first that of the one where the player is. It comes back
// as he left it, unless its screen is gone or has become too small.
Placement placeWindow(const std::vector<SDL_Rect>& screens, const std::optional<Placement>& last);

}  // namespace platform
