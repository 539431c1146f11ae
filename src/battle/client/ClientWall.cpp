/*
 * Shows a wall with its gate, two columns and the marks of damage. Initialize must run first,
 * since it hooks up the callback by which the gate reports that an animation has ended. After
 * that, UpdatePillar looks for units near the gate and starts opening or closing it, and the
 * callback settles gateState_. Hits bring smoke and then fire by the share of hit points left, and
 * Death stops these and breaks gate and columns.
 */
#include "battle/client/ClientBowman.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/FieldController.h"
#include "battle/client/HitFlash.h"
#include "battle/client/LevelUpLooks.h"
#include "battle/client/PillarDamageEffectController.h"
#include "battle/client/Shake.h"
#include "battle/session/GameManagerController.h"
#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "names/AnimationNames.h"
#include "services/AudioController.h"

using engine::Vec2;
using engine::Vec3;

void ClientWall::Initialize(const Ser_Pillar& pillarData, int layer) {
    ClientPillar::Initialize(pillarData, layer);
    LevelUpLooks::change(*Gate, isHome() ? "Spines/Wall/Gate/Blue" : "Spines/Wall/Gate/Red", false);
    for (engine::ParticleSystem* pieces : BreakEff) LevelUpLooks::dressDebris(pieces->object(), isHome());
    gateState_ = GATE_STATE::CLOSE;
    // This is what leads out of ANIMATING. The names are checked because the standing and breaking
    // animations end on the same skeleton and must not change the state.
    Gate->onEnd(*this, [this](const engine::SkeletonEntryPtr& entry, bool) {
        if (entry->name == GATE_ANIMATION_NAME::OPEN) gateState_ = GATE_STATE::OPEN;
        if (entry->name == GATE_ANIMATION_NAME::CLOSE) gateState_ = GATE_STATE::CLOSE;
    });
    Gate->set(GATE_ANIMATION_NAME::STAND, false);
    for (engine::Skeleton* column : {UpColumn, DownColumn}) column->set(COLUMN_ANIMATION_NAME::UP_STAND, false);
}

void ClientWall::showLevel(int level, bool isAnim) {
    const std::string path = LevelUpLooks::GetWallPath(isHome(), level, land_);
    for (engine::Skeleton* column : {UpColumn, DownColumn}) LevelUpLooks::change(*column, path, isAnim);
}

// ---- gate ----

void ClientWall::UpdatePillar(float) {
    if (State == PILLAR_STATE::DEATH) return;
    // ANIMATING matches neither line, so a gate in motion finishes before it can turn round. The
    // two tests differ on purpose: a unit that has walked through no longer counts for opening but
    // still keeps the gate from closing on it.
    if (gateState_ == GATE_STATE::CLOSE && hasUnitAtGate(true)) OpenGate();
    if (gateState_ == GATE_STATE::OPEN && !hasUnitAtGate(false)) CloseGate();
}

// Only a ground unit that comes from the castle opens it; any unit on the move keeps it open.
bool ClientWall::hasUnitAtGate(bool isToOpen) const {
    constexpr float kReach = 0.75f;
    const ClientKingdom* side = kingdom();
    if (!side) return false;
    const Vec3 place = object().position();
    for (const ClientTeamSoldier* team : side->Army) {
        // Archers on the wall would otherwise be in reach all the time, and teams that deploy or
        // stand are not on their way through.
        if (team->TeamBestJob == SOLDIER_CLASS::BOW_MAN || team->State == TEAM_STATE::DEPLOY ||
            team->State == TEAM_STATE::STAND)
            continue;
        for (const ClientSoldier* soldier : team->Soldiers) {
            // The reach is a square, and a distance of exactly 0.75 is outside. The sign of way.x
            // tells the side: for a home wall at x 5, a unit at 4.5 gives 0.5 and is behind it; a
            // unit at 5.5 gives -0.5 and has passed.
            const Vec3 way = place - soldier->object().position();
            if (std::abs(way.x) >= kReach || std::abs(way.y) >= kReach) continue;
            const bool isBehind = isHome() ? way.x > 0 : way.x < 0;
            if (!isToOpen || (isBehind && !soldier->isFlying())) return true;
        }
    }
    return false;
}

void ClientWall::OpenGate() {
    gateState_ = GATE_STATE::ANIMATING;
    Gate->set(GATE_ANIMATION_NAME::OPEN, false);
}

void ClientWall::CloseGate() {
    gateState_ = GATE_STATE::ANIMATING;
    Gate->set(GATE_ANIMATION_NAME::CLOSE, false);
}

