#include "battle/client/ElbowRoom.h"

#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/model/FieldGeometry.h"
#include "names/UnitClass.h"

using engine::Vec2;

namespace {

// Those who cheer take more room, go farther for it, and leave the ruin some.
constexpr float kCheering = 1.3f, kCheeringFarthest = 3.2f;
constexpr Vec2 kRuin{2.1f, 1.35f};

// A second: by how much of what overlaps they part, and how much of the way back draws them.
constexpr float kPush = 8, kReturn = 0.2f;
constexpr float kWalk = 0.5f, kStride = 0.9f;  // world units a second at most; of those who are under way anyhow
constexpr float kUnfold = 2;                   // of those who wait to drop in, or rise from the ground
constexpr float kCalm = 0.012f;                // slower than that nobody stirs
constexpr float kLeave = 5;                    // a second: how much of the way out of where nobody is allowed to be

// World units from the middle of a wall: who stands before or behind it, and who draws level with its gate.
constexpr float kWall = 0.5f, kNearGate = 1.2f;

bool isRising(const ClientSoldier& unit) {
    return unit.State == SOLDIER_STATE::DEPLOY && unitClass(unit.JobClass).isMinion();
}

// The archers on the wall and the dead keep to their places.
bool givesWay(const ClientSoldier& unit, bool isWaiting) {
    return (isWaiting || isRising(unit) || unit.State == SOLDIER_STATE::MARCHING || unit.State == SOLDIER_STATE::FIND ||
            unit.State == SOLDIER_STATE::ATTACK) &&
           unit.JobClass != SOLDIER_CLASS::BOW_MAN;
}

// Whoever runs may fall behind, but his legs must not go one way and he the other.
float withoutRunningBackwards(const ClientSoldier& unit, float speed) {
    const float most = unit.GetSpeed() / 2;
    return unit.object().worldScale().x > 0 ? std::max(speed, -most) : std::min(speed, most);
}

Vec2 shortened(Vec2 way, float longest) {
    const float length = way.length();
    return length > longest ? way * (longest / length) : way;
}

}  // namespace

void ElbowRoom::update(float updateTime, const ClientKingdom* home, const ClientKingdom* enemy, bool isOver) {
    figures_.clear();
    buildings_.clear();
    room_ = isOver ? kCheering : 1;
    const float farthest = isOver ? kCheeringFarthest : kFarthest;
    for (const ClientKingdom* side : {home, enemy})
        if (side) collect(*side);
    const auto overlap = [](const Figure& one, const Figure& other) {
        return 2 * std::abs(one.middle.x - other.middle.x) < one.size.x + other.size.x &&
               2 * std::abs(one.middle.y - other.middle.y) < one.size.y + other.size.y;
    };
    for (std::size_t i = 0; i < figures_.size(); ++i)
        for (std::size_t j = i + 1; j < figures_.size(); ++j)
            if (overlap(figures_[i], figures_[j])) pushApart(figures_[i], figures_[j]);
    if (isOver)
        for (Figure& figure : figures_) leaveRuin(figure);
    for (Figure& figure : figures_) {
        if (figure.isFalling) continue;
        const bool isUnderWay = isOver || figure.unit->State != SOLDIER_STATE::ATTACK;
        const Vec2 aside = figure.unit->Aside();
        Vec2 wish = figure.push * kPush - aside * kReturn;
        if (isUnderWay && !isOver && !figure.isWaiting) wish.x = withoutRunningBackwards(*figure.unit, wish.x);
        const Vec2 speed =
            allowed(figure, shortened(aside + wish, farthest)) - aside + (allowed(figure, aside) - aside) * kLeave;
        const bool isUnfolding = figure.isWaiting || isRising(*figure.unit);
        const float fastest = isUnfolding ? kUnfold : isUnderWay ? kStride : kWalk;
        if (speed.length() > kCalm) figure.unit->SetAside(aside + shortened(speed, fastest) * updateTime);
    }
}

