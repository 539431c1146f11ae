#include "battle/client/ClientSoldier.h"

#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/DruidMagicRope.h"
#include "battle/client/HealthDisplay.h"
#include "battle/client/PoolingSystemHelper.h"
#include "battle/model/StepToward.h"
#include "battle/session/GameManagerController.h"
#include "engine/scene/ComponentTable.h"
#include "names/AssetNames.h"
#include "names/BattlePositions.h"
#include "names/UnitClass.h"
#include "services/ExtensionHelper.h"

using engine::Vec2;
using engine::Vec3;

static constexpr float kDepthPerHeight = 0.1f;

void ClientSoldier::created() {
    VornGameObject::created();
    _SkeletonAnimation = object().find<engine::Skeleton>();
    subscribe();
    HealthDisplayController = HealthDisplayPrefabs->spawn(&skeleton().object()).component<HealthDisplay>();
    HealthDisplayController->object().setLocalPosition({0, row().BarY, 0});
    constexpr float kTall = 1.2f, kWideBar = 52;
    if (row().FeetSpeed > 0 && row().BarY > kTall) HealthDisplayController->SetWidth(kWideBar);
}

const UnitClass& ClientSoldier::row() const { return unitClass(JobClass); }

void ClientSoldier::Initialize(const Ser_Soldier& design, ClientTeamSoldier& team, int layer) {
    _TeamController = &team;
    object().setLayer(layer);
    ClientID = design.ClientID;
    KingdomID = design.KingdomID;
    TeamID = design.TeamID;
    SoldierID = design.SoldierID;
    Race = row().Race;
    Design_Data = design;
    SoldierType = design.SoldierType;
    _BuffedList.clear();
    object().setLocalPosition({design.PositionX, design.PositionY, design.PositionZ});
    face(isHome() ? 1.0f : -1.0f);

    _AttackSpeed = _TimeToAttack = design.Attack_Speed;  // the first attack is ready at once
    _Speed = design.Speed;
    _SpeedScale = _AttackTimeScale = 1;
    _CurrentHp = _MaxHp = design.Hp;
    _DistanceAllowFirstAttack = 0;
    _EnemyTarget.reset();
    State = SOLDIER_STATE::STAND;
    InitializeHealthDisplay();
    skeleton().rim = sideColor(isHome());
    SetPlayAnimation(SOLDIER_ANIMATION_NAME::STAND, true);
    _TargetPosition = object().position();
    _LastPlace = _TargetPosition.xy();
    _StandsFor = 1;
}

void ClientSoldier::InitializeHealthDisplay() { HealthDisplayController->Initialize(isHome()); }

void ClientSoldier::UpdateSoldier(float updateTime) {
    if (!_IsStunning && State != SOLDIER_STATE::DEPLOY && State != SOLDIER_STATE::ATTACK)
        _TimeToAttack = std::min(_AttackSpeed, _TimeToAttack + _AttackTimeScale * updateTime);
    switch (State) {
        case SOLDIER_STATE::MARCHING:
            UpdateSoldierMarching(updateTime);
            animateWay(updateTime);
            _DistanceAllowFirstAttack += _Speed * updateTime;
            break;
        case SOLDIER_STATE::FIND:
            if (_IsStunning) break;
            UpdateSoldierFind(updateTime);
            animateWay(updateTime);
            _DistanceAllowFirstAttack += _Speed * updateTime;
            break;
        case SOLDIER_STATE::ATTACK:
            takeAttackPlace(updateTime);
            if (!_IsStunning) UpdateSoldierAttack(updateTime);
            break;
        default: break;
    }
    if (_IsStunning && _Rope) _Rope->UpdateMagicRope();
    UpdateWaterStepFoot();
}

// The team's object carries its units.
void ClientSoldier::UpdateSoldierMarching(float) {
    float x = _TeamController->Direction().x;
    if (x == 0) return;
    face(x);
    SetZLayerForSoldier();
}

void ClientSoldier::UpdateSoldierFind(float updateTime) {
    Vec2 goal = _TargetPosition.xy(), here = object().position().xy();
    if (IClientBattleObject* target = _EnemyTarget.get(); target && !target->IBattleObjectIsDead())
        goal = target->GetTransform().position().xy() + _EnemyOffsetPosition;
    Vec3 next = stepToward(here, goal, _Speed * updateTime);
    if (next.xy() != here) face(_DirectionToTarget.x);
    object().setPosition({next.x, next.y, object().position().z});
    SetZLayerForSoldier();
}

void ClientSoldier::UpdateSoldierAttack(float updateTime) {
    faceTarget();  // which may pass by
    _TimeToAttack += _AttackTimeScale * updateTime;
    if (_TimeToAttack < _AttackSpeed || _IsAttackOnce) return;
    _IsAttackOnce = true;
    Attack();
}

