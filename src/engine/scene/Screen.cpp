#include "engine/scene/Screen.h"

#include "engine/scene/World.h"

namespace engine {

Screen Screen::of(float width, float height) {
    Screen screen;
    if (width <= 0 || height <= 0) return screen;
    screen.scale = std::min(width / kScreenWidth, height / kLeastScreenHeight);
    screen.height = height / screen.scale;
    screen.margin = (width / screen.scale - kScreenWidth) / 2;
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
