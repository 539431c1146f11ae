#include "names/VornUtil.h"

#include <cstdio>

#include "engine/base/Text.h"

using engine::Rect;
using engine::Vec2;

namespace VornUtil {

std::string ColorToHex(engine::Color color) {
    auto byte = [](float channel) { return engine::roundToInt(engine::clamp01(channel) * 255); };
    char digits[8];
    std::snprintf(digits, sizeof digits, "%02X%02X%02X", byte(color.r), byte(color.g), byte(color.b));
    return digits;
}

std::string CreateRichTextColorString(std::string_view text, engine::Color color) {
    return CreateRichTextColorString(text, ColorToHex(color));
}

std::string CreateRichTextColorString(std::string_view text, std::string_view hexColor) {
    return engine::join("<color=#", hexColor, ">", text, "</color>");
}

std::string CreateRichTextColorString(std::string_view text, std::string_view marker, std::string_view value,
                                      engine::Color color) {
    return engine::replaceAll(text, marker, CreateRichTextColorString(value, color));
}

int convertTimeToFrames(float seconds, int FPS) {
    return static_cast<int>(std::floor(seconds / (1 / static_cast<float>(FPS))));
}

std::vector<Vec2> GetArrangePositionCircle(int size, float radius) {
    std::vector<Vec2> places(static_cast<std::size_t>(std::max(size, 0)));
    float step = 6.2831855f / static_cast<float>(size);
    for (int i = 0; i < size; ++i) {
        float angle = step * static_cast<float>(i);
        places[i] = {std::cos(angle) * radius, std::sin(angle) * radius};
    }
    return places;
}

namespace {
enum Side { LEFT = 1, RIGHT = 2, BELOW = 4, ABOVE = 8 };
}  // namespace

int ComputeOutCode(Vec2 p, const Rect& r) {
    return (p.x < r.min.x ? LEFT : p.x > r.max.x ? RIGHT : 0) | (p.y < r.min.y ? BELOW : p.y > r.max.y ? ABOVE : 0);
}

bool CheckLineIntersectRectangle(Vec2 from, Vec2 to, const Rect& r) {
    int fromSides = ComputeOutCode(from, r), toSides = ComputeOutCode(to, r);
    // Cuts off one end after the other at a border that it lies beyond, until what is left lies inside or beside.
    while (fromSides | toSides) {
        if (fromSides & toSides) return false;
        int sides = fromSides ? fromSides : toSides;
        Vec2 way = to - from, cut;
        if (sides & (ABOVE | BELOW)) {
            cut.y = sides & ABOVE ? r.max.y : r.min.y;
            cut.x = from.x + (cut.y - from.y) * way.x / way.y;
        } else {
            cut.x = sides & RIGHT ? r.max.x : r.min.x;
            cut.y = from.y + (cut.x - from.x) * way.y / way.x;
        }
        Vec2& end = fromSides ? from : to;
        end = cut;
        (fromSides ? fromSides : toSides) = ComputeOutCode(end, r);
    }
    return true;
}

Vec2 GetThirdPointOfTriangle(Vec2 first, Vec2 second, float strength) {
    Vec2 middle = (first + second) / 2, half = middle - first;
    Vec2 across = first.x > second.x ? Vec2{half.y, -half.x} : Vec2{-half.y, half.x};
    return middle + across * strength;
}

float GetRotationAnim(Vec2 position, Vec2 desPosition) {
    Vec2 way = desPosition - position;
    return std::atan2(way.y, way.x) * 57.29578f;
}

bool VectorsSameDirection(Vec2 u, Vec2 v) { return u.x * v.x > 0 && u.y * v.y > 0 && u.x * v.y == u.y * v.x; }

std::string GetClockText(float seconds) {
    int whole = std::max(0, engine::cutToInt(seconds));
    int minutes = whole / 60, rest = whole % 60;
    return engine::join(minutes < 10 ? "0" : "", minutes, rest < 10 ? ":0" : ":", rest);
}

std::string GetDayClockText(engine::TimeSpan left) {
    left = std::max(left, engine::TimeSpan());
    const int hours = left.hoursPart();
    return engine::join(hours < 10 ? "0" : "", hours, ":",
                        GetClockText(static_cast<float>(left.wholeSeconds() % 3600)));
}

std::string GetDatetimeString(engine::DateTime now, engine::DateTime then) {
    const engine::TimeSpan past = std::max(now - then, engine::TimeSpan());
    if (past.days() > 7) return engine::join(then.month(), "/", then.day(), "/", then.year());
    if (past.wholeSeconds() <= 60) return engine::join(past.secondsPart(), " seconds ago");
    const bool isDays = past.days() >= 1;
    std::string text;
    auto add = [&](int number, std::string_view unit) {
        if (number > 0) text += engine::join(number, " ", unit, " ");
    };
    add(past.days(), "day");
    add(past.hoursPart(), isDays ? "hour" : "h");
    add(past.minutesPart(), "mins");
    return text + "ago";
}

}  // namespace VornUtil
