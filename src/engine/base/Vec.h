/*
 * Value types for points, colours, boxes and plane transforms, with the scalar helpers they need.
 * None of them owns anything or keeps hidden state, so they copy freely. A Rect is two Vec2
 * corners; an Affine carries points from one space to another, operator* chains two of them and
 * inverse() leads back. Vectors compare with a tolerance, colours exactly. Ranges such as 0 to 1
 * for a channel or min below max for a Rect are not enforced by the types.
 */
#pragma once
// Vectors, colours, rectangles and the flat transform that everything on the field and on the screen shares.
#include <algorithm>
#include <cmath>
#include <cstdint>

namespace engine {

// Two lengths closer than this are the same place, and a vector shorter than this has no direction.
inline constexpr float kSamePlace = 0.00001f;

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator*(float k) const { return {x * k, y * k}; }
    // Channel by channel, to stretch x and y separately; the scalar product is dot().
    constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vec2 operator/(float k) const { return {x / k, y / k}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(float k) { return *this = *this * k; }
    float length() const { return std::sqrt(x * x + y * y); }
    constexpr float lengthSquared() const { return x * x + y * y; }
    // The result has length 1, or 0 for a vector too short to divide by, so callers must expect a
    // zero direction.
    Vec2 normalized() const {
        float l = length();
        return l < kSamePlace ? Vec2{} : *this / l;
    }
    // Being near is not transitive: x values 0, 0.000009 and 0.000018 match their neighbours, yet
    // the first does not match the last. Don't build ordering or hashing on it.
    friend bool operator==(Vec2 a, Vec2 b) { return (a - b).length() < kSamePlace; }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    // Not explicit on purpose of use: a Vec2 passes wherever a Vec3 is wanted and lies at z 0.
    constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
    constexpr Vec2 xy() const { return {x, y}; }

    constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vec3 operator*(float k) const { return {x * k, y * k, z * k}; }
    constexpr Vec3 operator/(float k) const { return {x / k, y / k, z / k}; }
    constexpr Vec3 operator-() const { return {-x, -y, -z}; }
    constexpr Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    constexpr Vec3& operator-=(Vec3 o) { return *this = *this - o; }
    constexpr Vec3& operator*=(float k) { return *this = *this * k; }
    float length() const { return std::sqrt(x * x + y * y + z * z); }
    constexpr float lengthSquared() const { return x * x + y * y + z * z; }
    Vec3 normalized() const {
        float l = length();
        return l < kSamePlace ? Vec3{} : *this / l;
    }
    friend bool operator==(Vec3 a, Vec3 b) { return (a - b).length() < kSamePlace; }
};

inline float distance(Vec2 a, Vec2 b) { return (a - b).length(); }
inline float distance(Vec3 a, Vec3 b) { return (a - b).length(); }
constexpr float dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
constexpr float dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }

// Interpolation and its inverse stay within their ends.
constexpr float clamp01(float t) { return t < 0 ? 0.0f : t > 1 ? 1.0f : t; }
// T needs +, - and a product with a float. As t is clamped, lerp(10.0f, 20.0f, 1.5f) stays at 20.
template <class T>
constexpr T lerp(T a, T b, float t) {
    return a + (b - a) * clamp01(t);
}
// Equal ends give 0 instead of a division by zero. The ends may also fall: from 10 to 0, the value
// 2.5 lies at -7.5 / -10 = 0.75.
constexpr float inverseLerp(float a, float b, float v) { return a == b ? 0 : clamp01((v - a) / (b - a)); }

// Whole numbers: to the nearest with halves to the even neighbour, down, and toward zero.
inline int roundToInt(float v) { return static_cast<int>(std::nearbyint(v)); }
// -1.5 becomes -2 here and -1 in cutToInt. The value must fit an int, since the cast is undefined
// beyond it.
inline int floorToInt(float v) { return static_cast<int>(std::floor(v)); }
inline int cutToInt(float v) { return static_cast<int>(v); }

struct Vec4 {
    float x = 0, y = 0, z = 0, w = 0;
};