void ElbowRoom::collect(const ClientKingdom& side) {
    for (const ClientPillar* building : side.Pillars)
        if (building) buildings_.push_back(building);
    for (const ClientTeamSoldier* team : side.Army) {
        const bool isWaiting = team->State == TEAM_STATE::DEPLOY;
        for (ClientSoldier* unit : team->Soldiers) {
            const bool isFalling = !givesWay(*unit, isWaiting);
            if (isFalling && (unit->State != SOLDIER_STATE::DEPLOY || unit->JobClass == SOLDIER_CLASS::BOW_MAN))
                continue;
            constexpr float kWidth = 1.2f, kHeight = 0.9f, kFlyerHeight = 0.8f;
            const UnitClass& kind = unitClass(unit->JobClass);
            const float lift = unit->isFlying() ? kind.BarY - kFlyerHeight : 0;
            const Vec2 place = unit->object().position().xy(), shown = place + unit->Aside();
            // No two beside each other take equally much, or a team would stand in ranks.
            constexpr Vec2 kUneven[] = {{1, 1.15f}, {1.1f, 0.85f}, {0.9f, 1}, {1.05f, 1.1f}, {0.95f, 0.9f}};
            const Vec2 uneven = kUneven[static_cast<std::size_t>(unit->SoldierID) % std::size(kUneven)];
            const Vec2 size = Vec2{kWidth * kind.Bulk, kHeight * (kind.BarY - lift)} * uneven * room_;
            figures_.push_back({unit, place, shown, shown + Vec2{0, lift + size.y / 2}, size, side.KingdomID, team,
                                unit->isFlying(), isWaiting, isFalling});
        }
    }
}

void ElbowRoom::pushApart(Figure& one, Figure& other) {
    const Vec2 way = one.middle - other.middle, touch = (one.size + other.size) / 2;
    // Who waits to drop in stays near the clock of his team.
    if ((one.isWaiting || other.isWaiting) && one.team != other.team) return;

    constexpr float kLine = 0.1f, kSame = 0.01f;
    const auto side = [](float way) { return std::clamp(way / kLine, -1.0f, 1.0f); };

    // The one in front hides so much of the other. Who is in front changes gradually, or two of unequal size would
    // drive each other to and fro there.
    const Vec2 hidden{std::min({touch.x - std::abs(way.x), one.size.x, other.size.x}),
                      std::min({touch.y - std::abs(way.y), one.size.y, other.size.y})};
    const float behind =
        one.isFlying != other.isFlying ? (other.isFlying ? 1.0f : -1.0f) : side(one.shown.y - other.shown.y);
    const float part = std::min(1.0f, hidden.x * hidden.y / engine::lerp(other.area(), one.area(), (behind + 1) / 2));

    // The less they overlap one way, the shorter is that way out. Of two enemies the one on the left stays there, so
    // that they look at each other. Friends on one line part in depth, always to the same sides.
    const bool areEnemies = one.side != other.side && one.isFlying == other.isFlying;
    const float right = areEnemies ? (one.place.x <= other.place.x ? -1.0f : 1.0f) : side(way.x);
    const float up = side(areEnemies ? way.y : way.y + kSame);
    // Almost a root; but a root is so steep at nothing that who just touch would tremble.
    constexpr float kSoft = 0.05f;
    const float strength = part / std::sqrt(part + kSoft);
    const Vec2 push = Vec2{right * hidden.y, up * hidden.x} * (strength / hidden.length());
    const float weight = one.weight(), otherWeight = other.weight();
    one.push += push * (otherWeight / (weight + otherWeight));
    other.push -= push * (weight / (weight + otherWeight));
}

