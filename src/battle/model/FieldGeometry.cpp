/*
 * Loads the battlefield's measures from a JSON asset, turns its plain number arrays into vectors
 * and boxes, and answers questions about fences and deployment from them. Callers share one
 * constant object, built at the first call of get(). The fence checks use x and y alone and drop
 * the third coordinate.
 */
#include "battle/model/FieldGeometry.h"

#include <algorithm>

#include "engine/base/AssetFolder.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "names/VornUtil.h"

using engine::Rect;
using engine::Vec2;
using engine::Vec3;

namespace {

// A point is [x, y], a box [left, bottom, right, top].
struct FieldFile {
    using Point = std::array<float, 2>;
    using Box = std::array<float, 4>;
    // The members start at zero or empty because readField falls back on a default FieldFile when
    // the asset cannot be read.
    Box Field{};
    std::array<Box, 4> Fences{};
    float MinLimitPos = 0, PillardLimitPos = 0, MaxLimitPos = 0, MaxCastleLimitPos = 0;
    float DefendLimitPos = 0, DefendCastleLimitPos = 0;
    Point BotRight{}, BotRight2{}, BotLeft{};
    float BotRoad = 0;
    std::array<Point, 2> BotSides{};
    Box BotGateway{};
    std::vector<Point> BotDefence, TutorialBot;
    FIELDS(Field, Fences, MinLimitPos, PillardLimitPos, MaxLimitPos, MaxCastleLimitPos, DefendLimitPos,
           DefendCastleLimitPos, BotRight, BotRight2, BotLeft, BotRoad, BotSides, BotGateway, BotDefence, TutorialBot)
};

Vec2 point(const FieldFile::Point& p) { return {p[0], p[1]}; }
Rect box(const FieldFile::Box& b) { return {{b[0], b[1]}, {b[2], b[3]}}; }
std::vector<Vec2> points(const std::vector<FieldFile::Point>& list) {
    std::vector<Vec2> out;
    for (const auto& p : list) out.push_back(point(p));
    return out;
}

FieldGeometry readField() {
    constexpr const char* kFile = "battlefield.json";
    std::string reason = "it is missing";
    auto text = engine::files::read(engine::assetFolder() / kFile);
    // Without any text the reason stays "it is missing"; otherwise the parser gets the string to
    // explain its failure.
    auto file = text ? engine::json::fromText<FieldFile>(*text, &reason) : std::nullopt;
    if (!file) engine::log::error(kFile, " cannot be read, the field has no size and no fences: ", reason);
    const FieldFile f = file.value_or(FieldFile());

    FieldGeometry field;
    field.BoxField = box(f.Field);
    // The order must be kept, because the index tells which side a fence part belongs to.
    for (std::size_t i = 0; i < f.Fences.size(); ++i) field.FenceParts[i] = box(f.Fences[i]);
    field.MinLimitPos = f.MinLimitPos, field.PillardLimitPos = f.PillardLimitPos;
    field.MaxLimitPos = f.MaxLimitPos, field.MaxCastleLimitPos = f.MaxCastleLimitPos;
    field.DefendLimitPos = f.DefendLimitPos, field.DefendCastleLimitPos = f.DefendCastleLimitPos;
    field.BotRight = point(f.BotRight), field.BotRight2 = point(f.BotRight2), field.BotLeft = point(f.BotLeft);
    field.BotRoad = f.BotRoad, field.BotGateway = box(f.BotGateway);
    for (std::size_t i = 0; i < f.BotSides.size(); ++i) field.BotSides[i] = point(f.BotSides[i]);
    field.BotDefence = points(f.BotDefence), field.TutorialBot = points(f.TutorialBot);
    return field;
}

}  // namespace

const FieldGeometry& FieldGeometry::get() {
    static const FieldGeometry field = readField();
    return field;
}

bool FieldGeometry::CheckLineIntersectWithFence(Vec3 from, Vec3 to) const {
    return std::ranges::any_of(FenceParts, [&](const Rect& part) {
        // Only the end point excuses a part; a line that starts inside one and ends outside is
        // still tested against it.
        return !part.contains(to.xy()) && VornUtil::CheckLineIntersectRectangle(from.xy(), to.xy(), part);
    });
}

bool FieldGeometry::CheckSoldierIntersectWithFence(Vec3 position, float size) const {
    // The size is the full side of a square centred on the unit, not a radius.
    return fenceAt(Rect::around(position.xy(), {size, size})) != nullptr;
}

const Rect* FieldGeometry::fenceAt(const Rect& box) const {
    for (const Rect& part : FenceParts)
        if (part.overlaps(box)) return &part;
    return nullptr;
}

std::optional<Vec2> FieldGeometry::placeInField(Vec2 position, Vec2 size, float limit) const {
    const Rect team = Rect::around(position, size);
    // Take a field starting at x 0, a limit of 40 and a team 10 wide. Centred at 46 its left edge
    // is 41, past the limit, so it gets no place; centred at 38 it reaches 43 and is moved to 35;
    // centred at 2 it is moved to 5. The left edge is tested first, so a team too wide for the
    // space keeps to the field's border.
    if (!team.overlaps(BoxField) || team.min.x >= limit) return std::nullopt;
    if (team.min.x < BoxField.min.x)
        position.x = BoxField.min.x + size.x / 2;
    else if (team.max.x > limit)
        position.x = limit - size.x / 2;
    if (team.min.y < BoxField.min.y)
        position.y = BoxField.min.y + size.y / 2;
    else if (team.max.y > BoxField.max.y)
        position.y = BoxField.max.y - size.y / 2;
    return position;
}