// Straight alpha, every channel from 0 to 1.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    // Sums and differences cover alpha too and are not clamped; lerp needs the raw, possibly
    // negative difference.
    constexpr Color operator+(Color o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
    constexpr Color operator-(Color o) const { return {r - o.r, g - o.g, b - o.b, a - o.a}; }
    constexpr Color operator*(float k) const { return {r * k, g * k, b * k, a * k}; }
    constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Color withAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr bool operator==(const Color&) const = default;
    // Red is in the highest of the three bytes and bits above them are ignored: 0xff8000 gives 1,
    // 128 / 255 and 0, with alpha 1.
    static constexpr Color rgb(std::uint32_t hex) {
        return {((hex >> 16) & 255) / 255.0f, ((hex >> 8) & 255) / 255.0f, (hex & 255) / 255.0f, 1};
    }
};

struct Rect {
    Vec2 min, max;

    static constexpr Rect around(Vec2 center, Vec2 size) { return {center - size * 0.5f, center + size * 0.5f}; }
    constexpr Vec2 size() const { return max - min; }
    constexpr Vec2 center() const { return (min + max) * 0.5f; }
    // All four edges belong to the rectangle, so a point on a border shared by two lies in both.
    constexpr bool contains(Vec2 p) const { return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y; }
    // Edges that touch count as overlapping.
    constexpr bool overlaps(const Rect& o) const {
        return min.x <= o.max.x && max.x >= o.min.x && min.y <= o.max.y && max.y >= o.min.y;
    }
    // Rectangles that don't meet give one turned inside out: x from 0 to 2 cut with 5 to 9 has min
    // 5 and max 2. Ask empty() before using the result.
    constexpr Rect cut(const Rect& o) const {
        return {{std::max(min.x, o.min.x), std::max(min.y, o.min.y)},
                {std::min(max.x, o.max.x), std::min(max.y, o.max.y)}};
    }
    constexpr bool empty() const { return max.x <= min.x || max.y <= min.y; }
    // Only ever grows. A default Rect is the point (0, 0), so begin with the first point itself
    // unless the origin belongs inside.
    constexpr void include(Vec2 p) {
        min = {std::min(min.x, p.x), std::min(min.y, p.y)};
        max = {std::max(max.x, p.x), std::max(max.y, p.y)};
    }
};

// Turns, mirrors, stretches and moves points of the plane: first the columns (a, b) and (c, d), then (tx, ty).
struct Affine {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    // Scale comes first, then a counter-clockwise turn with y upwards, then the move. With
    // position (10, 0), 90 degrees and scale (2, 1), the point (1, 0) goes to (2, 0), (0, 2) and
    // at last (10, 2).
    static Affine of(Vec2 position, float degrees, Vec2 scale) {
        // Unturned objects skip sine and cosine and keep exact zeros off the diagonal.
        if (degrees == 0) return {scale.x, 0, 0, scale.y, position.x, position.y};
        float r = degrees * 0.017453292519943295f, s = std::sin(r), k = std::cos(r);
        return {k * scale.x, s * scale.x, -s * scale.y, k * scale.y, position.x, position.y};
    }
    constexpr Vec2 apply(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    // For offsets and directions, which must not be moved by tx and ty.
    constexpr Vec2 applyDirection(Vec2 p) const { return {a * p.x + c * p.y, b * p.x + d * p.y}; }
    // The right side acts first: (p * q).apply(v) equals p.apply(q.apply(v)) but for rounding, so
    // a parent stands on the left.
    constexpr Affine operator*(const Affine& o) const {
        return {a * o.a + c * o.b, b * o.a + d * o.b,        a * o.c + c * o.d,
                b * o.c + d * o.d, a * o.tx + c * o.ty + tx, b * o.tx + d * o.ty + ty};
    }
    // The factor by which areas grow; negative when the transform mirrors.
    constexpr float determinant() const { return a * d - b * c; }
    // A flattened transform has no way back; every point then maps to the origin instead of to infinity.
    constexpr Affine inverse() const {
        float k = determinant();
        if (k > -1e-12f && k < 1e-12f) return {0, 0, 0, 0, 0, 0};
        k = 1 / k;
        // The move is undone through the inverted columns. Scale 2 with tx 10 becomes scale 0.5
        // with tx -5, which takes 12 back to 1.
        return {d * k, -b * k, -c * k, a * k, (c * ty - d * tx) * k, (b * tx - a * ty) * k};
    }
};

}  // namespace engine
