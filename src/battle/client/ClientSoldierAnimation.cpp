// How a unit's view moves, strikes, flashes and falls.
#include "battle/client/AimPoint.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/DruidMagicRope.h"
#include "battle/client/FlyingShot.h"
#include "battle/client/HealthDisplay.h"
#include "battle/client/HitFlash.h"
#include "battle/client/PoolingSystemHelper.h"
#include "battle/session/GameManagerController.h"
#include "engine/base/Text.h"
#include "engine/pictures/Figure.h"
#include "engine/scene/Resources.h"
#include "engine/templates/Template.h"
#include "names/AssetNames.h"
#include "names/BattlePositions.h"
#include "names/UnitClass.h"
#include "services/AudioController.h"
#include "services/ResourceManager.h"

using engine::Vec3;

namespace {

constexpr float kFlyerDepth = -5;  // of shots at flying units

bool isAttack(std::string_view animation) {
    return animation == SOLDIER_ANIMATION_NAME::ATTACK_1 || animation == SOLDIER_ANIMATION_NAME::ATTACK_2 ||
           animation == SOLDIER_ANIMATION_NAME::ATTACK_3;
}

}  // namespace

void ClientSoldier::subscribe() {
    skeleton().onEvent(
        *this, [this](const std::string& event, const engine::SkeletonEntryPtr& entry) { State_Event(event, entry); });
    skeleton().onComplete(*this, [this](const engine::SkeletonEntryPtr& entry) { State_Complete(entry); });
}

void ClientSoldier::SetPlayAnimation(std::string_view name, bool isLoop) {
    if (CheckIsPlayingAnimation(SOLDIER_ANIMATION_NAME::VICTORY)) return;
    if (name == SOLDIER_ANIMATION_NAME::RUN && CheckIsPlayingAnimation(name)) return;
    const engine::SkeletonEntryPtr entry = skeleton().set(name, isLoop);
    // The members of a team don't run in step.
    constexpr float kApart = 0.07f;  // seconds
    constexpr int kSteps = 4;
    if (name == SOLDIER_ANIMATION_NAME::RUN) entry->trackTime = kApart * static_cast<float>(SoldierID % kSteps);
    refreshTimeScale();
}

bool ClientSoldier::CheckIsPlayingAnimation(std::string_view name) const {
    const engine::SkeletonEntryPtr& entry = skeleton().current();
    return entry && entry->name == name;
}

void ClientSoldier::refreshTimeScale() {
    const engine::SkeletonEntryPtr& entry = skeleton().current();
    if (!entry) return;
    const bool isLesson = GameManagerController::Instance->kind().isLesson();  // it teaches no slowness
    if (isAttack(entry->name) && !isLesson)  // talents may make the blow itself faster
        entry->timeScale = _AttackTimeScale * row().AttackFrames / Design_Data.AttackFrames;
    if (entry->name != SOLDIER_ANIMATION_NAME::RUN) return;
    entry->timeScale = isLesson ? 1 : _SpeedScale;
    // The feet keep to the ground, as far as it still looks like running.
    constexpr float kSlowest = 0.6f, kFastest = 1.7f;
    if (row().FeetSpeed > 0) entry->timeScale *= std::clamp(Design_Data.Speed / row().FeetSpeed, kSlowest, kFastest);
}

void ClientSoldier::Attack() {
    bool isFirst = true;
    switch (row().Attack) {
        case ATTACK_RULE::RANDOM: isFirst = world().cosmetic.unit() < 0.5f; break;
        case ATTACK_RULE::SECOND: isFirst = false; break;
        case ATTACK_RULE::FLYER_FIRST: isFirst = !_EnemyTarget || (targetUnit() && targetUnit()->isFlying()); break;
        case ATTACK_RULE::RUN_FIRST: isFirst = hasCharge(); break;
        case ATTACK_RULE::RUN_SECOND: isFirst = !hasCharge(); break;
        default: break;
    }
    SetPlayAnimation(isFirst ? SOLDIER_ANIMATION_NAME::ATTACK_1 : SOLDIER_ANIMATION_NAME::ATTACK_2, false);
    _DistanceAllowFirstAttack = 0;
}

bool ClientSoldier::hasCharge() const {
    constexpr float kWay = 0.3f;  // world units
    return _DistanceAllowFirstAttack >= kWay;
}

