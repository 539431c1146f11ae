/*
 * Chooses where the window opens: at its last place if that still fits its screen, otherwise in
 * the middle of one.
 */
#include "platform/desktop/Placement.h"

#include <algorithm>

#include "engine/scene/Screen.h"

namespace platform {

namespace {

constexpr float kPart = 0.8f;  // of a screen: the rest is for the window's frame, and for what lies behind

Placement inTheMiddle(const SDL_Rect& screen) {
    // The tighter side decides, so that both stay within the part.
    const float scale = kPart * std::min(static_cast<float>(screen.w) / engine::kScreenWidth,
                                         static_cast<float>(screen.h) / engine::kLeastScreenHeight);
    const int width = static_cast<int>(engine::kScreenWidth * scale);
    const int height = static_cast<int>(engine::kLeastScreenHeight * scale);
    return {screen.x + (screen.w - width) / 2, screen.y + (screen.h - height) / 2, width, height};
}

}  // namespace

Placement placeWindow(const std::vector<SDL_Rect>& screens, const std::optional<Placement>& last) {
    // There must be at least one screen.
    if (!last) return inTheMiddle(screens.front());
    // The window's middle tells its screen: at x 1800 and 400 wide it is 2000, which belongs to a
    // screen that begins at 1920.
    const double x = last->x + last->width / 2.0, y = last->y + last->height / 2.0;
    const auto own = std::ranges::find_if(
        screens, [&](const SDL_Rect& s) { return x >= s.x && x < s.x + s.w && y >= s.y && y < s.y + s.h; });
    const bool isThere = own != screens.end();
    if (isThere && last->width <= own->w && last->height <= own->h) return *last;
    Placement place = inTheMiddle(isThere ? *own : screens.front());
    // Only the place is new; a window left maximised or full opens so again.
    place.isMaximised = last->isMaximised;
    place.isFull = last->isFull;
    return place;
}

}  // namespace platform
