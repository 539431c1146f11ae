/*
 * Draws a bar of hit points that slides to a new fraction, flashes white and fades when empty.
 * created() measures the full fill, and later widths are fractions of it.
 * UpdateHealthCoreByTween() sets start, goal and an age of 0; update() then derives slide, flash
 * and fade from that age.
 */
#include "battle/client/HealthDisplay.h"

#include "engine/base/Text.h"
#include "engine/scene/ComponentTable.h"

using engine::Color;

namespace {
constexpr Color kHome = Color::rgb(0x4fa8ff), kEnemy = Color::rgb(0xf4553f);

// Seconds since the last change.
constexpr float kSlide = 0.2f, kFlashUp = 0.1f, kFlashEnd = 0.3f, kFadeEnd = 0.5f, kCalm = 0.5f;
constexpr float kFlash = 0.75f;
}  // namespace

void HealthDisplay::created() {
    VornGameObject::created();
    full_ = HealthCore->size;
}

void HealthDisplay::SetWidth(float width) {
    // The frame changes by the same number of pixels as the fill, so its border keeps its width.
    HealthBar->size.x += width - full_.x;
    full_.x = width;
}

void HealthDisplay::Initialize(bool isHome) {
    Reset();
    HealthCore->setColor(isHome ? kHome : kEnemy);
    object().setActive(false);
}

void HealthDisplay::Reset() {
    from_ = to_ = 1;
    isMoving_ = isEmpty_ = false;
    fill(1);
    setAlpha(1);
    HealthCoreWhite->setColor(Color().withAlpha(0));
    object().setActive(true);
}

void HealthDisplay::UpdateHealthCoreByTween(float fraction, bool isDisplay) {
    object().setActive(isDisplay);
    setAlpha(1);
    // Starts from the width now on screen, so a hit during a slide goes on from there without a
    // jump.
    from_ = HealthCore->size.x / full_.x;
    to_ = engine::clamp01(fraction);
    isEmpty_ = to_ <= 0;
    age_ = 0;
    isMoving_ = true;
    update(0);
}

void HealthDisplay::update(float updateTime) {
    if (object().worldScale().x < 0) {
        engine::Vec3 scale = object().localScale();
        object().setLocalScale({-scale.x, scale.y, scale.z});
    }
    if (!isMoving_) return;
    age_ += updateTime;
    fill(engine::lerp(from_, to_, age_ / kSlide));
    // Rises until 0.1 s, is held at full by the clamp and falls from 0.2 s to nothing at 0.3 s,
    // where the fade of an empty bar begins.
    float flash = std::min(age_ / kFlashUp, (kFlashEnd - age_) / (kFlashEnd - kSlide));
    HealthCoreWhite->setColor(Color().withAlpha(kFlash * engine::clamp01(flash)));
    if (isEmpty_) setAlpha(engine::clamp01((kFadeEnd - age_) / (kFadeEnd - kFlashEnd)));
    if (age_ < kCalm) return;
    isMoving_ = false;
    if (isEmpty_) object().setActive(false);
}

// The fill keeps its left end. Whoever lives has something left that can be seen.
void HealthDisplay::fill(float fraction) {
    constexpr float kLeast = 3;  // pixels
    // With 60 pixels, a fraction of 0.01 shows as 3 pixels, not 0.6; a fraction of 0 stays 0.
    if (fraction > 0) fraction = std::max(fraction, kLeast / full_.x);
    for (engine::SpriteRenderer* core : {HealthCore, HealthCoreWhite}) {
        core->size = {std::max(full_.x * fraction, 0.01f), full_.y};  // a size of 0 would be the picture's own
        engine::Vec3 place = core->object().localPosition();
        // Shifts by half the missing width, at 100 pixels to a unit: 60 pixels at 0.5 lose 30, so
        // the centre goes 0.15 to the left.
        core->object().setLocalPosition({(fraction - 1) * full_.x / 200, place.y, place.z});
    }
}

void HealthDisplay::setAlpha(float alpha) {
    for (engine::SpriteRenderer* part : {HealthBar, HealthCore}) part->setColor(part->color().withAlpha(alpha));
}

void HealthTextDisplay::Initialize(bool isHome, int hp) {
    HealthGUIText->setText(engine::text(hp));
    HealthDisplay::Initialize(isHome);
}

void HealthTextDisplay::UpdateHealthCoreByTween(int currentHp, int maxHp, bool isDisplay) {
    HealthDisplay::UpdateHealthCoreByTween(maxHp > 0 ? static_cast<float>(currentHp) / static_cast<float>(maxHp) : 0,
                                           isDisplay);
    HealthGUIText->setText(engine::text(currentHp));
}

void HealthTextDisplay::Upgrade(int currentHp) {
    HealthGUIText->setText(engine::text(currentHp));
    engine::SceneObject& number = HealthGUIText->object();
    // A jump begun during another would take the enlarged size as its base.
    if (!isShown() || engine::tween::isTweening(number)) return;
    constexpr float kLarger = 1.35f, kSeconds = 0.3f;
    engine::tween::scale(number, number.localScale() * kLarger, kSeconds).delay(0.1f).thereAndBack();
}

void HealthTextDisplay::setAlpha(float alpha) {
    HealthDisplay::setAlpha(alpha);
    HealthCanvas->setAlpha(alpha);
}

COMPONENT(HealthDisplay) { NEEDS(HealthBar, HealthCore, HealthCoreWhite); }
COMPONENT(HealthTextDisplay) {
    EXTENDS(HealthDisplay);
    NEEDS(HealthGUIText, HealthCanvas);
}
