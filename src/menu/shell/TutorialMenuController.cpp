#include "menu/shell/TutorialMenuController.h"

#include "engine/controls/Highlight.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Screen.h"
#include "profile/PlayerData.h"
#include "services/ChangingSettings.h"

using namespace engine;

namespace {
constexpr int kLastStep = 5;
constexpr float kHide = 0.1f;                    // seconds
constexpr Vec3 kInfoButtonSize{0.12f, 0.3f, 1};  // of the light around the whole card

Vec3 centerOf(const SceneObject& object) { return Vec3(object.rectangle()->worldBounds().center()); }
Vec3 cornerOf(const SceneObject& object) { return Vec3(object.rectangle()->worldCorners()[2]); }  // upper right

void setAlpha(SceneObject* light, float alpha) {
    if (Tinted* look = light ? light->component<Tinted>() : nullptr) look->setColor(look->color().withAlpha(alpha));
}
void fade(SceneObject* light, float alpha, float seconds, Ease ease = Ease::OUT_CUBIC) {
    if (Tinted* look = light ? light->component<Tinted>() : nullptr)
        tween::fade(*light, *look, alpha, seconds).ease(ease);
}
void trigger(SceneObject* light, std::string_view name) {
    if (auto highlight = light ? light->component<Highlight>() : nullptr) highlight->trigger(name);
}
}  // namespace

void TutorialMenuController::Initialize(IMenuScreen& screen, SceneObject& tabHighlight, bool isLesson) {
    screen_ = &screen;
    tabHighlight_ = &tabHighlight;
    TutHand->object().setActive(isLesson);
    tabHighlight.setActive(isLesson);
    TutHand->setAlpha(0);
    if (!isLesson) return;
    screen.GetTabCardEquipment()->SetScrollable(false);
    framePlace_ = screen.GetTabCardEquipment()->lesson().FrameHighlight->localPosition();
    for (int step = 1; step <= kLastStep; ++step)
        for (SceneObject* light : lightsOf(step).all) setAlpha(light, 0);
}

// ---- steps ----

// What the hand points at has moved with the window's size.
void TutorialMenuController::update(float) {
    const Vec2 size = screen().visible().size();
    if (std::exchange(shownOn_, size) != size && isShown_) DisplayTutorial();
}

void TutorialMenuController::DisplayTutorial() {
    step_ = std::max(step_, 1);
    HideTutorial();
    isShown_ = true;
    switch (step_) {
        case 1: display_ = start(showCard()); break;
        case 2: display_ = start(showCloseButton()); break;
        case 3: display_ = start(showDrag()); break;
        case 4: display_ = start(showPlace(tabHighlight_)); break;
        case 5: display_ = start(showPlace(screen_->GetTabStartBattleGUI()->tutAvatarProfileHighlight())); break;
    }
}

void TutorialMenuController::HideTutorial() {
    isShown_ = false;
    display_.stop();
    tween::cancel(TutHand->object());
    fade(&TutHand->object(), 0, kHide);
    for (SceneObject* light : lightsOf(std::max(step_, 1)).all) {
        if (!light) continue;
        trigger(light, "Idle");
        tween::cancel(*light);
        fade(light, 0, kHide);
    }
}

void TutorialMenuController::CompleteTutStep() {
    if (step_ > kLastStep) return;
    HideTutorial();
    step_ = std::max(step_, 1) + 1;
    if (step_ <= kLastStep) return;
    PlayerData::Instance->PlayerDataFile.IsPassedMenuTutorial = true;
    PlayerData::Instance->SavePlayerData();
    GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
}

TutorialMenuController::Lights TutorialMenuController::lightsOf(int step) const {
    const ICardsTab::Lesson lesson = screen_->GetTabCardEquipment()->lesson();
    switch (step) {
        case 1: return {{lesson.FrameHighlight, lesson.InfoHighlight}};
        case 2: return {{closeHighlight()}};
        case 3: return {{lesson.FrameHighlight, lesson.DeckSlotHighlight}};
        case 4: return {{tabHighlight_}};
        case 5: return {{screen_->GetTabStartBattleGUI()->tutAvatarProfileHighlight()}};
        default: return {};
    }
}

