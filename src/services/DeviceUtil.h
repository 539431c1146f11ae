#pragma once
// What VornUtil tells of the device: its view, its network, its place in the world and its files.
#include <string>
#include <string_view>

#include "engine/scene/Screen.h"
#include "engine/scene/World.h"

namespace VornUtil {

// The corners of what the main camera sees, in world units.
engine::Vec3 GetTopRightScreenPosition();
engine::Vec3 GetBottomLeftScreenPosition();

// Whether a display of this size has the shape.
bool Is4x3Resolution(engine::Vec2 display);
bool Is16x10Resolution(engine::Vec2 display);
bool Is16x9Resolution(engine::Vec2 display);
bool Is3x2Resolution(engine::Vec2 display);
bool Is5x3Resolution(engine::Vec2 display);
// The phone's Android API level; 0 on everything else.
inline int GetAndroidSdkVersion() { return engine::device().androidVersion; }
// What the platform last reported; a device that reports nothing counts as connected.
inline engine::WorldValue<bool> isNetworkReachable{true};
inline bool CheckInternetConnection() { return isNetworkReachable; }

// ---- time zone and time of day, as the analytics events name them ----

int GetGMTTime();                          // whole hours from UTC
std::string GetGMTTimeWithStringFormat();  // hours from the zone UTC-12
std::string GetTimeZoneAnalytic();         // "09_30", to the nearest half hour

void SaveToDebugFile(std::string_view text);  // one more line of Debug_FILE_MESSAGE.txt in the data folder

}  // namespace VornUtil
