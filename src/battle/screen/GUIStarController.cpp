/*
 * Shows the stars of both sides and plays the way of a star that has been won. The two public play
 * methods only pick the panel, the large star, its place and the glow; PlayGetStarAnim does the
 * rest for all four stars. It lends the large star out of its panel for the flight, lights the
 * separate picture at the place, and then puts the large one back, clear, for another use. Reset
 * gives the empty state, which created also starts from.
 */
#include "battle/screen/GUIStarController.h"

#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"
#include "engine/templates/Template.h"
#include "services/PlayerText.h"

using namespace engine;

namespace {
// Both are white and differ in alpha alone, so a tween between them fades without a change of
// tint.
constexpr Color kWhite{1, 1, 1, 1}, kClear{1, 1, 1, 0};
constexpr float kFirstSize = 4;  // times its own, when the star appears

// When each part of a star's way begins, in seconds from the call.
constexpr float kAppears = 0.4f, kStands = 0.65f, kFlies = 1.15f, kArrives = 1.75f, kLit = 1.85f;
}  // namespace

void GUIStarController::created() {
    VornGameObject::created();
    Reset();
}

void GUIStarController::Reset() {
    for (Image* star :
         {GettingHomeMainStarCore, GettingHomeFirstStarCore, GettingVisitorMainStarCore, GettingVisitorFirstStarCore,
          CurrentHomeMainStarCore, CurrentHomeFirstStarCore, CurrentVisitorMainStarCore, CurrentVisitorFirstStarCore})
        star->setColor(kClear);
    GettingHomeStarPanel->setAlpha(0);
    GettingVisitorStarPanel->setAlpha(0);
    stopGlows();
}

void GUIStarController::stopGlows() {
    for (ParticleSystem* glow : {CurrentHomeMainStarCoreParticle, CurrentHomeFirstStarCoreParticle,
                                 CurrentVisitorMainStarCoreParticle, CurrentVisitorFirstStarCoreParticle})
        glow->stop();
}

void GUIStarController::SetHomePlayerName(const std::string& name) { setPlayerText(*GettingHomePlayerNameTxt, name); }
void GUIStarController::SetEnemyPlayerName(const std::string& name) {
    setPlayerText(*GettingVisitorPlayerNameTxt, name);
}

void GUIStarController::PlayHomeGettingStarAnim(bool isMain) {
    if (isMain)
        PlayGetStarAnim(*GettingHomeStarPanel, *GettingHomeMainStarCore, *CurrentHomeMainStarCore,
                        *CurrentHomeMainStarCoreParticle);
    else
        PlayGetStarAnim(*GettingHomeStarPanel, *GettingHomeFirstStarCore, *CurrentHomeFirstStarCore,
                        *CurrentHomeFirstStarCoreParticle);
}

void GUIStarController::PlayVisitorGettingStarAnim(bool isMain) {
    if (isMain)
        PlayGetStarAnim(*GettingVisitorStarPanel, *GettingVisitorMainStarCore, *CurrentVisitorMainStarCore,
                        *CurrentVisitorMainStarCoreParticle);
    else
        PlayGetStarAnim(*GettingVisitorStarPanel, *GettingVisitorFirstStarCore, *CurrentVisitorFirstStarCore,
                        *CurrentVisitorFirstStarCoreParticle);
}

void GUIStarController::PlayGetStarAnim(CanvasGroup& starPanel, Image& gettingStar, Image& currentStar,
                                        ParticleSystem& gettingEffect) {
    SceneObject &star = gettingStar.object(), &slot = currentStar.object();
    // Remembered now, because the star hangs elsewhere when the sequence ends.
    SceneObject* originParent = star.parent();
    star.setLocalScale(star.localScale() * kFirstSize);

    // Stays empty if the effect can't be loaded; the bursts and the ending then pass over it, and
    // the star still flies.
    Ref<SceneObject> flight;
    if (const Template* effect = load<Template>("Prefabs/Effects/Particle/particle_you_win_02"))
        flight = effect->spawn(&object());
    // Runs long after this function has returned, so it holds its own copy of flight. It is played
    // twice: where the star stands, and where it arrives.
    auto burst = [flight, &star] {
        if (!flight) return;
        flight->setPosition(star.position());
        flight->find<ParticleSystem>()->restart();
    };

    auto scaleTo = [&star](float size, float seconds) -> Tween& {
        return tween::scale(star, {size, size, size}, seconds);
    };
    // World width of the place over the star's own width, the star being a child of this object in
    // flight. With 60 and 120 it is 0.5: the star swells to 1.5 on its way and arrives at 0.45.
    const float place = slot.rectangle()->worldBounds().size().x / star.rectangle()->size().x;  // as large as that
    // A wait of no length, so that a plain call can be put at a point of the sequence.
    auto at = [this](std::function<void()> call) -> Tween& { return tween::wait(object(), 0).then(std::move(call)); };
    // The parts overlap by their start times. The star leaves its panel at 0.65, before the panel
    // begins to fade at 1.15. The flight takes 0.6 and ends at 1.75, just when the second change
    // of size is done and the picture at the place begins to light. The target of the flight is
    // read here, at the call, and not when the star sets off.
    tween::sequence(object())
        .insert(0, tween::fade(starPanel.object(), starPanel, 1, 0.15f))
        .insert(kAppears, scaleTo(1, 0.25f))
        .insert(kAppears, tween::color(star, gettingStar, kWhite, 0.25f))
        .insert(kStands, at([this, burst, &star] {
                    burst();
                    star.setParent(&object(), Keep::WORLD);  // over both panels while it flies
                }))
        .insert(kFlies, tween::fade(starPanel.object(), starPanel, 0, 0.4f))
        .insert(kFlies, tween::move(star, slot.position(), 0.6f).ease(Ease::OUT_QUAD))
        .insert(kFlies + 0.2f, scaleTo(3 * place, 0.2f))
        .insert(kFlies + 0.4f, scaleTo(0.9f * place, 0.2f))
        .insert(kArrives, at(burst))
        .insert(kArrives, tween::color(slot, currentStar, kWhite, kLit - kArrives))
        .then([originParent, flight, &star, &gettingStar, &gettingEffect] {
            gettingStar.setColor(kClear);  // the next one is shown alone
            star.setParent(originParent, Keep::WORLD);
            star.rectangle()->setAnchoredPosition({0, 0});
            star.setLocalScale(1);
            gettingEffect.play();
            if (flight) flight->destroy(0.5f);
        });
}

void GUIStarController::FadeOutGUIWhenEndBattle(float time) {
    // Only the places are faded. The glows are stopped at once, not over the given time.
    for (CanvasGroup* panel : {CurrentHomeCG, CurrentVisitorCG}) tween::fade(panel->object(), *panel, 0, time);
    stopGlows();
}

COMPONENT(GUIStarController) {
    NEEDS(GettingHomeStarPanel, GettingVisitorStarPanel, GettingHomeMainStarCore, GettingHomeFirstStarCore,
          GettingVisitorMainStarCore, GettingVisitorFirstStarCore, GettingHomePlayerNameTxt,
          GettingVisitorPlayerNameTxt);
    NEEDS(CurrentHomeCG, CurrentVisitorCG, CurrentHomeMainStarCore, CurrentHomeFirstStarCore,
          CurrentVisitorMainStarCore, CurrentVisitorFirstStarCore);
    NEEDS(CurrentHomeMainStarCoreParticle, CurrentHomeFirstStarCoreParticle, CurrentVisitorMainStarCoreParticle,
          CurrentVisitorFirstStarCoreParticle);
}
