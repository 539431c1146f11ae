#include "battle/screen/GUISlot.h"

#include "battle/model/FieldGeometry.h"
#include "battle/screen/GUIController.h"
#include "battle/screen/ITutorialSteps.h"
#include "battle/screen/SpawnController.h"
#include "battle/session/GameManagerController.h"
#include "engine/scene/Camera.h"
#include "engine/scene/ComponentTable.h"
#include "services/AudioController.h"
#include "services/ResourceManager.h"

using namespace engine;

namespace {
constexpr float kCoverFalls = 40, kLift = 4;  // logical pixels; a card that can be paid stands higher

// The tutorial lets only the card through that it talks about.
bool isHeldByTutorial(SOLDIER_CLASS soldierClass) {
    const ITutorialSteps* tutorial = ITutorialSteps::current();
    return tutorial && !tutorial->IsInCompleteStep() && soldierClass != tutorial->DeployTutClass();
}
}  // namespace

void GUISlot::Initialize(const CharacterSoldierKind& kind, int cost, bool isEnemy) {
    Kind = kind;
    IsEnemySlot = isEnemy;
    ActiveImage->sprite =
        ResourceManager::GetSlotSprite(kind.SoldierRace, kind.SoldierClass, isEnemy, false, kind.SoldierSkinType);
    SetCost(cost);
    if (isEnemy) CostTxt->setFontSize(CostFontSizeBig);
    veilSize_ = DisableImage->object().rectangle()->size();
    DisableImage->object().setActive(false);
    TutHighlight->setActive(false);
    if (!isEnemy) ContentPnl->object().setLocalPosition({0, kLift});
    IsShowed = !isEnemy && !GameManagerController::Instance->kind().isReplay();
    HiddeImg->object().setActive(!IsShowed);
    CostTxt->object().parent()->setActive(IsShowed);  // its plate is longer than the cover
    PossibleDeployImg->object().setActive(IsShowed);
    PlayPossibleDeployImgAnim();
}

void GUISlot::SetCost(int cost) {
    Cost = cost;
    CostTxt->setText(text(cost));
}

// ---- every frame ----

void GUISlot::UpdateSlot(float currentStamina) {
    bool isEnough = currentStamina >= static_cast<float>(Cost);
    if (!isEnough) showCharge(currentStamina / static_cast<float>(Cost));
    if (isEnough != IsReady) isEnough ? becomeReady() : becomePoor();
}

void GUISlot::showCharge(float part) {
    DisableImage->object().rectangle()->setSize({veilSize_.x, veilSize_.y * (1 - clamp01(part))});
}

void GUISlot::becomePoor() {
    IsReady = false;
    tween::cancel(ActiveImage->object());
    ActiveImage->object().setLocalScale(1);
    DisableImage->object().setActive(true);
    PossibleDeployImg->object().setActive(false);
    lift(false);
}

void GUISlot::becomeReady() {
    IsReady = true;
    DisableImage->object().setActive(false);
    PossibleDeployImg->object().setActive(!IsEnemySlot);
    PlayPossibleDeployImgAnim();
    lift(true);
    if (!IsShowed) return;
    SceneObject& picture = ActiveImage->object();
    tween::scale(picture, {1.2f, 1.2f, 1.2f}, 0.2f).ease(Ease::IN_BACK).then([&picture] {
        tween::scale(picture, {1, 1, 1}, 0.1f);
    });
}

void GUISlot::lift(bool isUp) {
    constexpr float kSeconds = 0.25f;
    if (!IsEnemySlot && !isCarried_)
        tween::moveLocalY(ContentPnl->object(), isUp ? kLift : 0, kSeconds).ease(Ease::OUT_BACK);
}

void GUISlot::PlayPossibleDeployImgAnim() {
    if (IsEnemySlot) return;
    tween::cancel(PossibleDeployImg->object());
    tween::fade(PossibleDeployImg->object(), *PossibleDeployImg, 1, 1).from(0.5f).thereAndBack(Tween::kForever);
}

// ---- the face under the finger ----

void GUISlot::OnPointerDown(const PointerEvent& event) {
    SpawnController* spawner = SpawnController::Instance;
    if (IsEnemySlot || !spawner || isHeldByTutorial(Kind.SoldierClass)) return;
    if (!spawner->BeginSpawn(*this, event.finger)) return refuse();
    AudioController::get().PlayButtonSound();
}

// Too dear: the card shakes its head, and what is missing blinks. In a replay nobody asks for it.
void GUISlot::refuse() {
    constexpr float kWay = 5, kStep = 0.04f, kBlink = 0.12f;
    constexpr Color kRed = Color::rgb(0xff5a4a);
    SceneObject &face = ContentPnl->object(), &cost = CostTxt->object();
    if (IsReady || GameManagerController::Instance->kind().isReplay() || tween::isTweening(cost)) return;
    Reset();
    Sequence shakes = tween::sequence(face);
    for (float x : {kWay, -kWay, kWay, -kWay, 0.0f}) shakes.append(tween::moveLocalX(face, x, kStep));
    tween::color(cost, *CostTxt, kRed, kBlink).thereAndBack(2);
    GUIController::Instance->ShowMissingStamina(static_cast<float>(Cost));
}

// It shrinks on its way and is gone where the field begins, unless its team cannot come yet.
void GUISlot::follow(Vec2 finger, bool isWaiting) {
    SceneObject& face = ContentPnl->object();
    if (!std::exchange(isCarried_, true)) {
        tween::cancel(face);
        face.setParent(&GUIController::Instance->GameplayGUI->object(), Keep::WORLD);  // over the others
    }
    const Camera& camera = *Camera::main();
    float field = camera.worldToScreen({0, FieldGeometry::get().BoxField.min.y, 0}).y;
    const float size = isWaiting ? 1 : 1 - inverseLerp(object().position().y, field, finger.y);
    face.setPosition(Vec3(finger));
    face.setLocalScale({size, size, 1});
}

void GUISlot::Reset() {
    isCarried_ = false;
    SceneObject& face = ContentPnl->object();
    tween::cancel(face);
    face.setParent(&object(), Keep::LOCAL);
    face.setSiblingIndex(1);  // on its empty place
    face.setLocalPosition({0, IsReady && !IsEnemySlot ? kLift : 0});
    face.setLocalScale(1);
}

void GUISlot::returnFace() {
    Vec3 size = ContentPnl->object().localScale();
    Reset();
    tween::scale(ContentPnl->object(), {1, 1, 1}, 0.15f).from(size).ease(Ease::OUT_BACK);
}

// ---- the cover ----

void GUISlot::ShowCard() {
    if (IsShowed) return;
    IsShowed = true;
    CostTxt->object().parent()->setActive(true);
    SceneObject& cover = HiddeImg->object();
    tween::moveLocalY(cover, cover.localPosition().y - kCoverFalls, 0.75f).ease(Ease::IN_CIRC);
    tween::value(cover, 1, 0, 0.25f, [this](float alpha) { HiddeImg->setAlpha(alpha); }).delay(0.65f);
}

COMPONENT(GUISlot) {
    NEEDS(ContentPnl, ActiveImage, DisableImage, PossibleDeployImg, HiddeImg, CostTxt, TutHighlight);
    TAKES(CostFontSizeBig);
}