void ClientSoldier::State_Event(const std::string& event, const engine::SkeletonEntryPtr&) {
    if (event != EVENT_SPINE_ANIMATION_NAME::DEAL_DAMAGE) return;
    AudioController::get().PlaySoldierAtkSound(Race, JobClass);
    Shoot();
}

void ClientSoldier::Shoot(float durationScale) {
    IClientBattleObject* target = _EnemyTarget.get();
    if (!target) return;
    if (row().Shot.Name.empty() && isMeleeClass(JobClass))
        showBlow(*target);
    else
        shootAt(aim(*target), wayTo(*target), durationScale, false);
}

float ClientSoldier::wayTo(const IClientBattleObject& target) const {
    return distance(object().position().xy(), target.GetTransform().position().xy());
}

// Sparks fly where the weapon meets the body, on the side that is turned to the blow.
void ClientSoldier::showBlow(const IClientBattleObject& target) {
    constexpr float kBefore = 0.15f, kAbove = 0.12f;  // world units from where a shot would land
    const Vec3 there = aim(target);
    const float side = GetShownPlace().x < there.x ? -1.0f : 1.0f;
    FlyingShot::burst(POOLING_NAME::BLOW, there + Vec3{side * kBefore, kAbove});
    showSwing();
}

// The weapon, or the fist, leaves in the air where it came from: an arc around the shoulder, or a line.
void ClientSoldier::showSwing() {
    constexpr float kMoment = 0.1f, kThrust = 40;  // seconds; a blow that turns less than so many degrees
    constexpr float kOrdinaryHeight = 0.84f;
    const engine::Skeleton& figure = skeleton();
    const int arm = figure.bone("arm_front"), weapon = figure.bone("weapon"), striking = weapon < 0 ? arm : weapon;
    if (arm < 0) return;
    const float angle = figure.boneAngle(striking) + (weapon < 0 ? -90.0f : 90.0f);  // arms hang, weapons are upright
    const float turn = figure.boneTurn(striking, kMoment), size = row().BarY / kOrdinaryHeight;
    const float side = object().worldScale().x < 0 ? -1.0f : 1.0f;
    FlyingShot::burst(std::abs(turn) < kThrust ? POOLING_NAME::THRUST : POOLING_NAME::SWING, bonePlace("arm_front"),
                      side * angle, {side * size, turn > 0 ? -size : size, 1});
}

void ClientSoldier::ShotArrowToTargetPositions(Vec3 place) {
    constexpr float kHigher = 0.35f;
    const float way = distance(object().position().xy(), place.xy());
    if (targetUnit() && targetUnit()->JobClass == SOLDIER_CLASS::BALLOON) place.y += kHigher, place.z = kFlyerDepth;
    shootAt(place, way, 1, true);
}

Vec3 ClientSoldier::aim(const IClientBattleObject& target) const {
    return {aimPoint(target), targetUnit() && targetUnit()->isFlying() ? kFlyerDepth : 0};
}

void ClientSoldier::shootAt(Vec3 place, float way, float durationScale, bool isVolley) {
    const UnitShot& shot = row().Shot;
    if (shot.Name.empty()) return;
    constexpr float kTooShort = 0.1f;  // seconds: nobody could see it
    const bool isAtFlyer = targetUnit() && targetUnit()->isFlying();
    bool isNear = way<shot.Near, isFar = way> shot.Far;
    float time = isNear ? shot.NearTime : isFar ? shot.FarTime : shot.Time;
    FlyingShot::launch(
        shot.IsSided ? PoolingSystemHelper::GetPoolingString(shot.Name, isHome()) : std::string(shot.Name),
        {.From = launchPlace(),
         .To = place,
         .Time = time * durationScale,
         .IsArc = isFar && shot.IsFarArc,
         .IsHidden = !isAtFlyer && (time <= kTooShort || (isVolley && isNear)),
         .IsInAir = isAtFlyer,
         .Direction = object().worldScale().x < 0 ? -1 : 1});
}

void ClientSoldier::State_Complete(const engine::SkeletonEntryPtr& entry) {
    if (isAttack(entry->name) && Design_Data.Attack_Speed > 0) SetPlayAnimation(SOLDIER_ANIMATION_NAME::STAND, true);
    if (entry->name == row().Death || entry->name == SOLDIER_ANIMATION_NAME::DEATH) DestroySoldier();
}

