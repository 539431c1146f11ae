// How the units of a team come onto the field. BattlePace has settled when each of them starts to fall and when the
// host hears that all have landed; here it is shown.
#include <algorithm>

#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/IBattleScreen.h"
#include "battle/client/LevelUpLooks.h"
#include "battle/client/Shake.h"
#include "battle/session/GameManagerController.h"
#include "engine/pictures/SpriteRenderer.h"
#include "engine/scene/Resources.h"
#include "engine/templates/Template.h"
#include "names/AssetNames.h"
#include "names/UnitClass.h"
#include "services/AudioController.h"
#include "services/ExtensionHelper.h"

using engine::Ease;
using engine::SceneObject;
using engine::Vec3;
namespace tween = engine::tween;

namespace {

constexpr float kGroundZ = 0.9f;  // behind every unit

// Gives null when the template cannot be loaded; the callers then leave out that piece of the show
// and go on.
SceneObject* spawnAt(const char* path, Vec3 place) {
    const auto prefab = engine::load<engine::Template>(path);
    if (!prefab) return nullptr;
    SceneObject& object = prefab->spawn();
    object.setPosition(place);
    return &object;
}

void raiseDust(Vec3 place, float scale) {
    constexpr float kSettled = 2;  // seconds until nothing of it can be seen
    SceneObject* dust = spawnAt("Prefabs/Effects/Particle/smoke_hero_down", place);
    if (!dust) return;
    dust->setLocalScale(scale);
    dust->destroy(kSettled);
}

// Lets what a titan comes down in burn in the element of its land; everything else there has another drawing.
void dressMeteor(SceneObject& effect, MINI_MAP land) {
    // Takes the pointer by reference, so the part itself gets the new picture. "rock" in Iceberg
    // becomes "effects/meteor.iceberg/rock"; a part without a picture or with another name is not
    // touched.
    auto dress = [land](const engine::Sprite*& picture) {
        constexpr std::string_view kParts[] = {"rock", "crater", "fire", "blast"};
        if (picture && std::ranges::find(kParts, picture->name) != std::end(kParts))
            picture = LevelUpLooks::inLand("effects/meteor", picture->name, land);
    };
    for (auto* part : effect.findAll<engine::SpriteRenderer>()) dress(part->sprite);
    for (auto* part : effect.findAll<engine::ParticleSystem>()) dress(part->effect.sprite);
}

void play(std::string_view sound, float volume = 1) { AudioController::get().PlaySound(sound, volume); }

// A ring on the ground, and a heavy one makes it tremble. The first of a team is heard.
void showLanding(const ClientSoldier& soldier, Vec3 ground) {
    constexpr float kOver = 0.5f, kHeavy = 0.25f;
    // A bulk of 1 or more means full dust, full volume, a shake of strength 0.25 and a ring of one
    // and a half times the size. Lighter units raise half the dust, sound at 0.6 and shake
    // nothing.
    const bool isHeavy = unitClass(soldier.JobClass).Bulk >= 1;
    raiseDust(ground, isHeavy ? 1 : 0.5f);
    if (isHeavy) shakeField(kHeavy);
    if (soldier.SoldierID == 0) play(AudioClipDefines::EFFECT_TEAM_LANDS, isHeavy ? 1 : 0.6f);
    SceneObject* ring = spawnAt("Prefabs/Effects/LandingRing", ground);
    if (!ring) return;
    // The template must have its particle system on the root object, because the component is used
    // without a check.
    ring->component<engine::ParticleSystem>()->effect.color = sideColor(soldier.isHome());
    if (isHeavy) ring->setLocalScale(1.5f);
    ring->destroy(kOver);
}

}  // namespace

void ClientTeamSoldier::SetMarchingState() {
    hideClock(true);
    for (ClientSoldier* soldier : Soldiers) soldier->ShowAsWaiting(false);
    State = TEAM_STATE::MARCHING;
    TargetPosition = object().position();  // until the host gives it a target
    untilLanded_ = dropIn_.Landing;
    // Bowmen, and teams with no landing time left, are ready at once. For the others the order of
    // the tests counts: the bomb ship's minions are picked out before the general test for
    // minions. The four shows only move and reveal the units; none of them calls completeLanding.
    if (TeamBestJob == SOLDIER_CLASS::BOW_MAN || untilLanded_ <= 0)
        completeLanding();
    else if (TeamRace == SOLDIER_RACE::TITAN)
        fallAsMeteor();
    else if (TeamBestJob == SOLDIER_CLASS::BOMB_SHIP_MINION)
        burstFromShip();
    else if (unitClass(TeamBestJob).isMinion())
        riseFromGround();
    else
        dropFromSky();
}

