// Where the AI of offline battles deploys. All x are world units; its own side is on the right.
#include <algorithm>
#include <limits>

#include "battle/ai/AIManager.h"
#include "battle/ai/RivurazeAI_P4.h"
#include "battle/model/FieldGeometry.h"
#include "battle/model/ServerSoldier.h"
#include "battle/model/UnitWalk.h"
#include "design/DesignHelper.h"

using engine::Rect;
using engine::Vec2;

namespace {

bool stands(const ServerPillar& building) { return !building.IBattleObjectIsDead(); }

Rect boxOf(const ServerPillar& building) {
    const float size = 2 * building.GetBoundRange();
    return Rect::around(building.GetPosition().xy() + building.GetBoundOffset(), {size, size});
}

// The room that a team takes when it lands.
Vec2 sizeOfTeam(const Ser_Soldier& design) {
    const float s = design.BoundRange;
    switch (design.Size) {
        case 1: return {s, s};
        case 2: return {s, 2 * s};
        case 3: return {1.25f * s, 1.25f * s};
        case 4: return {2 * s, 2 * s};
        default: return {0.3f, 0.3f};
    }
}

}  // namespace

Vec2 RivurazeAI_P4::GetSoldierPosition(const CharacterSoldierKind& card) {
    const FieldGeometry& field = FieldGeometry::get();
    const Vec2 rear = field.BotRight, front = GetFurthestPosition();
    const Ser_Soldier& design = AIManagerController->GetSoldierDesign(card, 1);
    const bool isRanger = ServerSoldier::IsRangerType(card.SoldierRace, card.SoldierClass);

    std::optional<Vec2> place = _State == AI_STATE::BEGINNING     ? rear
                                : _State == AI_STATE::RUSH_ATTACK ? front
                                                                  : GetDesignPosition(card, design);
    if (place) place = ValidateDeployPosition(*place, design);
    if (!place || place->x < front.x) place = isRanger ? rear : front;

    const Rect& gateway = field.BotGateway;
    const bool isBesideGateway = place->x > gateway.min.x && (place->y > gateway.max.y || place->y < gateway.min.y);
    return isRanger || !isBesideGateway ? *place : rear;
}

Vec2 RivurazeAI_P4::GetFurthestPosition() const {
    const FieldGeometry& field = FieldGeometry::get();
    const ServerPillar &wall = kingdom->GetWallPillar(), &enemyWall = enemyKingdom().GetWallPillar();
    const Vec2 wallPlace = wall.GetPosition().xy();
    const Vec2 start = stands(wall) ? Vec2{0, field.BotRoad} : wallPlace;
    const ServerSoldier *own = outermost({.Side = UnitSide::OWN}, true), *enemy = outermost({}, false);

    Vec2 front = own ? Vec2{own->GetPosition().x, field.BotRoad} : start;
    if (enemy && stands(wall)) {
        const float enemyX = enemy->GetPosition().x;
        const float ownX = own ? own->GetPosition().x : std::numeric_limits<float>::max();
        if (enemyX > 0 && enemyX < ownX)
            front = {enemyX, field.BotRoad};
        else if (ownX > 0)
            front = start;
        else
            front = {ownX, field.BotRoad};
    }

    if (front.x > wallPlace.x) return wallPlace;
    if (stands(enemyWall))
        front.x = std::max(front.x, -field.MaxLimitPos);
    else if (stands(enemyKingdom().GetMainPillar()))
        front.x = std::max(front.x, -field.MaxCastleLimitPos);
    return front;
}

// ---- plans of the design tables: a place on the field, and where to stand to it ----

std::vector<AIDeployDesign> RivurazeAI_P4::FindAIDeployDesigns(const CharacterSoldierKind& card) const {
    const auto plans = [&](auto isWanted) {
        std::vector<AIDeployDesign> found;
        std::ranges::copy_if(_TeamAIDeployDesignList, std::back_inserter(found), [&](const AIDeployDesign& plan) {
            return plan.Kind.SoldierClass == card.SoldierClass && plan.State == _State && isWanted(plan);
        });
        return found;
    };
    if (_State == AI_STATE::DEFEND) {
        constexpr float kAtCastle = 0.75f;
        const ServerSoldier* attacker = outermost({}, false);
        if (attacker && attacker->GetPosition().x >= FieldGeometry::get().BotRight.x - kAtCastle) {
            auto answers =
                plans([](const AIDeployDesign& plan) { return plan.DeployPlace == AI_DEPLOY_PLACE::ATK_UNIT; });
            if (!answers.empty()) return answers;
        }
    }
    return plans([](const AIDeployDesign&) { return true; });
}

std::optional<Vec2> RivurazeAI_P4::GetDesignPosition(const CharacterSoldierKind& card, const Ser_Soldier& design) {
    using enum AI_POSITION_TARGET;
    const std::vector<AIDeployDesign> plans = FindAIDeployDesigns(card);
    for (AI_POSITION_TARGET target : {NEAR, SIDE, FRONT, BEHIND})
        for (const AIDeployDesign& plan : plans)
            if (plan.PositionTarget == target)
                if (auto place = GetDeployPositionRelativeDesign(plan, design)) return place;
    return {};
}

