/*
 * Runs the versus screen in three stages. Initialize notes where the pieces rest and moves them
 * out of sight, PlayStartBattleAnim brings them in with one timed sequence, and update waits for
 * the moment to take the whole screen away. The leaving isn't part of the sequence, so a fight
 * that is already running can bring it forward. PlayStartBattleForTutorialAnim is the common end:
 * it switches the screen off and tells the caller.
 */
#include "battle/screen/GUIStartBattleManager.h"

#include "battle/session/GameManagerController.h"
#include "engine/controls/ShowSoon.h"
#include "engine/scene/ComponentTable.h"
#include "services/AudioController.h"
#include "services/PlayerText.h"

using namespace engine;

namespace {
constexpr Color kBlack{0, 0, 0, 1}, kDark{0, 0, 0, 200 / 255.0f}, kWhite{1, 1, 1, 1}, kClear{1, 1, 1, 0};
constexpr float kPlateWay = 600, kLineWay = 300, kSlideWay = 800;  // logical pixels

// When each part begins, in seconds from the call.
constexpr float kDim = 0.2f, kLineFalls = 0.95f, kNamesCome = 2.05f, kSlidesGo = 2.55f, kAllGoes = 3.95f;
constexpr float kGoing = 0.32f;
}  // namespace

void GUIStartBattleManager::Initialize(const std::string& homeName, const std::string& visitorName) {
    SetHomeName(homeName);
    SetVisitorName(visitorName);
    // The places of rest have to be read before PrepareStartBattleAnim shifts the pieces, as the
    // entrance moves them back to these.
    HomeNamePlateImgOriginalPos = HomeNamePlateImg->anchoredPosition();
    VisitorPlateImgOriginalPos = VisitorNamePlateImg->anchoredPosition();
    LineBgImgOriginalPos = Rectangle::of(LineBgImg->object()).anchoredPosition();
    PrepareStartBattleAnim();
    // The first battle has no versus screen: its field can be seen while it waits to begin.
    if (GameManagerController::Instance->kind().isLesson())
        PanelImage->setAlpha(0);
    else
        showSoon(object());
}

void GUIStartBattleManager::PrepareStartBattleAnim() {
    HomeNamePlateImg->setAnchoredPosition(HomeNamePlateImgOriginalPos - Vec2{kPlateWay, 0});
    VisitorNamePlateImg->setAnchoredPosition(VisitorPlateImgOriginalPos + Vec2{kPlateWay, 0});
    for (Rectangle* plate : {HomeNamePlateImg, VisitorNamePlateImg})
        plate->object().setActive(false);  // a wide phone shows the place where they wait
    // The line waits 300 above its place and is clear until it falls.
    Rectangle::of(LineBgImg->object()).setAnchoredPosition(LineBgImgOriginalPos + Vec2{0, kLineWay});
    for (Tinted* look : {static_cast<Tinted*>(LineBgImg), static_cast<Tinted*>(LeftSlideImg),
                         static_cast<Tinted*>(RightSlideImg), static_cast<Tinted*>(_StartVornAnimation)})
        look->setColor(kClear);
}

void GUIStartBattleManager::SetHomeName(const std::string& name) { setPlayerText(*HomeName, name); }
void GUIStartBattleManager::SetVisitorName(const std::string& name) { setPlayerText(*VisitorName, name); }
void GUIStartBattleManager::SetHomeSlogan(const std::string& slogan) { setPlayerText(*HomeSloganTxt, slogan); }
void GUIStartBattleManager::SetVisitorSlogan(const std::string& slogan) { setPlayerText(*VisitorSloganTxt, slogan); }

void GUIStartBattleManager::strike() {
    _StartVornAnimation->setColor(kWhite);
    _StartVornAnimation->set("01_sword", false);
    AudioController::get().PlaySound(AudioClipDefines::EFFECT_START_BATTLE);
}

void GUIStartBattleManager::PlayStartBattleAnim(PanelCallback onGone) {
    SceneObject &panel = PanelImage->object(), &line = LineBgImg->object();
    PanelImage->setColor(kBlack);
    // Gives back a pointer because a lambda with a plain return type would copy the tween, and the
    // settings made here have to reach the one that is put into the sequence. The picture turns
    // white only as its slide begins, so it isn't seen waiting.
    auto slide = [](Image& image, float to) {
        return &tween::moveLocalX(image.object(), to, 0.5f).ease(Ease::OUT_EXPO).onBegin([&image] {
            image.setColor(kWhite);
        });
    };
    auto come = [](Rectangle& plate, Vec2 to) {
        return &tween::moveAnchored(plate, to, 0.2f).ease(Ease::OUT_BACK).onBegin([&plate] {
            // PrepareStartBattleAnim switched the plate off; it comes on with its first movement.
            plate.object().setActive(true);
        });
    };
    // The last pieces, the slides, are through at 3.05, so the picture stands for 0.9 seconds
    // until kAllGoes. The sequence belongs to this object, which lets update cancel it there.
    tween::sequence(object())
        .insert(kDim, tween::color(panel, *PanelImage, kDark, 0.25f).ease(Ease::IN_CUBIC))
        .insert(kLineFalls, tween::color(line, *LineBgImg, kWhite, 1).onBegin([this] { strike(); }))
        .insert(kLineFalls, tween::moveAnchored(Rectangle::of(line), LineBgImgOriginalPos, 1).ease(Ease::OUT_BACK))
        .insert(kNamesCome, *come(*HomeNamePlateImg, HomeNamePlateImgOriginalPos))
        .insert(kNamesCome, *come(*VisitorNamePlateImg, VisitorPlateImgOriginalPos))
        .insert(kSlidesGo, *slide(*LeftSlideImg, -kSlideWay))
        .insert(kSlidesGo, *slide(*RightSlideImg, kSlideWay));
    onGone_ = std::move(onGone);
    // Setting this time is what arms update.
    goesAt_ = world().time() + kAllGoes;
}

// The fight begins when it has gone. Where the device was held up meanwhile, the fight is on, and it goes at once.
void GUIStartBattleManager::update(float) {
    if (goesAt_ == 0) return;
    const GameManagerController* battle = GameManagerController::Instance;
    // The battle clock runs although the screen is still up.
    const bool isLate = battle && battle->Pace.BattleTimeManager.Running;
    if (!isLate && world().time() < goesAt_) return;
    // Cleared first, so that the leaving starts once and later updates return at the top.
    goesAt_ = 0;
    // Has to come before the fade, which is bound to the same object and would be cancelled with
    // the rest.
    tween::cancel(object());
    tween::fade(object(), *object().component<CanvasGroup>(), 0, 0.3f);
    // Lasts 0.32 against the fade's 0.3, so the screen is clear before it is switched off. The
    // exchange empties onGone_ before the call, so a callback is used once and may itself start
    // something new here.
    tween::scale(PanelImage->object(), {1.2f, 1.2f, 1.2f}, kGoing).then([this] {
        PlayStartBattleForTutorialAnim(std::exchange(onGone_, nullptr));
    });
}

void GUIStartBattleManager::PlayStartBattleForTutorialAnim(PanelCallback onGone) {
    // The screen is off before the caller hears of it; an empty callback is allowed.
    object().setActive(false);
    if (onGone) onGone();
}

COMPONENT(GUIStartBattleManager) {
    NEEDS(PanelImage, LineBgImg, LeftSlideImg, RightSlideImg, _StartVornAnimation, HomeNamePlateImg,
          VisitorNamePlateImg, HomeName, VisitorName, HomeSloganTxt, VisitorSloganTxt);
}