// The other device may have reported it earlier: a unit that fights already goes on fighting.
void ClientTeamSoldier::completeLanding() {
    untilLanded_ = 0;
    for (ClientSoldier* soldier : Soldiers) {
        // Read before SetMarchingState so that it can be put back. A unit in FIND, ATTACK or DEATH
        // keeps that state, and any other goes on with what SetMarchingState gave it.
        SOLDIER_STATE state = soldier->State;
        soldier->SetMarchingState();
        if (state == SOLDIER_STATE::FIND || state == SOLDIER_STATE::ATTACK || state == SOLDIER_STATE::DEATH)
            soldier->State = state;
    }
    // Only the home side's own titan brings up the time of the next one.
    if (TeamRace == SOLDIER_RACE::TITAN && GameManagerController::Instance->GetIsHome(ClientID))
        IBattleScreen::current().DisplayNextTitanTime(true);
    IBattleTutorial* tutorial = GameManagerController::Instance->Tutorial_GC;
    // The tutorial hears of the home side's ground teams only. The test for an empty team has to
    // stand before Soldiers[0] is read.
    if (tutorial && TeamBestJob != SOLDIER_CLASS::BOW_MAN && GameManagerController::Instance->GetIsHome(ClientID) &&
        !Soldiers.empty() && Soldiers[0]->SoldierType != SOLDIER_TYPE::AIR)
        tutorial->onTeamLanded();
    if (TeamBestJob == SOLDIER_CLASS::TREANT) play(AudioClipDefines::EFFECT_SPAWN_TREANT);
}

void ClientTeamSoldier::dropFromSky() {
    constexpr float kHeight = 1.25f, kFall = 0.25f, kSettles = 0.2f;
    static constexpr Vec3 kStretched{0.9f, 1.14f, 1}, kFlattened{1.2f, 0.76f, 1};
    for (ClientSoldier* soldier : Soldiers) {
        SceneObject& unit = soldier->object();
        const bool isFlying = soldier->SoldierType == SOLDIER_TYPE::AIR;
        // The place to land on, read before the unit is lifted. From y = 0.3 it starts at 1.55 and
        // falls back to 0.3.
        const float y = unit.localPosition().y;
        const auto number = static_cast<std::size_t>(soldier->SoldierID);
        // A unit without an entry in the list falls at once. A negative number becomes a huge one
        // in the cast above and so ends here too.
        const float delay = number < dropIn_.UnitDelays.size() ? dropIn_.UnitDelays[number] : 0;
        soldier->SetZLayerForSoldier();
        ExtensionHelper::SetLocalPositionY(unit, y + kHeight);
        // Unseen while it hangs in the air waiting for its delay; onBegin shows it as the fall
        // starts.
        soldier->SetAlpha(0);
        tween::moveLocalY(unit, y, kFall)
            .delay(delay)
            .ease(Ease::OUT_CUBIC)
            .onBegin([soldier] {
                soldier->SetAlpha(1);
                soldier->Body->setLocalScale(kStretched);
            })
            .then([soldier, isFlying] {
                soldier->SetZLayerForSoldier();
                // Ground units spring back from a squashed shape and flying ones from the
                // stretched shape of the fall. Fliers touch no ground, so they also get no ring,
                // dust or tremble.
                tween::scale(*soldier->Body, {1, 1, 1}, kSettles)
                    .from(isFlying ? kStretched : kFlattened)
                    .ease(Ease::OUT_BACK);
                const Vec3 ground = soldier->GetShownPlace();
                if (!isFlying) showLanding(*soldier, {ground.x, ground.y, kGroundZ});
            });
    }
}

void ClientTeamSoldier::riseFromGround() {
    constexpr float kMoment = 0.05f;
    // The list of soldiers is read when the moment is over, not now, and the team must still exist
    // then.
    after(kMoment, [this] {
        for (ClientSoldier* soldier : Soldiers) {
            soldier->SetZLayerForSoldier();
            soldier->SetAlpha(1);
            soldier->GetSpineSkeleton().setToSetupPose();  // it must not glide down from where it stood unseen
            soldier->SetPlayAnimation(SOLDIER_ANIMATION_NAME::RAISE, false);
        }
    });
}

