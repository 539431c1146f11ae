/*
 * Shows an archer who stands on the wall and does not march: its marching and finding states both
 * play the standing animation. Its display carries the wall's hit points, which Injure and
 * UpgradeHpText pass on, so InitializeHealthDisplay has to run before either.
 */
#include "battle/client/ClientBowman.h"

#include "battle/client/HealthDisplay.h"
#include "engine/scene/ComponentTable.h"
#include "names/BattlePositions.h"

using engine::Vec3;

void ClientBowman::InitializeHealthDisplay() {
    // The controller must hold a HealthTextDisplay; for another kind the cast yields null.
    display_ = dynamic_cast<HealthTextDisplay*>(HealthDisplayController.get());
    display_->Initialize(isHome(), Design_Data.Hp);
}

// Each stands between a column of the wall and its battlement, the lower one before everything on the ground.
void ClientBowman::UpdateSoldier(float updateTime) {
    constexpr float kLower = 0.5f;  // between the heights of the two columns
    ClientSoldier::UpdateSoldier(updateTime);
    // Comes after the base's update, so that this depth prevails over one set there.
    object().setZ(object().position().y < kLower ? PRE_DEFINE_POSITION::BOW_MAN_DOWN_POS_Z
                                                 : PRE_DEFINE_POSITION::BOW_MAN_UP_POS_Z);
}

void ClientBowman::SetMarchingState() {
    State = SOLDIER_STATE::MARCHING;
    SetPlayAnimation(SOLDIER_ANIMATION_NAME::STAND, true);
}

void ClientBowman::SetFindState() {
    State = SOLDIER_STATE::FIND;
    SetPlayAnimation(SOLDIER_ANIMATION_NAME::STAND, true);
}

void ClientBowman::SetAttackState(IClientBattleObject& target, Vec3) {
    _EnemyTarget = target;
    State = SOLDIER_STATE::ATTACK;
    // An empty direction, since the archer shoots from its place and does not approach the target.
    _DirectionToTarget = {};
    faceTarget();
}

void ClientBowman::Injure(int wallHp, int wallMaxHp, bool isDisplay) {
    InjureAnimation();
    UpdateHealthCoreByTween(wallHp, wallMaxHp, isDisplay);
}

void ClientBowman::UpgradeHpText(int wallHp) { display_->Upgrade(wallHp); }

void ClientBowman::UpdateHealthCoreByTween(int currentHp, int maxHp, bool isDisplay) {
    display_->UpdateHealthCoreByTween(currentHp, maxHp, isDisplay);
}

// Up at flyers, down at what stands below, else straight on.
void ClientBowman::Attack() {
    constexpr float kSlope = 0.2f;
    std::string_view animation = SOLDIER_ANIMATION_NAME::ATTACK_1;
    // A target that is gone leaves the straight shot. Flying is tested before the slope; from
    // height 1, a walker at 0.7 is shot at downwards, one at 0.9 straight on.
    if (IClientBattleObject* target = _EnemyTarget.get()) {
        float down = object().position().y - target->GetTransform().position().y;
        if (targetUnit() && targetUnit()->isFlying())
            animation = SOLDIER_ANIMATION_NAME::ATTACK_2;
        else if (down > kSlope)
            animation = SOLDIER_ANIMATION_NAME::ATTACK_3;
    }
    SetPlayAnimation(animation, false);
}

COMPONENT(ClientBowman) { EXTENDS(ClientSoldier); }
