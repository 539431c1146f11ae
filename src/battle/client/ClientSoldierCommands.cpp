// What the host's commands do to a unit's view.
#include "battle/client/BuffHpController.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/HealthDisplay.h"
#include "battle/client/HitPoints.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/protocol/BattleSnapshot.h"
#include "battle/session/GameManagerController.h"
#include "engine/base/Text.h"
#include "names/UnitClass.h"

using engine::Vec2;
using engine::Vec3;

// A unit that was already finding or attacking keeps its target and way. From another state both
// are cleared, and its own place becomes the goal, so that nothing left from before draws it off.
void ClientSoldier::SetFindState() {
    showAgain();
    if (State != SOLDIER_STATE::FIND && State != SOLDIER_STATE::ATTACK) {  // it has no way to go yet
        _EnemyTarget.reset();
        _TargetPosition = object().position();
    }
    State = SOLDIER_STATE::FIND;
    if (!isFlying()) SetPlayAnimation(SOLDIER_ANIMATION_NAME::STAND, true);
}

void ClientSoldier::SetMarchingState() {
    showAgain();
    State = SOLDIER_STATE::MARCHING;
}

// The state is what removes the unit: the team's next updateSoldiers finds it dead, takes it off
// the list and plays its death. Here the bar just runs down to zero.
void ClientSoldier::SetDeathState() {
    State = SOLDIER_STATE::DEATH;
    UpdateHealthCoreByTween(0, _MaxHp, true);
}

// The target may be null; the place alone then gives the way. A direction of zero leaves the
// present animation running.
void ClientSoldier::SetTarget(Vec3 place, Vec2 offset, IClientBattleObject* target) {
    State = SOLDIER_STATE::FIND;
    _DirectionToTarget = (place - object().position()).normalized();
    _TargetPosition = place;
    _EnemyTarget = target;
    _EnemyOffsetPosition = offset;
    face(_DirectionToTarget.x);
    if (_DirectionToTarget != Vec3()) SetPlayAnimation(SOLDIER_ANIMATION_NAME::RUN, true);
}

void ClientSoldier::SetAttackState(IClientBattleObject& target, Vec3 place) {
    constexpr float kSlide = 0.05f;  // seconds
    _EnemyTarget = target;
    State = SOLDIER_STATE::ATTACK;
    _DirectionToTarget = {};
    faceTarget();
    _AttackPlace = place;
    _UntilAttackPlace = kSlide;
    // Only a run is broken off, so another animation that is under way plays on.
    if (CheckIsPlayingAnimation(SOLDIER_ANIMATION_NAME::RUN)) SetPlayAnimation(SOLDIER_ANIMATION_NAME::STAND, true);
}

void ClientSoldier::ChangeTarget(ClientSoldier& target) {
    _EnemyTarget = target;
    _TargetPosition = target.object().position();
    _DirectionToTarget = (_TargetPosition - object().position()).normalized();
}

// Unlike OnServerSoldierDoneAttack, which resets the same timer and flag, this also lets go of the
// target.
void ClientSoldier::SetOnLoseTarget() {
    _TimeToAttack = 0;
    _IsAttackOnce = false;
    _EnemyTarget.reset();
}

void ClientSoldier::OnServerSoldierDoneAttack() {
    _IsAttackOnce = false;
    _TimeToAttack = 0;
}

void ClientSoldier::SetPositionAndVelocity(Vec3 place, Vec3) {
    object().setPosition({place.x, place.y, object().position().z});
    SetZLayerForSoldier();
}

void ClientSoldier::SetAttackInjure(int, SOLDIER_RACE, SOLDIER_CLASS, int currentHp, int maxHp) {
    // This has to come before the next line, which measures the hit points against _MaxHp. Other
    // races keep the maximum they have.
    if (unitClass(JobClass).Race == SOLDIER_RACE::TITAN && maxHp > 0) _MaxHp = maxHp;  // stronger than its design
    _CurrentHp = ofMaximum(_MaxHp, currentHp, maxHp);
    Injure();
}

