#include "menu/shell/MapContentSlot.h"

#include <cmath>
#include <numbers>

#include "design/DesignHelper.h"
#include "engine/controls/CanvasGroup.h"
#include "engine/pictures/Particles.h"
#include "engine/pictures/Skeleton.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"
#include "menu/shell/SlideMotion.h"

using namespace engine;

namespace {
// Parts of the window's width between its middle and the slot's.
constexpr float kOpaque = 0.35f, kFullSize = 0.15f;
constexpr float kLeastSize = 0.7f;
constexpr float kFloatWay = 5, kFloatSeconds = 4, kFloatApart = 1.3f;  // no two islands in step
}  // namespace

void MapContentSlot::Initialize(const Rectangle* window, bool isLocked, int orderID) {
    window_ = window;
    floating_ = static_cast<float>(orderID) * kFloatApart;
    const std::string name(DesignHelper::GetDesignMapName(MapId));
    NameUnlockableTxt->setText(name);
    NameLockedTxt->setText(name);
    GemTxt->setText(text(DesignHelper::GetDesignMapMoney(MapId)));
    SetLockMapSlot(isLocked);
}

void MapContentSlot::SetLockMapSlot(bool isLocked) {
    isLocked_ = isLocked;
    MapUnlockableRectTransform->setActive(!isLocked);
    MapLockedRectTransform->setActive(isLocked);
}

void MapContentSlot::SetPlayEffects(bool isPlay) {
    for (ParticleSystem* effect : object().findAll<ParticleSystem>()) isPlay ? effect->restart() : effect->stop();
    for (Skeleton* figure : object().findAll<Skeleton>()) figure->object().setActive(isPlay);
}

void MapContentSlot::UpdateMapContent(float updateTime) {
    if (window_) fadeWithDistance();
    floating_ = std::fmod(floating_ + updateTime, kFloatSeconds);
    const float turn = 2 * std::numbers::pi_v<float> * floating_ / kFloatSeconds;
    setLocalY(*ContainerRectTransform, kFloatWay * std::sin(turn));
}

void MapContentSlot::fadeWithDistance() {
    SceneObject& look = isLocked_ ? *MapLockedRectTransform : *MapUnlockableRectTransform;
    const Rect window = window_->worldBounds();
    const float far = std::abs(look.rectangle()->worldBounds().center().x - window.center().x) / window.size().x;
    object().component<CanvasGroup>()->setAlpha(1 - (far - kOpaque) / kOpaque);
    look.setLocalScale(std::clamp(1 - (far - kFullSize), kLeastSize, 1.0f));
}

COMPONENT(MapContentSlot) {
    NEEDS(ContainerRectTransform, MapUnlockableRectTransform, MapLockedRectTransform, MapDisplayImg, GemTxt,
          NameUnlockableTxt, NameLockedTxt);
    TAKES(MapId);
}
