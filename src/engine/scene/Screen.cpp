/*
 * Fits the 1334 wide logical screen into the part of a window that its insets leave free, and
 * hands out the Screen and Device of the current world.
 */
#include "engine/scene/Screen.h"

#include "engine/scene/World.h"

namespace engine {

Screen Screen::of(float width, float height, const Insets& insets) {
    Screen screen;
    const float freeWidth = width - insets.left - insets.right, freeHeight = height - insets.top - insets.bottom;
    if (freeWidth <= 0 || freeHeight <= 0) return screen;
    // The smaller ratio wins, so 1334 by 750 fits both ways.
    screen.scale = std::min(freeWidth / kScreenWidth, freeHeight / kLeastScreenHeight);
    screen.height = freeHeight / screen.scale;
    // In the middle of the window, if nothing is in the way there.
    const float beyond = width - kScreenWidth * screen.scale;
    // With 1668 by 750 pixels and 100 taken on the left, scale is 1, beyond 334, left 167 and
    // margin 67.
    const float left = std::min(std::max(beyond / 2, insets.left), beyond - insets.right);
    screen.margin = std::max(std::min(left - insets.left, beyond - left - insets.right), 0.0f) / screen.scale;
    screen.window.min = Vec2{-left, -insets.bottom} / screen.scale;
    screen.window.max = screen.window.min + Vec2{width, height} / screen.scale;
    return screen;
}

Screen& screen() {
    static const WorldValue<Screen> ofWorld;
    return ofWorld.get();
}

Device& device() {
    static const WorldValue<Device> ofWorld;
    return ofWorld.get();
}

}  // namespace engine