// Whoever gets on runs, and whoever has come to a halt stands, whatever made him move. Other animations play out first.
void ClientSoldier::animateWay(float updateTime) {
    constexpr float kHalt = 0.1f;  // seconds: a single frame without a step is none
    Vec2 here = object().position().xy();
    _StandsFor = here == _LastPlace ? _StandsFor + updateTime : 0;
    _LastPlace = here;
    const engine::SkeletonEntryPtr& entry = skeleton().current();
    bool isRunning = CheckIsPlayingAnimation(SOLDIER_ANIMATION_NAME::RUN);
    if (!entry || (!entry->isEnded && !isRunning && !CheckIsPlayingAnimation(SOLDIER_ANIMATION_NAME::STAND))) return;
    if (_StandsFor == 0)
        SetPlayAnimation(SOLDIER_ANIMATION_NAME::RUN, true);
    else if (_StandsFor > kHalt && (isRunning || entry->isEnded))
        SetPlayAnimation(SOLDIER_ANIMATION_NAME::STAND, true);
}

// Host and view may be a little apart when a fight begins: the unit slides to its place, and only in x and y.
void ClientSoldier::takeAttackPlace(float updateTime) {
    if (_UntilAttackPlace <= 0) return;
    Vec3 here = object().position(), place = lerp(here, _AttackPlace, updateTime / _UntilAttackPlace);
    object().setPosition({place.x, place.y, here.z});
    _UntilAttackPlace -= updateTime;
    SetZLayerForSoldier();
}

// Whose way or enemy is almost straight above or below him looks where he looked: he would turn to and fro.
void ClientSoldier::face(float directionX) {
    constexpr float kClear = 0.2f;
    if (std::abs(directionX) < kClear) return;
    ExtensionHelper::FlipFollowClientDirection(object(), directionX,
                                               GameManagerController::Instance->GetFlipFromWorld());
    placeBody();
}

void ClientSoldier::SetAside(Vec2 way) {
    if (way.x == aside_.x && way.y == aside_.y) return;
    aside_ = way;
    placeBody();
}

// Aside is the player's view of it, whichever way the unit looks.
// While it waits to drop in, everybody else stands in front of it.
void ClientSoldier::placeBody() {
    constexpr float kWaitingZ = 0.88f;
    Vec3 place = object().position() + Vec3(aside_, aside_.y * kDepthPerHeight);
    if (skeleton().fillPhase == kWaitingFill) place.z = kWaitingZ;
    Body->setPosition(place);
}

void ClientSoldier::faceTarget() {
    if (IClientBattleObject* target = _EnemyTarget.get()) face(target->GetShownPlace().x - GetShownPlace().x);
}

void ClientSoldier::SetZLayerForSoldier() {
    if (JobClass == SOLDIER_CLASS::BOW_MAN) return;  // stands on the wall
    object().setZ((object().position().y + 5) * kDepthPerHeight +
                  (isFlying() ? PRE_DEFINE_POSITION::AIR_SOLDIER_OFFSET : 0));
}

Vec3 ClientSoldier::GetModelCenterPos() const { return GetShownPlace() + Vec3{0, Design_Data.BoundRange}; }

Vec3 ClientSoldier::launchPlace() const { return bonePlace("launch"); }

Vec3 ClientSoldier::bonePlace(std::string_view bone) const {
    int number = skeleton().bone(bone);
    return number < 0 ? GetModelCenterPos() : skeleton().object().toWorld(skeleton().bonePlace(number));
}

Vec2 ClientSoldier::bodyPlace() const {
    int body = skeleton().bone(SPINE_BONE_NAME::SOLDIER_HIP_BONE_NAME);
    return body < 0 ? Vec2{0, Design_Data.BoundRange} : skeleton().bonePlace(body);
}

ClientSoldier* ClientSoldier::targetUnit() const { return dynamic_cast<ClientSoldier*>(_EnemyTarget.get()); }

bool ClientSoldier::isHome() const { return GameManagerController::Instance->GetIsHome(ClientID); }

void ClientSoldier::DestroySoldier() {
    if (object().isDying()) return;
    Reset();
    PoolingSystemHelper::ReturnToPool(object());
}

// Nothing of this life may show in the next one.
void ClientSoldier::Reset() {
    giveBackEffects();
    _TeamController = nullptr;
    _EnemyTarget.reset();
    _IsStunning = _IsAttackOnce = false;
    _UntilAttackPlace = 0;
    skeleton().fillPhase = 0;
    skeleton().timeScale = 1;
    skeleton().setColor({});
    skeleton().clear();
    HealthDisplayController->Reset();
    object().setLocalScale(1);
    engine::tween::cancel(*Body);
    Body->setLocalScale(1);
    SetAside({});
}

COMPONENT(ClientSoldier) {
    NEEDS(Body);
    TAKES(JobClass, HealthDisplayPrefabs);
}