void ClientSoldier::Injure() {
    InjureAnimation();
    // After death the bar is left alone, or a late hit could lift it from the zero that
    // SetDeathState sent it to.
    if (State != SOLDIER_STATE::DEATH) UpdateHealthCoreByTween(_CurrentHp, _MaxHp, true);
}

void ClientSoldier::RefreshHp(int currentHp) {
    currentHp = ofMaximum(_MaxHp, currentHp, 0);
    // The comparison needs the old _CurrentHp, so it is made before either branch overwrites it. A
    // rise from 40 to 55 shows the effect; a fall, or a template that does not load, just moves
    // the bar.
    const auto healing =
        currentHp > _CurrentHp
            ? engine::load<engine::Template>(engine::join("Prefabs/Effects/", BuffHpController::HEALING_PREFAB_NAME))
            : nullptr;
    if (healing) return BuffHp(currentHp, *healing);
    _CurrentHp = currentHp;
    UpdateHealthCoreByTween(currentHp, _MaxHp, true);
}

void ClientSoldier::BuffHp(int currentHp, const engine::Template& healingEffect) {
    constexpr float kInFront = -0.01f;
    _CurrentHp = currentHp;
    UpdateHealthCoreByTween(currentHp, _MaxHp, true);
    engine::SceneObject& effect = healingEffect.spawn(&skeleton().object());
    // giveBackEffects finds the effect by this name.
    effect.setName(std::string(BuffHpController::HEALING_PREFAB_NAME));
    effect.setLocalPosition(Vec3(bodyPlace(), kInFront));
    effect.component<BuffHpController>()->PlayHealingEffect();
}

void ClientSoldier::UpdateHealthCoreByTween(int currentHp, int maxHp, bool isDisplay) {
    HealthDisplayController->UpdateHealthCoreByTween(
        maxHp > 0 ? static_cast<float>(currentHp) / static_cast<float>(maxHp) : 0, isDisplay);
}

void ClientSoldier::StartSkill(Vec3) {}

void ClientSoldier::Upgrade(const Ser_Soldier& design) {
    showLevelUp();
    _AttackSpeed = design.Attack_Speed;
    _Speed = design.Speed;
    // The share of health is kept: 60 of 120 becomes 100 of 200. It must be worked out before
    // _MaxHp takes the new value.
    if (_MaxHp > 0)
        _CurrentHp = engine::roundToInt(static_cast<float>(design.Hp) *
                                        (static_cast<float>(_CurrentHp) / static_cast<float>(_MaxHp)));
    _MaxHp = design.Hp;
    Design_Data = design;
}

void ClientSoldier::ImportNetworkData(const SoldierJSONData& data) {
    constexpr float kHundredth = 0.01f;
    // An unknown state drops the whole entry, hit points included.
    if (!engine::enumHas<SOLDIER_STATE>(data.State)) return;
    State = static_cast<SOLDIER_STATE>(data.State);
    _CurrentHp = ofMaximum(_MaxHp, data.CurrentHP, 0);
    // Places come in hundredths, so 250 is 2.5, or -2.5 where the flip is -1. In other states the
    // entry's place is not used.
    if (State == SOLDIER_STATE::ATTACK)
        object().setPosition(
            {static_cast<float>(data.PositionX) * kHundredth * GameManagerController::Instance->GetFlipFromWorld().x,
             static_cast<float>(data.PositionY) * kHundredth, 0});
    SetZLayerForSoldier();
}

// The design serves as the base and the unit's identity, state and place are written over it. The
// place is the one on this screen, without the flip that ClientTeamSoldier::GetTeamProperties
// applies.
Ser_Soldier ClientSoldier::ExportData() const {
    Ser_Soldier data = Design_Data;
    data.ClientID = ClientID;
    data.KingdomID = KingdomID;
    data.TeamID = TeamID;
    data.SoldierID = SoldierID;
    data.JobClass = JobClass;
    data.State = static_cast<int>(State);
    const Vec3 place = object().position();
    data.PositionX = place.x, data.PositionY = place.y, data.PositionZ = place.z;
    return data;
}