void ClientSoldier::Victory() {
    SetPlayAnimation(SOLDIER_ANIMATION_NAME::VICTORY, true);
    HealthDisplayController->object().setActive(false);
}
void ClientSoldier::Lose() { SetPlayAnimation(SOLDIER_ANIMATION_NAME::DEATH, false); }

void ClientSoldier::OnDeath() {
    InjureAnimation();
    SetDeathAnimation();
    if (_Rope) _Rope->DieTieAnim();
    giveBack(BUFF_EFFECT_PREFAB_NAME::ATTACK_DOWN_DEBUFF_NAME);
}

void ClientSoldier::SetDeathAnimation() {
    // By its record: a rider who has lost his animal dies like a goblin on foot.
    AudioController::get().PlaySoldierDieSound(Race, Design_Data.JobClass);
    if (row().Death.empty()) return DestroySoldier();
    SetPlayAnimation(row().Death, false);
}

void ClientSoldier::InjureAnimation() {
    squash(*Body);
    flashHit(skeleton(), isHome());
}

// Half clear and in nothing but the colour of its side: it isn't there yet, but everybody sees who comes.
void ClientSoldier::ShowAsWaiting(bool isWaiting) {
    const bool wasWaiting = skeleton().fillPhase == kWaitingFill;
    if (isWaiting == wasWaiting) return;
    constexpr float kHalfClear = 0.65f;
    skeleton().fillColor = engine::Color::rgb(isHome() ? 0x1464ff : 0xf01c14);  // deep, as the land shines through
    skeleton().fillPhase = isWaiting ? kWaitingFill : 0;
    SetAlpha(isWaiting ? kHalfClear : 1);
    placeBody();
}

void ClientSoldier::showAgain() {
    ShowAsWaiting(false);
    if (skeleton().color().a < 1) skeleton().setColor(skeleton().color().withAlpha(1));
}

void ClientSoldier::ChangeSkin(SOLDIER_SKIN_TYPE skin) {
    std::string path = ResourceManager::GetSoldierSpineDataAssets(Race, JobClass, !isHome(), skin);
    auto figure = engine::share<engine::Figure>(path);
    if (!figure || figure->look == skeleton().look()) return;
    skeleton().swap(figure->data, figure->look);
    subscribe();
    SetPlayAnimation(SOLDIER_ANIMATION_NAME::STAND, true);
}

// The light from below when the kingdom reaches its next level.
void ClientSoldier::showLevelUp() {
    constexpr float kSeconds = 3, kInFront = -0.001f;
    auto light = engine::load<engine::Template>("Prefabs/Effects/Spines/LevelUpEffect");
    if (!light) return;
    engine::SceneObject& effect = light->spawn(&skeleton().object());
    effect.setName(std::string(kLevelUpEffect));
    effect.setLocalScale({row().GlowScaleX, row().GlowScaleY, 1});
    effect.setLocalPosition({0, row().GlowOffsetY, kInFront});
    effect.destroy(kSeconds);
}

// Water splashes around the feet while they wade through the river.
void ClientSoldier::UpdateWaterStepFoot() {
    if (isFlying()) return;
    float x = GetShownPlace().x;
    bool isWading = (State == SOLDIER_STATE::MARCHING || State == SOLDIER_STATE::FIND) &&
                    x >= PRE_DEFINE_POSITION::RIVER_MIN_X && x <= PRE_DEFINE_POSITION::RIVER_MAX_X;
    if (isWading && !_WaterFootStepEff) createWaterFootEffect();
    if (!_WaterFootStepEff) return;
    if (isWading)
        _WaterFootStepEff->play();
    else
        _WaterFootStepEff->stop();
}

void ClientSoldier::createWaterFootEffect() {
    constexpr float kBehind = 0.01f;
    int foot = skeleton().bone(SPINE_BONE_NAME::SOLDIER_WATER_FOOT_BONE);
    auto splash = engine::load<engine::Template>(GAME_PATH::WATER_FOOT_PREFAB_PATH);
    if (foot < 0 || !splash) return;
    engine::SceneObject& effect = splash->spawn(&skeleton().object());
    effect.setLocalPosition(Vec3(skeleton().boneLocalPlace(foot), kBehind));
    _WaterFootStepEff = effect.find<engine::ParticleSystem>();
}