// The victors stand in a half circle before the castle that has fallen.
void ElbowRoom::leaveRuin(Figure& figure) const {
    for (const ClientPillar* building : buildings_) {
        if (!building->IsMainPillar || building->State != PILLAR_STATE::DEATH) continue;
        const Vec2 way = figure.shown - building->object().position().xy();
        const Vec2 share{way.x / kRuin.x, way.y / kRuin.y};
        if (const float distance = share.length(); distance < 1)
            figure.push += Vec2{share.x, share.y - 0.2f}.normalized() * (1 - distance);
    }
}

// Its place, as seen from the castle: negative once it is through.
float ElbowRoom::behind(const Figure& figure, const ClientPillar& wall) {
    const float x = wall.object().position().x;
    return x < 0 ? x - figure.place.x : figure.place.x - x;
}

bool ElbowRoom::isAtOwnGate(const Figure& figure, const ClientPillar& building) {
    constexpr float kThrough = -0.25f;  // from there on it spreads again
    if (building.IsMainPillar || building.State == PILLAR_STATE::DEATH || building.KingdomID != figure.side ||
        figure.unit->State != SOLDIER_STATE::MARCHING)
        return false;
    const float way = behind(figure, building);
    return way > kThrough && way < kNearGate;
}

// Between the fences, for feet: the least and the greatest y. Both gates are alike.
Vec2 ElbowRoom::opening() {
    constexpr float kPost = 0.3f;  // from the fence to the nearest feet
    const auto& fences = FieldGeometry::get().FenceParts;
    return {fences[1].max.y + kPost, fences[0].min.y - kPost};
}

// A team may be wider than its gate, or pass beside the road: the nearer it comes, the more its outer ones draw level
// with the opening. Who still has to go along the wall stays behind it, where his team would have him on top.
Vec2 ElbowRoom::throughGate(const Figure& figure, const ClientPillar& wall, Vec2 aside) {
    constexpr float kOuter = 0.5f;  // so far beside the opening a unit still goes straight on
    const auto [low, high] = opening();
    const float y = figure.place.y;
    const float way = behind(figure, wall), ahead = wall.object().position().x < 0 ? 1.0f : -1.0f;
    const float along = std::max(0.0f, std::abs(y - std::clamp(y, low, high)) - kOuter);
    const float level = std::clamp(y + aside.y, low - along, high + along) - y;
    aside.y = engine::lerp(aside.y, level, engine::clamp01((kNearGate - way) / (kNearGate - kWall)));
    aside.x -= ahead * std::min(1.0f, along / kOuter) * std::max(0.0f, kWall - (way - aside.x * ahead));
    return aside;
}

// On the ground nobody is drawn nearer to a building than he stands, beside the gate that he walks through, or beyond
// the field.
Vec2 ElbowRoom::allowed(const Figure& figure, Vec2 aside) const {
    // World units to its middle. Those who strike a wall fan out closer to it than its own side may beside its gate.
    constexpr float kCastle = 1.3f, kPassage = 0.2f, kOwnPassage = 0.4f;
    if (figure.isFlying) return aside;
    const Vec2 place = figure.place;
    const engine::Rect& field = FieldGeometry::get().BoxField;
    aside.y = std::clamp(aside.y, std::min(0.0f, field.min.y - place.y), std::max(0.0f, field.max.y - place.y));
    for (const ClientPillar* building : buildings_) {
        if (isAtOwnGate(figure, *building)) {
            aside = throughGate(figure, *building, aside);
            continue;
        }
        const float way = place.x - building->object().position().x, side = way < 0 ? -1.0f : 1.0f;
        if (const auto [low, high] = opening();
            std::abs(way) < (building->KingdomID == figure.side ? kOwnPassage : kPassage))
            aside.y = std::clamp(aside.y, std::min(0.0f, low - place.y), std::max(0.0f, high - place.y));
        const float nearest = std::min(std::abs(way), building->IsMainPillar ? kCastle : kWall);
        aside.x += side * std::max(0.0f, nearest - (way + aside.x) * side);
    }
    return aside;
}
