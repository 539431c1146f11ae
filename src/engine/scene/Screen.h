#pragma once
// The one screen space that touches, cameras and screen controls share: logical pixels, origin at the lower left, y up,
// 1334 wide on every display and at least 750 high. That much is free of whatever the device lays over its window, such
// as a notch; scenery fills the rest, left of 0, right of 1334, below 0 and above the height.
#include "engine/base/Vec.h"

namespace engine {

inline constexpr float kScreenWidth = 1334, kLeastScreenHeight = 750;
inline constexpr float kPixelsPerUnit = 100;  // logical pixels that show one world unit of the battle

// What controls keep clear of at each edge of a window, in its real pixels.
struct Insets {
    float left = 0, top = 0, right = 0, bottom = 0;
};

struct Screen {
    float height = kLeastScreenHeight;
    float margin = 0;  // beyond each side that is free as well, for lists that can use it
    float scale = 1;   // real pixels in a logical one
    Rect window{{0, 0}, {kScreenWidth, kLeastScreenHeight}};

    Vec2 size() const { return {kScreenWidth, height}; }
    Rect visible() const { return window; }
    Vec2 pixels() const { return visible().size() * scale; }  // real ones of the window
    // A place in the window, from 0 to 1 and y down, in logical pixels.
    Vec2 at(float x, float y) const {
        const Rect seen = visible();
        return {seen.min.x + x * seen.size().x, seen.max.y - y * seen.size().y};
    }
    // The screen of a window with so many real pixels.
    static Screen of(float width, float height, const Insets& insets = {});
};

// That of the current world.
Screen& screen();

// What the platform tells of the device, and what it is asked for.
struct Device {
    int androidVersion = 0;  // API level; 0 on everything that is no Android
    float paintedPart = 1;   // of the window's width and height in real pixels; the picture is then stretched
    bool isAwaited = false;  // somebody elsewhere plays or will play with this one, who can't stop the game
    bool isWatched = false;  // a battle is under way: the screen must not go dark, though nobody may touch it for long
    bool isLate = false;     // more steps follow before the next picture: what can wait does
    int leftOut = 0;         // steps that were too many to catch up with; whoever makes up for them takes them away
};
Device& device();

}  // namespace engine
