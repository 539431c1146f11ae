/*
 * Answers questions about the view, the display's shape, the local time and the debug file from
 * the current world, its main camera and its clock, keeping no state of its own.
 */
#include "services/DeviceUtil.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <fstream>

#include "engine/base/Text.h"
#include "engine/scene/Camera.h"

using engine::Vec2;

namespace VornUtil {

namespace {
engine::Vec3 cornerOfView(Vec2 corner) {
    const engine::Camera* camera = engine::Camera::main();
    // Without a main camera both corners are the origin, so a caller can't tell them apart.
    if (!camera) return {};
    engine::Vec3 place = camera->screenToWorld(camera->viewportToScreen(corner));
    return {place.x, place.y, 0};
}
// Width over height, so only landscape sizes match. 1920 x 1080 gives 1.7778, which lies within
// 0.01 of 1.78.
bool hasShape(Vec2 display, float ratio) { return std::abs(display.x / display.y - ratio) <= 0.01f; }
}  // namespace

engine::Vec3 GetTopRightScreenPosition() { return cornerOfView({1, 1}); }
engine::Vec3 GetBottomLeftScreenPosition() { return cornerOfView({0, 0}); }

bool Is4x3Resolution(Vec2 display) { return hasShape(display, 4.0f / 3); }
bool Is16x10Resolution(Vec2 display) { return hasShape(display, 1.6f); }
bool Is16x9Resolution(Vec2 display) { return hasShape(display, 1.78f); }
bool Is3x2Resolution(Vec2 display) { return hasShape(display, 1.5f); }
bool Is5x3Resolution(Vec2 display) { return hasShape(display, 5.0f / 3); }

int GetGMTTime() { return static_cast<int>(engine::World::current().clock().utcOffset().wholeSeconds() / 3600); }
// UTC-5 gives 7 and UTC+7 gives 19.
std::string GetGMTTimeWithStringFormat() { return engine::text(std::abs(GetGMTTime() + 12)); }

std::string GetTimeZoneAnalytic() {
    auto seconds = static_cast<float>(engine::World::current().clock().localNow().secondsOfDay());
    // 09:20 is 33600 seconds, or 18.67 half hours; rounded to 19 that makes 570 minutes, hence
    // "09_30".
    int minutes = engine::roundToInt(seconds / 1800) * 30;
    char time[16];
    std::snprintf(time, sizeof time, "%02d_%02d", minutes / 60, minutes % 60);
    return time;
}

void SaveToDebugFile(std::string_view text) {
    std::ofstream(engine::World::current().dataFolder() / "Debug_FILE_MESSAGE.txt", std::ios::app) << text << "\n\n";
}

}  // namespace VornUtil
