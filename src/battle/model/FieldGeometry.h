#pragma once
// The battlefield in numbers (world units): where it ends, where the fences stand, how far a player may deploy. Read
// once from assets/battlefield.json by host model, views and computer opponent alike. The home side is on the left.
#include <array>
#include <optional>
#include <vector>

#include "engine/base/Vec.h"

struct FieldGeometry {
    static const FieldGeometry& get();

    engine::Rect BoxField;
    std::array<engine::Rect, 4> FenceParts;  // 0 and 1 home, 2 and 3 enemy; the road runs between each pair

    // The deploy-limit line (x): see DeployLimitLine.
    float MinLimitPos = 0, PillardLimitPos = 0;
    float MaxLimitPos = 0, MaxCastleLimitPos = 0;
    float DefendLimitPos = 0, DefendCastleLimitPos = 0;

    // Places of the computer opponent, which stands on the right.
    engine::Vec2 BotRight, BotRight2, BotLeft;
    std::vector<engine::Vec2> BotDefence, TutorialBot;
    float BotRoad = 0;                     // y of its front
    std::array<engine::Vec2, 2> BotSides;  // above and below the road: the least and the greatest y
    engine::Rect BotGateway;               // behind its wall; from beside it a melee team would walk around the fence

    // Whether a fence keeps a unit from its enemy. The part that he stands in himself does not.
    bool CheckLineIntersectWithFence(engine::Vec3 from, engine::Vec3 to) const;
    bool CheckSoldierIntersectWithFence(engine::Vec3 position, float size) const;
    // The fence part that a box covers, if any: no ground unit can be deployed there.
    const engine::Rect* fenceAt(const engine::Rect& box) const;
    // Where a dragged team of this size comes to stand, pulled into the field and behind the limit line; nothing when
    // it lies wholly outside.
    std::optional<engine::Vec2> placeInField(engine::Vec2 position, engine::Vec2 size, float limit) const;
};
