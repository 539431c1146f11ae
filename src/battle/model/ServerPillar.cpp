/*
 * Carries a building from its design through hits to its fall, and scales it when the kingdom
 * rises. A hit is reported first; the one that uses up the hit points marks the building dead,
 * reports that and then runs Death, which passes the news to the host. The wall differs in having
 * a box for its body and in taking its archers along.
 */
#include "battle/model/ServerPillar.h"

#include "battle/model/UnitWalk.h"
#include "design/DesignHelper.h"

using CustomPhysics::PHYSICS_BODY_TYPE;
using CustomPhysics::VornPhysicsBody;
using engine::Vec3;

static constexpr float kMass = 100000;

void ServerPillar::Initialize(const Ser_Pillar& pillarData) {
    Design_Data = pillarData;
    ClientID = pillarData.ClientID;
    KingdomID = pillarData.KingdomID;
    PillarID = pillarData.PillarID;
    State = static_cast<PILLAR_STATE>(pillarData.State);
    Position = {pillarData.PositionX, pillarData.PositionY};
    BoundOffset = {pillarData.BoundOffsetX, pillarData.BoundOffsetY};
    BoundRange = pillarData.BoundRange;
    IsMainPillar = pillarData.IsMainPillar;
    MaxHp = _CurrentHp = pillarData.MaxHp;
    PhysicsBody.emplace(PHYSICS_BODY_TYPE::CIRCLE, nullptr, kMass, 0.0f, BoundRange, Vec3(),
                        Position + Vec3(BoundOffset), SOLDIER_RACE::NONE, SOLDIER_CLASS::NONE);
}

void ServerPillar::IBattleObjectInjure(const Hit& hit) {
    // Hits on a ruin are dropped here, so its fall is reported and passed on only once.
    if (State == PILLAR_STATE::DEATH) return;
    _CurrentHp -= hit.Power;
    IModelSurroundings& battle = kingdom_.GetHost().surroundings();
    const TargetRef& attacker = hit.Attacker;
    battle.report(StatisticsDamage{{attacker.ClientID, attacker.TeamID, attacker.SoldierID}, hit.Power});
    battle.report(PillarInjure{{ClientID, PillarID}, hit.Power, hit.IsSoldier, hit.Race, hit.Class, _CurrentHp, MaxHp});
    if (_CurrentHp > 0) return;
    // Set before Death runs, because the kingdom looks at State to learn whether a main building
    // still stands.
    State = PILLAR_STATE::DEATH;
    battle.report(PillarDestroyed{{ClientID, PillarID}});
    Death([this, id = attacker.ClientID] { kingdom_.GetHost().OnPillarDestroy(ClientID, id); });
}

void ServerPillar::Upgrade(int level) {
    // MaxHp must not be 0. With 300 of 400 left and a new maximum of 600, 450 remain. State does
    // not change, so a fallen building stays fallen.
    const float share = static_cast<float>(_CurrentHp) / static_cast<float>(MaxHp);
    // The new record lacks the ids and position that the kingdom filled in; those live on in the
    // building's own fields.
    Design_Data = designOfLevel(level);
    MaxHp = Design_Data.MaxHp;
    _CurrentHp = engine::roundToInt(static_cast<float>(MaxHp) * share);
}

void ServerPillar::SetPillarProperties(PILLAR_STATE state, int currentHp, float attackLimitTime, float attackTime) {
    State = state;
    _CurrentHp = currentHp;
    _AttackLimitTime = attackLimitTime;
    _AttackTime = attackTime;
}

PillarJSONData ServerPillar::ExportPillarToNetWorkData() const {
    PillarJSONData data;
    data.PillarID = static_cast<std::uint8_t>(PillarID);
    data.State = static_cast<std::uint8_t>(State);
    data.CurrentHp = snapshotField<std::int16_t>(static_cast<float>(_CurrentHp));
    // Times travel in hundredths of a second: 2.0 becomes 200.
    data.AttackLimitTime = snapshotField<std::int16_t>(_AttackLimitTime * 100);
    data.AttackTime = snapshotField<std::int16_t>(_AttackTime * 100);
    return data;
}

Ser_Pillar ServerCastle::designOfLevel(int level) const { return DesignHelper::GetDesignPillarMain(level); }
Ser_Pillar ServerWall::designOfLevel(int level) const { return DesignHelper::GetDesignPillarWall(level); }

void ServerWall::Initialize(const Ser_Pillar& pillarData) {
    // Goes first, since it sets the Position and BoundOffset used below. The circle that it builds
    // is then replaced by a box.
    ServerPillar::Initialize(pillarData);
    const Vec3 size{pillarData.BoundBoxSizeX, pillarData.BoundBoxSizeY};
    PhysicsBody.emplace(PHYSICS_BODY_TYPE::AABB, nullptr, kMass, 0.0f, 0.0f, size, Position + Vec3(BoundOffset),
                        SOLDIER_RACE::NONE, SOLDIER_CLASS::NONE);
}

void ServerWall::Death(const Action& callback) {
    // Archers still deploying are included. They die before the callback, so the host hears of the
    // fall when the wall is already empty.
    walkUnits(kingdom_, {.Side = UnitSide::OWN, .WallArchers = true, .Deploying = true}, [](ServerSoldier& soldier) {
        if (soldier.JobClass == SOLDIER_CLASS::BOW_MAN) soldier.SetDeath();
    });
    callback();
}
