/*
 * Plays a castle's cannon in rounds timed on this device: wait, shooting animation, ball, end. The
 * host's commands only switch State and the target; UpdateCannon moves the clock while State is
 * ATTACK, and Fire sends a ball to where the target is shown at that moment. Initialize must come
 * first, since it loads the times and hooks the end of the collapse animation, which destroys the
 * object.
 */
#include "battle/client/ClientCannon.h"

#include "battle/client/ClientSoldier.h"
#include "battle/client/FlyingShot.h"
#include "battle/client/HitFlash.h"
#include "battle/client/LevelUpLooks.h"
#include "battle/client/PoolingSystemHelper.h"
#include "battle/session/GameManagerController.h"
#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"

using engine::Vec3;

namespace {
// Barrel and carriage, and the wheels: two figures that move together.
struct Motion {
    std::string_view body, wheels;
};
constexpr Motion kStand{"anim_stand_cannon_body", "anim_stand_wheel"}, kShoot{"anim_shoot_3", "anim_wheel"},
    kLose{"anim_lose_cannon_body", "anim_lose_wheel"};
}  // namespace

void ClientCannon::Initialize(const std::string& clientID, Vec3 place, const Ser_Pillar& castle) {
    ClientID = clientID;
    Damage = castle.AttackPower;
    AttackSpeed = castle.AttackSpeed;
    MaxTimeAttack = castle.AttackTime;
    TimeAttackDealDamage = castle.AttackDealDamageTime;
    State = CANNON_STATE::STOP;
    _TimeToAttack = AttackSpeed;  // shoots at its first target at once
    _IsAttackOnce = _IsShooted = false;
    object().setPosition(place);
    if (place.x > 0) object().setLocalScale({-1, 1, 1});  // its picture looks to the right
    play(kStand.body, kStand.wheels, true);
    // Other animations end as well, the shot for one, so the name is checked before the object is
    // destroyed.
    Body->onEnd(*this, [this](const engine::SkeletonEntryPtr& entry, bool) {
        constexpr float kGone = 0.1f;
        if (entry->name == kLose.body) DestroyVornGameObject(kGone);
    });
}

void ClientCannon::Upgrade(int level) {
    const Ser_Pillar castle = DesignHelper::GetDesignPillarMain(level);
    Damage = castle.AttackPower;
    AttackSpeed = castle.AttackSpeed;
    for (engine::Skeleton* part : {Body, Wheels}) LevelUpLooks::change(*part, LevelUpLooks::GetCannonPath(level), true);
}

void ClientCannon::play(std::string_view body, std::string_view wheels, bool isLoop) {
    for (engine::Skeleton* part : {Body, Wheels}) {
        part->setToSetupPose();
        part->set(part == Body ? body : wheels, isLoop);
    }
}

void ClientCannon::SetFindingState() {
    // Clock and flags stay as they are: a round broken off after its animation began goes on with
    // the next target, without a new animation.
    _EnemyTarget.reset();
    State = CANNON_STATE::FINDING;
}

void ClientCannon::SetAttackState(IClientBattleObject& target) {
    _EnemyTarget = target;
    State = CANNON_STATE::ATTACK;
}

void ClientCannon::SetDeathState() {
    State = CANNON_STATE::DEATH;
    // Both parts turn invisible below, yet the animation must still run, because its end is what
    // destroys the cannon.
    play(kLose.body, kLose.wheels, false);
    for (engine::Skeleton* part : {Body, Wheels}) {
        engine::tween::cancel(part->object());  // a new look would fade in
        part->setColor({1, 1, 1, 0});
    }
}

void ClientCannon::PlayInjureAnimation() {
    const bool isHome = GameManagerController::Instance->GetIsHome(ClientID);
    for (engine::Skeleton* part : {Body, Wheels}) flashHit(*part, isHome);
}

// One thing a frame, in the order of a round.
void ClientCannon::UpdateCannon(float updateTime) {
    if (State != CANNON_STATE::ATTACK) return;
    _TimeToAttack += updateTime;
    // With AttackSpeed 2, TimeAttackDealDamage 0.5 and MaxTimeAttack 1, the animation starts at 2,
    // the ball leaves at 2.5 and the clock returns to 0 at 3. A long frame can delay a step but
    // skips none.
    const float time = _TimeToAttack - AttackSpeed;
    if (time < 0) return;
    if (!_IsAttackOnce) {
        _IsAttackOnce = true;
        play(kShoot.body, kShoot.wheels, false);
    } else if (time >= TimeAttackDealDamage && !_IsShooted) {
        _IsShooted = true;
        Fire();
    } else if (time >= MaxTimeAttack) {
        _IsAttackOnce = _IsShooted = false;
        _TimeToAttack = 0;
    }
}

void ClientCannon::Fire() {
    constexpr float kShort = 1.35f;  // so near nobody sees the ball
    constexpr float kHigh = 1;       // so high it flies straight
    constexpr float kBesideTime = 0.2f, kArcTime = 0.4f, kStraightTime = 0.35f;
    constexpr float kFlying = 0.88f;  // height of flying units above their place
    IClientBattleObject* target = _EnemyTarget.get();
    if (!target) return;  // gone since the host said so

    const Vec3 place = target->GetShownPlace();
    const bool isFar = std::abs(Body->object().position().x - place.x) > kShort, isHigh = place.y >= kHigh;
    const float size = target->GetBoundRange();
    engine::Random& random = world().cosmetic;
    // For a size of 0.5 the ball ends up to 0.5 to either side of the bounds' centre and 0.5 to 1
    // above it.
    Vec3 aim = place + target->GetBoundOffset() + Vec3(random.real(-size, size), random.real(size, 2 * size));
    const auto* unit = dynamic_cast<const ClientSoldier*>(target);
    if (unit && unit->isFlying()) aim.y += kFlying;

    FlyingShot::Flight flight;
    flight.From = Bulleye->object().position();
    flight.To = aim;
    // Height goes before distance: a high target takes 0.35 even when near, a low one 0.4 when far
    // and 0.2 when near. Only far, low targets get an arc; near ones hide the ball at any height.
    flight.Time = isHigh ? kStraightTime : isFar ? kArcTime : kBesideTime;
    flight.IsArc = isFar && !isHigh;
    flight.IsHidden = !isFar;
    FlyingShot::launch(POOLING_NAME::CANNON_BALL, flight);
    Bulleye->restart();
}

COMPONENT(ClientCannon) { NEEDS(Body, Wheels, Bulleye); }