void ClientTeamSoldier::burstFromShip() {
    constexpr float kMoment = 0.02f, kFlight = 1, kGrowth = 0.25f, kTiny = 0.01f;
    // Shrunk before the pause, so that no body stands at full size in its final place before the
    // burst.
    for (ClientSoldier* soldier : Soldiers) soldier->Body->setLocalScale(kTiny);
    after(kMoment, [this] {
        for (ClientSoldier* soldier : Soldiers) {
            SceneObject& unit = soldier->object();
            soldier->SetZLayerForSoldier();
            soldier->SetAlpha(1);
            const Vec3 place = unit.localPosition();
            // All units start from the origin of their parent and keep only their own z. One that
            // belongs at (0.4, -0.2) starts at (0, 0) and gets there after a second, while its
            // body is full-grown after a quarter of that.
            unit.setLocalPosition({0, 0, place.z});
            tween::moveLocal(unit, place, kFlight).ease(Ease::OUT_EXPO);
            tween::scale(*soldier->Body, {1, 1, 1}, kGrowth).ease(Ease::OUT_EXPO);
        }
    });
}

// Several separate tweens make up this show, and kFall ties them together: shadow, meteor, crater
// and titan all meet at 1.3 seconds. A different time for one of them would pull the impact apart.
void ClientTeamSoldier::fallAsMeteor() {
    constexpr float kSky = 6, kFall = 1.3f, kImpactHeight = 0.12f, kAppear = 0.2f, kCraterStays = 2,
                    kCraterFades = 0.5f;
    if (Soldiers.empty()) return;
    ClientSoldier* titan = Soldiers[0];
    titan->SetZLayerForSoldier();
    titan->SetAlpha(0);
    // The titan stands in its place from the beginning, but invisible, and fades in only when the
    // meteor has struck.
    tween::wait(titan->object(), kFall).then([titan] {
        tween::fade(titan->object(), titan->GetSpineSkeleton(), 1, kAppear);
    });

    const Vec3 ground = titan->object().position();
    const BattleSide* side = GameManagerController::Instance->Sides.find(ClientID);
    // A side that cannot be found gets the meteor of HOLLY.
    const MINI_MAP land = side ? side->MiniMap : MINI_MAP::HOLLY;
    if (SceneObject* shadow = spawnAt("Prefabs/Effects/TitanShadow", {ground.x, ground.y, kGroundZ})) {
        // The shadow grows from a fifth of its size to the full one as the meteor nears, and is
        // removed at the impact.
        tween::scale(*shadow, {1, 1, 1}, kFall).from(Vec3{0.2f, 0.2f, 1});
        shadow->destroy(kFall);
    }
    if (SceneObject* meteor = spawnAt("Prefabs/Effects/TitanMeteor", {ground.x, kSky, ground.z})) {
        dressMeteor(*meteor, land);
        // Falls faster and faster and stops 0.12 above the ground point. What follows in the
        // callback happens at the moment of impact.
        tween::moveY(*meteor, ground.y + kImpactHeight, kFall).ease(Ease::IN_CUBIC).then([meteor] {
            shakeField(0.8f);
            play(AudioClipDefines::EFFECT_TITAN_LANDS);
            if (auto trail = meteor->find<engine::ParticleSystem>()) trail->stop();
            // Only the rock vanishes at once. The object stays for another second, so that trail
            // particles already in the air can die out.
            if (auto rock = meteor->find<engine::SpriteRenderer>()) rock->setColor({1, 1, 1, 0});
            meteor->destroy(1);
        });
    }
    SceneObject* crater = spawnAt("Prefabs/Effects/TitanMeteorExplosion", {ground.x, ground.y, kGroundZ});
    if (!crater) return;
    dressMeteor(*crater, land);
    // Made and dressed before the fall but switched off, so that at the impact it only has to be
    // shown.
    crater->setActive(false);
    tween::wait(*crater, kFall).then([crater] {
        crater->setActive(true);
        if (auto picture = crater->find<engine::SpriteRenderer>())
            tween::fade(*crater, *picture, 0, kCraterFades).delay(kCraterStays);
        // The sum of the wait and the fade, 2.5 seconds after the impact, so the picture has just
        // faded out when the object goes.
        crater->destroy(kCraterStays + kCraterFades);
    });
}
