// The archers on the wall, and the two that shoot over fences and at several enemies at once.
#include <algorithm>
#include <limits>

#include "battle/model/FieldGeometry.h"
#include "battle/model/units/Makers.h"
#include "battle/model/units/PlainUnit.h"
#include "design/Talent.h"

using engine::Rect;
using engine::Vec2;
using engine::Vec3;

namespace {

// Never leaves the wall and never shoots at buildings.
class Bowman final : public PlainUnit {
public:
    Bowman() : PlainUnit(SOLDIER_CLASS::BOW_MAN) {}

    void UpdateSoldierFind(float) override {
        IServerBattleObject* enemy = isStillTarget(_EnemyTarget) ? _EnemyTarget : GetNearestEnemyTarget();
        _EnemyTarget = nullptr;
        if (enemy && enemy->isUnit() && CheckIntoAttackRange(*enemy)) startAttack(*enemy);
    }

    void Attack(const Action&) override {
        after(flightTime(distanceToTarget()), [this, target = _EnemyTarget] {
            if (!isStillTarget(target)) return;
            // Talents against buildings know it by this: no class, and the number of the wall.
            target->IBattleObjectInjure({.Power = Damage, .Attacker = {ClientID, TeamID, SoldierID, 1}});
        });
    }
};

class FieldArcher : public PlainUnit {
public:
    using PlainUnit::PlainUnit;

    bool CheckIntoAttackRange(IServerBattleObject& enemy) override {
        return enemy.isUnit() ? CheckIntoSoldierAttackRange(static_cast<const ServerSoldier&>(enemy))
                              : CheckIntoPillarAttackRange(static_cast<const ServerPillar&>(enemy));
    }
    // Only a fence right beside it matters to one that need not get close.
    bool isFenceInTheWay(const IServerBattleObject&) const override {
        return FieldGeometry::get().CheckSoldierIntersectWithFence(GetPosition(), 3 * Design_Data.BoundRange);
    }

protected:
    // Shoots so many arrows at the target and at enemies next to it, and answers where they come down, for the views.
    // A near arrow ends in onNear(), a far one in onFar(the unit or building that it was aimed at).
    template <class OnNear, class OnFar>
    std::vector<Vec2> shootVolley(std::size_t arrows, OnNear onNear, OnFar onFar) {
        const std::vector<IServerBattleObject*> targets = chooseTargets(arrows);
        std::vector<Vec2> points;
        for (std::size_t i = 0; i < arrows; ++i) {
            IServerBattleObject* target = targets[i % targets.size()];
            const Vec2 point = aimAt(*target);
            const float way = distance(Vec3(point), GetPosition());
            if (isFarShot(way))
                after(flightTime(way), [onFar, target] { onFar(*target); });
            else
                after(flightTime(way), onNear);
            const bool flies = target->GetSoldierType() == SOLDIER_TYPE::AIR;
            points.push_back(point + Vec2{0, flies ? 0.7f : 0});  // views draw what flies that much higher
        }
        return points;
    }

    // A volley's arrow has reached what it was aimed at, whoever is the archer's target by now.
    template <class Hit>
    void land(IServerBattleObject& victim, Hit hit) {
        if (!victim.IBattleObjectIsDead()) hit(victim);
        if (!victim.isUnit() && _EnemyTarget) OnLoseEnemyTarget();
    }

private:
    // The target, then enemies whose edge is within one world unit of its position: units first, then a building, which
    // may well be met twice.
    std::vector<IServerBattleObject*> chooseTargets(std::size_t count) {
        constexpr float kReach = 1;
        const Vec3 center = _EnemyTarget->GetPosition();
        const auto edge = [&](const IServerBattleObject& object) {
            return distance(object.GetPosition(), center) - object.GetBoundRange();
        };
        std::vector<IServerBattleObject*> targets{_EnemyTarget};
        const ServerKingdom& enemyKingdom = *kingdom().GetHost().GetEnemyKingdom(ClientID);
        for (std::size_t scan = 1; scan < count; ++scan) {
            ServerSoldier* nearest = nullptr;
            float least = std::numeric_limits<float>::max();
            walkUnits(kingdom(), {}, [&](ServerSoldier& enemy) {
                const float e = edge(enemy);
                if (e > kReach || e >= least || std::ranges::count(targets, &enemy)) return;
                nearest = &enemy;
                least = e;
            });
            if (nearest) targets.push_back(nearest);
            if (targets.size() >= count) continue;
            const auto isNear = [&](const std::unique_ptr<ServerPillar>& pillar) {
                if (pillar->IBattleObjectIsDead()) return false;
                if (pillar->IsMainPillar) return edge(*pillar) <= kReach;
                const Ser_Pillar& design = pillar->Design_Data;
                return Rect::around(center.xy(), {kReach, kReach})
                    .overlaps(Rect::around(pillar->GetPosition().xy(), {design.BoundBoxSizeX, design.BoundBoxSizeY}));
            };
            if (auto found = std::ranges::find_if(enemyKingdom.Pillars, isNear); found != enemyKingdom.Pillars.end())
                targets.push_back(found->get());
        }
        return targets;
    }

    Vec2 aimAt(const IServerBattleObject& target) const {
        engine::Random& dice = surroundings().dice();
        const float spread = 0.9f * target.GetBoundRange();
        const float x = dice.real(-spread, spread), y = dice.real(-spread, spread);
        return target.GetPosition().xy() + target.GetBoundOffset() + Vec2{x, y};
    }
};

// Her near arrows deal the plain blow of the attack round, her far ones pass through her talents.
class Huntress final : public FieldArcher {
public:
    Huntress() : FieldArcher(SOLDIER_CLASS::HUNTRESS) {}

    void Attack(const Action& callback) override {
        if (const Talent* split =
                Design_Data.TalentExecution.GetTalent(Design_Data.Level, TALENT_ID::HUNTRESS_SPLIT_ARROW))
            return splitArrow(static_cast<std::size_t>(std::max(split->value(0), 2.0f)));

        const float way = distanceToTarget();
        if (!isFarShot(way)) return after(flightTime(way), callback);
        after(flightTime(way), [this, aimedAt = _EnemyTarget] {
            const IServerBattleObject* target = hasDamageTalents() ? _EnemyTarget : aimedAt;
            if (isStillTarget(target)) strikeWithTalents(*_EnemyTarget, Damage);
        });
    }

private:
    void splitArrow(std::size_t arrows) {
        const auto landOn = [this, power = Damage / 2](IServerBattleObject& victim) {
            land(victim, [&](IServerBattleObject& object) { strikeWithTalents(object, power); });
        };
        const std::vector<Vec2> at = shootVolley(
            arrows, [landOn, target = _EnemyTarget] { landOn(*target); }, landOn);
        report<HuntressTargets>(std::array{at[0], at[1]});
    }
};

class Fletcher final : public FieldArcher {
public:
    Fletcher() : FieldArcher(SOLDIER_CLASS::FLETCHER) {}

    void Attack(const Action& callback) override {
        const auto landOn = [this](IServerBattleObject& victim) {
            land(victim, [this](IServerBattleObject& object) { strike(object, Damage); });
        };
        const std::vector<Vec2> at = shootVolley(3, callback, landOn);
        report<FletcherTargets>(at);
    }
};

}  // namespace

NewUnit makeBowman() { return std::make_unique<Bowman>(); }
NewUnit makeHuntress() { return std::make_unique<Huntress>(); }
NewUnit makeFletcher() { return std::make_unique<Fletcher>(); }