SceneObject* TutorialMenuController::closeHighlight() const { return world().find("CloseButtonHighlight"); }

// ---- what they show ----

void TutorialMenuController::resetFrame(SceneObject& frame) const {
    frame.setLocalPosition(framePlace_);
    frame.setLocalScale(1);
}

void TutorialMenuController::tap(float seconds, Ease ease) {
    tween::scale(TutHand->object(), {0.8f, 0.8f, 0.8f}, seconds).from(Vec3{1, 1, 1}).ease(ease).repeat(Tween::kForever);
}

// The light around the card shrinks to its info button, and the hand comes to tap there.
Routine TutorialMenuController::showCard() {
    co_await nextFrame();
    const ICardsTab::Lesson lesson = screen_->GetTabCardEquipment()->lesson();
    SceneObject &hand = TutHand->object(), &frame = *lesson.FrameHighlight, &info = *lesson.InfoHighlight;
    resetFrame(frame);
    hand.setPosition(cornerOf(frame));
    hand.setLocalScale(1);
    fade(&frame, 1, 0.2f);
    co_await seconds(1.5f);

    tween::moveLocal(frame, info.localPosition(), 0.5f).ease(Ease::OUT_CIRC);
    tween::scale(frame, kInfoButtonSize, 0.5f).ease(Ease::OUT_CIRC);
    fade(&frame, 0, 0.5f);  // small, its line would be bent; the button's own light takes over
    fade(&info, 1, 0.5f);
    co_await seconds(0.2f);
    fade(&hand, 1, 0.3f, Ease::LINEAR);
    co_await seconds(0.2f);
    tween::move(hand, centerOf(info), 0.4f);
    co_await seconds(0.5f);
    tap(0.3f, Ease::OUT_CIRC);
    trigger(&info, "Play");
}

Routine TutorialMenuController::showCloseButton() {
    co_await nextFrame();
    fade(closeHighlight(), 1, 0.25f);
}

// The hand drags the card into the deck, again and again.
Routine TutorialMenuController::showDrag() {
    const ICardsTab::Lesson lesson = screen_->GetTabCardEquipment()->lesson();
    SceneObject& hand = TutHand->object();
    co_await nextFrame();
    resetFrame(*lesson.FrameHighlight);
    fade(lesson.FrameHighlight, 1, 0.2f);
    fade(lesson.DeckSlotHighlight, 1, 0.2f);
    co_await seconds(0.2f);
    for (;;) {
        hand.setPosition(centerOf(*lesson.Card));
        hand.setLocalScale(1);
        fade(&hand, 1, 0.2f);
        co_await seconds(0.5f);
        tween::move(hand, centerOf(*lesson.DeckSlot), 1.5f).ease(Ease::OUT_CUBIC);
        co_await seconds(1.5f);
        tween::scale(hand, {0.8f, 0.8f, 0.8f}, 0.2f).ease(Ease::OUT_CUBIC);
        co_await seconds(0.5f);
        fade(&hand, 0, 0.2f, Ease::IN_CUBIC);
        co_await seconds(0.2f);
    }
}

Routine TutorialMenuController::showPlace(SceneObject* light) {
    SceneObject& hand = TutHand->object();
    co_await nextFrame();
    hand.setPosition(centerOf(*light));
    hand.setLocalScale(1);
    fade(light, 1, 0.5f);
    co_await seconds(0.25f);
    fade(&hand, 1, 0.35f, Ease::OUT_CIRC);
    co_await seconds(0.5f);
    tap(0.25f, Ease::OUT_CUBIC);
}

COMPONENT(TutorialMenuController) { NEEDS(TutHand); }
