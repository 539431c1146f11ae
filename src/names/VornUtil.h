#pragma once
// Small helpers of the whole game. Text is joined with engine::join; vectors and rounding are in engine/base/Vec.h.
// What has to do with the device stands in services/DeviceUtil.h.
#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/DateTime.h"
#include "engine/base/Vec.h"

namespace VornUtil {

inline constexpr engine::Vec3 VECTOR_3_ZERO{}, VECTOR_3_ONE{1, 1, 1};
inline constexpr engine::Color COLOR_ZERO_ALPHA{1, 1, 1, 0};

// ---- text ----

std::string ColorToHex(engine::Color color);  // "FF8000"; alpha is left out
// The text in the colour tags that every text control understands.
std::string CreateRichTextColorString(std::string_view text, engine::Color color);
std::string CreateRichTextColorString(std::string_view text, std::string_view hexColor);
// A template in which every marker becomes the coloured value.
std::string CreateRichTextColorString(std::string_view text, std::string_view marker, std::string_view value,
                                      engine::Color color);

// ---- units of the design data ----

// Design tables give lengths and speeds in pixels; 100 of them are one world unit.
constexpr float ConvertPixelToUnit(float pixels) { return pixels / 100; }
constexpr float ConvertPercentToUnit(float percent) { return percent / 100; }
constexpr float ConvertValueOnTimeToValueOnFrames(float value, int FPS) { return value / static_cast<float>(FPS); }
int convertTimeToFrames(float seconds, int FPS);  // whole ones
// Cuts after the second decimal, towards zero.
inline float RoundFloatTo2Digit(float value) { return static_cast<float>(engine::cutToInt(value * 100)) / 100; }

// ---- geometry ----

// Places evenly spread on a circle around the origin, against the clock from the positive x axis.
std::vector<engine::Vec2> GetArrangePositionCircle(int size, float radius);
// On which sides of a rectangle a point lies: 1 left, 2 right, 4 below, 8 above; 0 inside and on the border.
int ComputeOutCode(engine::Vec2 point, const engine::Rect& rectangle);
// Whether the way from one point to another meets the rectangle; touching its border counts.
bool CheckLineIntersectRectangle(engine::Vec2 from, engine::Vec2 to, const engine::Rect& rectangle);
// The tip of an isosceles triangle on the line between two points: above it for a positive strength, in halves of its
// length.
engine::Vec2 GetThirdPointOfTriangle(engine::Vec2 first, engine::Vec2 second, float strength);
// Degrees of the direction from one point to another, against the clock from the positive x axis.
float GetRotationAnim(engine::Vec2 position, engine::Vec2 desPosition);
// Whether both lead into the same quarter and along one line; one along an axis never does.
bool VectorsSameDirection(engine::Vec2 u, engine::Vec2 v);

// ---- times ----

std::string GetClockText(float seconds);             // "01:15": whole minutes and seconds; "00:00" once they are over
std::string GetDayClockText(engine::TimeSpan left);  // "02:05:07", without whole days; zeros once it is over

// "3 day 5 hour 12 mins ago", "5 h 12 mins ago", "45 seconds ago"; after a week the date, as "3/7/2019".
std::string GetDatetimeString(engine::DateTime now, engine::DateTime then);

// ---- lists ----

// Sorts as the lists of the menu have always been: what is equal doesn't keep its order, but always gets the same one.
template <class List, class Better>
void ExchangeSort(List& list, Better isBetter) {
    for (std::size_t i = 0; i < list.size(); ++i)
        for (std::size_t j = i + 1; j < list.size(); ++j)
            if (isBetter(list[j], list[i])) std::swap(list[i], list[j]);
}

// The first place that the test accepts, or -1.
template <class List, class Test>
int ArrayExistObject(const List& array, Test comparer) {
    auto found = std::find_if(std::begin(array), std::end(array), comparer);
    return found == std::end(array) ? -1 : static_cast<int>(found - std::begin(array));
}

}  // namespace VornUtil
