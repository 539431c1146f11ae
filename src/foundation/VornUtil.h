#pragma once
// Small helpers of the whole game. Text is joined with engine::join; vectors and rounding are in engine/Vec.h.
#include <string>
#include <string_view>
#include <vector>

#include "engine/Vec.h"
#include "engine/World.h"

namespace VornUtil {

// ---- text ----

std::string ColorToHex(engine::Color color);  // "FF8000"; alpha is left out
// The text in the colour tags that every text control understands.
std::string CreateRichTextColorString(std::string_view text, engine::Color color);
// A template in which every marker becomes the coloured value.
std::string CreateRichTextColorString(std::string_view text, std::string_view marker, std::string_view value,
                                      engine::Color color);

// ---- units of the design data ----

// Design tables give lengths and speeds in pixels; 100 of them are one world unit.
constexpr float ConvertPixelToUnit(float pixels) { return pixels / 100; }
// Cuts after the second decimal, towards zero.
inline float RoundFloatTo2Digit(float value) { return static_cast<float>(engine::cutToInt(value * 100)) / 100; }

// ---- geometry ----

// Places evenly spread on a circle around the origin, against the clock from the positive x axis.
std::vector<engine::Vec2> GetArrangePositionCircle(int size, float radius);
// Whether the way from one point to another meets the rectangle; touching its border counts.
bool CheckLineIntersectRectangle(engine::Vec2 from, engine::Vec2 to, const engine::Rect& rectangle);
// The tip of an isosceles triangle on the line between two points: above it for a positive strength, in halves of its
// length.
engine::Vec2 GetThirdPointOfTriangle(engine::Vec2 first, engine::Vec2 second, float strength);
// Degrees of the direction from one point to another, against the clock from the positive x axis.
float GetRotationAnim(engine::Vec2 position, engine::Vec2 desPosition);

// ---- device ----

// Whether a display of this size has the shape 4:3.
bool Is4x3Resolution(engine::Vec2 display);
// What the platform last reported; a device that reports nothing counts as connected.
inline engine::WorldValue<bool> isNetworkReachable{true};
inline bool CheckInternetConnection() { return isNetworkReachable; }

// ---- time zone and time of day, as the analytics events name them ----

std::string GetGMTTimeWithStringFormat();  // hours from the zone UTC-12
std::string GetTimeZoneAnalytic();         // "09_30", to the nearest half hour
std::string GetClockText(float seconds);   // "01:15": whole minutes and seconds; "00:00" once they are over

}  // namespace VornUtil