std::optional<Vec2> RivurazeAI_P4::GetDeployPositionRelativeDesign(const AIDeployDesign& plan,
                                                                   const Ser_Soldier& design) {
    using enum AI_POSITION_TARGET;
    std::optional<Vec2> place = findPlace(plan.DeployPlace);
    if (!place) return {};
    const FieldGeometry& field = FieldGeometry::get();
    const std::vector<Vec2>& defence = field.BotDefence;
    const auto drawDefence = [&] {
        return defence[static_cast<std::size_t>(dice().below(0, static_cast<int>(defence.size())))];
    };
    const auto drawSide = [&] {
        const Vec2 side = field.BotSides[dice().unit() >= 0.5f ? 0 : 1];
        return dice().real(side.x, side.y);
    };
    constexpr float kAfar = 0.2f;
    if (_State == AI_STATE::DEFEND && plan.DeployPlace == AI_DEPLOY_PLACE::THE_WALL && design.Range >= kAfar)
        return drawDefence();

    const float width = sizeOfTeam(design).x;
    if (plan.PositionTarget == FRONT)
        place->x -= 2 * width;
    else if (plan.PositionTarget == SIDE)
        place->y = drawSide();
    else if (plan.PositionTarget == NEAR && plan.DeployPlace == AI_DEPLOY_PLACE::THE_CASTLE)
        place = drawDefence();
    else
        place->x += 2 * width;
    place->x += design.Range;
    return place;
}

std::optional<Vec2> RivurazeAI_P4::findPlace(AI_DEPLOY_PLACE place) const {
    const FieldGeometry& field = FieldGeometry::get();
    const auto placeOf = [](const ServerSoldier* unit) {
        return unit ? std::optional(unit->GetPosition().xy()) : std::nullopt;
    };
    constexpr UnitFilter kOwn{.Side = UnitSide::OWN, .Deploying = true};
    switch (place) {
        case AI_DEPLOY_PLACE::GROUP_OF_MELEE: return middleOfGroup(true);
        case AI_DEPLOY_PLACE::GROUP_OF_RANGE: return middleOfGroup(false);
        case AI_DEPLOY_PLACE::THE_WALL: return stands(kingdom->GetWallPillar()) ? field.BotRight : field.BotRight2;
        case AI_DEPLOY_PLACE::THE_CASTLE: return field.BotRight2;
        case AI_DEPLOY_PLACE::FARTHEST_UNIT_WHICH_ATK_TOWER: return placeOf(outermost(kOwn, true));
        case AI_DEPLOY_PLACE::ATK_UNIT: return placeOf(outermost({}, false));
        case AI_DEPLOY_PLACE::ATK_MELEE_UNIT: return placeOf(outermost({}, false, true));
        case AI_DEPLOY_PLACE::TANKER: break;
    }
    const ServerSoldier* tanker = nullptr;
    walkUnits(*kingdom, kOwn, [&tanker, hp = DesignHelper::GetDesignLimitHpForTanker()](const ServerSoldier& unit) {
        if (unit.Design_Data.Hp > hp) tanker = &unit;
        return !tanker;
    });
    return placeOf(tanker);
}

// ---- units ----

const ServerSoldier* RivurazeAI_P4::outermost(const UnitFilter& filter, bool isLeftmost, bool isMelee) const {
    const ServerSoldier* best = nullptr;
    walkUnits(*kingdom, filter, [&](const ServerSoldier& unit) {
        if (isMelee && !unit.GetIsMeleeType()) return;
        const float lead = best ? unit.GetPosition().x - best->GetPosition().x : 0;
        if (!best || (isLeftmost ? lead < 0 : lead > 0)) best = &unit;
    });
    return best;
}

// Where the unit stands that has the most others of its kind around it.
std::optional<Vec2> RivurazeAI_P4::middleOfGroup(bool isMelee) const {
    constexpr float kNear = 1;
    std::vector<Vec2> places;
    walkUnits(*kingdom, {.Side = UnitSide::OWN, .Deploying = true}, [&](const ServerSoldier& unit) {
        if (unit.GetIsMeleeType() == isMelee) places.push_back(unit.GetPosition().xy());
    });
    std::optional<Vec2> middle;
    std::ptrdiff_t most = 1;  // each is near itself
    for (Vec2 place : places) {
        const auto near =
            std::ranges::count_if(places, [place](Vec2 other) { return engine::distance(place, other) <= kNear; });
        if (near <= most) continue;
        most = near;
        middle = place;
    }
    return middle;
}

// ---- room ----

// The place itself, or the one to take instead beside a castle; nothing where the team cannot stand.
std::optional<Vec2> RivurazeAI_P4::ValidateDeployPosition(Vec2 place, const Ser_Soldier& design) const {
    const FieldGeometry& field = FieldGeometry::get();
    const Rect room = Rect::around(place, sizeOfTeam(design));
    if (stands(enemyKingdom().GetWallPillar()) && place.x < field.BotLeft.x) return {};
    if (room.overlaps(boxOf(kingdom->GetMainPillar())))
        return stands(kingdom->GetWallPillar()) ? field.BotRight : field.BotRight2;
    if (room.overlaps(boxOf(enemyKingdom().GetMainPillar()))) return field.BotLeft;
    if (!field.BoxField.contains(room.min) || !field.BoxField.contains(room.max) || field.fenceAt(room)) return {};
    return place;
}
