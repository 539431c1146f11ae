#pragma once
// The one screen space that touches, cameras and screen controls share: logical pixels, origin at the lower left, y up,
// 1334 wide on every display and at least 750 high. A wider window shows more scenery left of 0 and right of 1334.
#include "engine/base/Vec.h"

namespace engine {

inline constexpr float kScreenWidth = 1334, kLeastScreenHeight = 750;
inline constexpr float kPixelsPerUnit = 100;  // logical pixels that show one world unit of the battle

struct Screen {
    float height = kLeastScreenHeight;
    float margin = 0;  // what a wider window shows beyond each side
    float scale = 1;   // real pixels in a logical one

    Vec2 size() const { return {kScreenWidth, height}; }
    Rect visible() const { return {{-margin, 0}, {kScreenWidth + margin, height}}; }
    Vec2 pixels() const { return visible().size() * scale; }  // real ones of the window
    // A place in the window, from 0 to 1 and y down, in logical pixels.
    Vec2 at(float x, float y) const {
        const Rect seen = visible();
        return {seen.min.x + x * seen.size().x, seen.max.y - y * seen.size().y};
    }
    // The screen of a window with so many real pixels.
    static Screen of(float width, float height);
};

// That of the current world.
Screen& screen();

// What the platform tells of the device, and what it is asked for.
struct Device {
    int androidVersion = 0;  // API level; 0 on everything that is no Android
    float paintedPart = 1;   // of the window's width and height in real pixels; the picture is then stretched
};
Device& device();

}  // namespace engine
