/*
 * Shows a side's castle with the queen on it: hits make it flash, low hit points set it on fire, a
 * new level changes look, sound and music, and its fall leaves a ruin. Injure and Upgrade let
 * ClientPillar change the hit points first and then draw from the result. Hits and the fall are
 * passed on to the queen and, through the kingdom, to the cannon. Initialize has to run before
 * these, as it spawns the hit point display.
 */
#include "battle/client/ClientCannon.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientQueen.h"
#include "battle/client/HealthDisplay.h"
#include "battle/client/HitFlash.h"
#include "battle/client/LevelUpLooks.h"
#include "battle/client/PillarDamageEffectController.h"
#include "battle/client/Shake.h"
#include "battle/session/GameManagerController.h"
#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "engine/templates/Template.h"
#include "names/AnimationNames.h"
#include "names/AssetNames.h"
#include "services/AudioController.h"

namespace {

bool isLesson() { return GameManagerController::Instance->kind().isLesson(); }

// The music rises with the castles. In the tutorial it follows whichever changed last.
void playMusic(int level) {
    constexpr float kFade = 3;
    AudioController& audio = AudioController::get();
    if (level > 1 && !isLesson())
        audio.PlayInGameLevelMusic(level);
    else
        audio.PlayMusic(AudioController::GetInGameLevelAudioClip(level), true, kFade, kFade);
}

void playLevelUpSound(bool isHome, int level) {
    // The tutorial's first upgrade is silent.
    if (isHome && level == 2 && isLesson()) return;
    AudioController::get().PlaySound(isHome ? AudioClipDefines::EFFECT_UPGRADE
                                            : AudioClipDefines::EFFECT_ENEMY_UPGRADE);
}

}  // namespace

void ClientCastle::Initialize(const Ser_Pillar& pillarData, int layer) {
    ClientPillar::Initialize(pillarData, layer);
    const engine::Vec3 place = object().position();
    // A y of -2 gives a depth of 0.3 and a y of 1 gives 0.6, in place of the record's z.
    object().setZ((place.y + 5) / 10);  // among the units, the lower ones in front
    const float size = 2 * pillarData.BoundRange;
    // A BoundRange of 1.5 makes a square of 3 by 3. It is worked out once, from the position that
    // the base class has just set.
    boundBox_ = engine::Rect::around((place + GetBoundOffset()).xy(), {size, size});

    if (const auto health = engine::load<engine::Template>("Prefabs/HealthTextDisplay"))
        HealthDisplayController = health->spawn(HealthPlace).component<HealthTextDisplay>();
    if (HealthDisplayController) HealthDisplayController->Initialize(isHome(), MaxHp);
    LevelUpLooks::dressDebris(BreakEff->object(), isHome());
    Body->set(PILLAR_ANIMATION_NAME::STAND, true);
}

void ClientCastle::RefreshSpinePillar(MINI_MAP land) {
    ClientPillar::RefreshSpinePillar(land);
    Queen->RefreshSpineQueen(isHome(), land);
}

void ClientCastle::showLevel(int level, bool isAnim) {
    LevelUpLooks::change(*Body, LevelUpLooks::GetCastlePath(isHome(), level, land_), isAnim);
    // Set-up comes through here with level 1, so this check keeps the start of a battle free of
    // the upgrade sound.
    if (level > 1) playLevelUpSound(isHome(), level);
    playMusic(level);
}

void ClientCastle::Injure(int attackPower, int currentHp, int maxHp, SOLDIER_RACE enemyRace, SOLDIER_CLASS enemyClass) {
    ClientPillar::Injure(attackPower, currentHp, maxHp, enemyRace, enemyClass);
    flashHit(*Body, isHome());
    flashHit(Queen->skeleton(), isHome());
    // There is no kingdom outside a battle, and the reference to the cannon empties once that is
    // destroyed.
    if (kingdom() && kingdom()->Cannon) kingdom()->Cannon->PlayInjureAnimation();
    if (HealthDisplayController) HealthDisplayController->UpdateHealthCoreByTween(_CurrentHp, MaxHp, true);
    // If the design gives 0.25 and MaxHp is 1000, the fire shows below 250, not at 250 itself.
    // MaxHp grows with the level, and the limit with it.
    const float fire = static_cast<float>(MaxHp) * DesignHelper::GetDesignHpPercentCastleDisplayFire();
    if (static_cast<float>(_CurrentHp) < fire) PillarDamageEffect->ShowDamageEffect(false, true);
}

void ClientCastle::Upgrade(int level) {
    ClientPillar::Upgrade(level);
    LevelUpEff->restart();
    Queen->PlayWinAnimation(false);
    showLevel(level, true);
    if (HealthDisplayController) HealthDisplayController->Upgrade(_CurrentHp);
}

int ClientCastle::maxHpOfLevel(int level) const { return DesignHelper::GetDesignPillarMain(level).MainBaseHP; }

// What is left stands there when the dust has settled.
void ClientCastle::showRuin(float fall) {
    constexpr float kAppears = 0.25f;
    // Taken from the look worn at the moment of the fall, so the ruin matches the castle that
    // stood there.
    Ruin->sprite = Body->look()->find("ruin");
    // With a fall of 1.2 the fade waits 0.95 and ends just as the roof lies on the ground; only
    // then does the smoke start.
    engine::tween::fade(object(), *Ruin, 1, kAppears).delay(fall - kAppears).then([this] { RuinSmoke->play(); });
}

// Cannon and queen vanish in the dust of the fall.
void ClientCastle::Death() {
    constexpr float kFall = 1.2f;  // seconds until the main roof lies on the ground
    AudioController::get().PlaySound(AudioClipDefines::EFFECT_DESTROY_TOWER);
    Queen->PlayDeathAnimation();
    Queen->skeleton().setColor({1, 1, 1, 0});
    if (kingdom() && kingdom()->Cannon) kingdom()->Cannon->SetDeathState();
    if (HealthDisplayController) HealthDisplayController->UpdateHealthCoreByTween(0, MaxHp, true);
    PillarDamageEffect->StopDamageEffect();
    BreakEff->restart();
    shakeField(1);
    Body->setToSetupPose();
    Body->set(PILLAR_ANIMATION_NAME::BREAK, false);
    engine::tween::color(object(), *Body, CUSTOME_COLOR::WallBreak, kFall);
    showRuin(kFall);
}

// HealthDisplayController is not listed: Initialize spawns it, and it stays null if its template
// does not load, which each use checks.
COMPONENT(ClientCastle) {
    EXTENDS(ClientPillar);
    NEEDS(Body, Ruin, RuinSmoke, Queen, HealthPlace, PillarDamageEffect, LevelUpEff, BreakEff);
}
