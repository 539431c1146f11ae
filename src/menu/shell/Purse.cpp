#include "menu/shell/Purse.h"

#include <algorithm>

#include "engine/scene/ComponentTable.h"
#include "menu/shell/FloatingItems.h"
#include "services/AudioController.h"

using namespace engine;

void Purse::Show(int owned) {
    owned_ = owned;
    count();
}

void Purse::count() {
    const int number = std::max(owned_ - flying_, 0);  // the player may spend what still flies
    constexpr float kCount = 0.3f, kNod = 1.15f, kNodSeconds = 0.1f;
    SceneObject& control = NumberTxt->object();
    auto show = [this](int value) { NumberTxt->setText(text(shown_ = value)); };
    tween::cancel(control);
    control.setLocalScale(1);
    if (shown_ < 0) return show(number);
    if (shown_ == number) return;
    tween::value(control, static_cast<float>(shown_), static_cast<float>(number), kCount,
                 [show](float value) { show(roundToInt(value)); });
    tween::scale(control, {kNod, kNod, 1}, kNodSeconds).thereAndBack();
}

void Purse::Receive(int amount, Vec3 from, float delay) {
    constexpr int kMostPieces = 8;
    constexpr float kBetween = 0.06f;  // seconds
    if (amount <= 0) return;
    flying_ += amount;
    count();
    tween::wait(object(), delay).then([this] { stepForward(); });
    const int pieces = std::min(amount, kMostPieces);
    for (int i = 0; i < pieces; ++i) {
        const int part = amount * (i + 1) / pieces - amount * i / pieces;
        flyAway(*KindImg, {KindImg->object().position(), delay + static_cast<float>(i) * kBetween, from},
                [this, part] { arrive(part); });
    }
}

void Purse::arrive(int amount) {
    constexpr float kRest = 0.5f;  // seconds until it steps back
    flying_ -= amount;
    count();
    if (flying_ > 0) return;
    AudioController::get().PlaySound(AudioClipDefines::EFFECT_COLLECT_ACHIEVEMENT);
    tween::wait(object(), kRest).then([this] { stepBack(); });
}

void Purse::stepForward() {
    if (bar_) return;
    bar_ = object().parent();
    place_ = object().localPosition();
    object().setParent(&object().topmost(), Keep::WORLD);
}

void Purse::stepBack() {
    if (flying_ > 0 || !bar_) return;
    object().setParent(std::exchange(bar_, nullptr), Keep::WORLD);
    object().setLocalPosition(place_);
}

COMPONENT(Purse) { NEEDS(KindImg, NumberTxt); }