void ClientWall::ShakeGate(float strength) {
    constexpr float kStep = 0.01f;
    constexpr Vec2 kWay[] = {{-0.035f, 0.03f}, {-0.05f, -0.025f}, {0.025f, 0.026f}, {-0.05f, -0.019f}, {0.04f, 0.012f}};
    // While a shake still runs a new one is dropped, so quick hits do not pile up and push the
    // gate off its place.
    if (!shake_ || shake_->isOver()) shake_ = shake(Gate->object(), kWay, strength, kStep);
}

// ---- damage ----

void ClientWall::Injure(int attackPower, int currentHp, int maxHp, SOLDIER_RACE enemyRace, SOLDIER_CLASS enemyClass) {
    ClientPillar::Injure(attackPower, currentHp, maxHp, enemyRace, enemyClass);
    for (engine::Skeleton* part : {Gate, UpColumn, DownColumn}) flashHit(*part, isHome());
    if (FieldController::Instance) FieldController::Instance->FlashFence(isHome());

    // Read from the wall's own figures, not from the arguments. If fire were set at 0.3 and smoke
    // at 0.6, then 500 of 1000 would smoke, 200 would burn and 600 would show nothing.
    const float share = static_cast<float>(_CurrentHp) / static_cast<float>(MaxHp);
    const bool isBurning = share < DesignHelper::GetDesignHpPercentWallDisplayFire();
    if (!isBurning && share >= DesignHelper::GetDesignHpPercentWallDisplaySmoke()) return;
    PillarDamageEffect->ShowDamageEffect(true, false);
    if (!GameManagerController::Instance->IsCompleteBattle)  // whose end has silenced all fires
        AudioController::get().PlayCastleBreakFireLoopSound(isBurning ? 2 : 1);
    // Smoke ends here; the fence takes damage only from fire.
    if (!isBurning || !FieldController::Instance) return;
    FieldController::Instance->PlayFenceDamageEffect(isHome());
    FieldController::Instance->SetFenceColorBreak(isHome(), false);
}

void ClientWall::Upgrade(int level) {
    ClientPillar::Upgrade(level);
    for (engine::ParticleSystem* light : LevelUpEff) light->restart();
    showLevel(level, true);
    if (!kingdom()) return;
    // The first archer on the wall shows the wall's hit points, so it is told the figure that
    // holds after the upgrade above. A first unit that is no ClientBowman is passed over.
    for (const ClientTeamSoldier* team : kingdom()->Army)
        if (team->TeamBestJob == SOLDIER_CLASS::BOW_MAN && !team->Soldiers.empty())
            if (auto* archer = dynamic_cast<ClientBowman*>(team->Soldiers[0])) archer->UpgradeHpText(_CurrentHp);
}

int ClientWall::maxHpOfLevel(int level) const { return DesignHelper::GetDesignPillarWall(level).TowerHP; }

void ClientWall::Death() {
    for (engine::SpriteRenderer* ash : {AshUp, AshBottom}) ash->setColor({1, 1, 1, 1});
    AudioController::get().PlaySound(AudioClipDefines::EFFECT_DESTROY_TOWER);
    for (engine::ParticleSystem* explosion : BreakEff) explosion->restart();
    shakeField(0.7f);
    // The smoke or fire of a damaged wall is stopped before the effect of its fall begins.
    PillarDamageEffect->StopDamageEffect();
    if (FieldController::Instance) FieldController::Instance->SetFenceColorBreak(isHome(), true);
    BreakingPillarDamageEffect->ShowDamageEffect(false, false);

    // The gate may have been caught half open, so its pose is reset before the break plays. That
    // animation's end leaves gateState_ alone, and UpdatePillar does nothing more once State is
    // DEATH.
    Gate->setToSetupPose();
    Gate->set(GATE_ANIMATION_NAME::BREAK, false);
    constexpr float kStand = 1, kFade = 0.2f;  // seconds until the columns are gone
    for (engine::Skeleton* column : {UpColumn, DownColumn}) {
        column->setToSetupPose();
        column->set(COLUMN_ANIMATION_NAME::UP_BREAK, false);
        // The broken columns stand for 1 second and then fade for 0.2, so they are gone after 1.2.
        // The gate is not faded.
        engine::tween::fade(column->object(), *column, 0, kFade).delay(kStand);
    }
}

COMPONENT(ClientWall) {
    EXTENDS(ClientPillar);
    NEEDS(Gate, UpColumn, DownColumn, PillarDamageEffect, BreakingPillarDamageEffect, LevelUpEff, BreakEff, AshUp,
          AshBottom);
}
