/*
 * Runs one endless routine that rewrites the text with a growing row of dots; each start, by hand
 * or by AutoStart, replaces the routine before.
 */
#include "services/DotsAnimation.h"

#include "engine/scene/ComponentTable.h"

void DotsAnimation::started() {
    if (AutoStart) StartAnim();
}

void DotsAnimation::activated(bool isActive) {
    if (isActive && AutoStart) StartAnim();
}

void DotsAnimation::StartAnim() {
    running_.stop();
    dots_ = 0;
    running_ = start(animate());
}

engine::Routine DotsAnimation::animate() {
    auto shown = object().component<engine::TextControl>();
    for (;;) {
        shown->setText(PreDefineText + std::string(static_cast<std::size_t>(dots_), '.'));
        co_await engine::seconds(Time);
        // With MaxDots 4 the text shows 0, 1, 2, 3 dots, then 0 again.
        dots_ = (dots_ + 1) % MaxDots;
    }
}

COMPONENT(DotsAnimation) { TAKES(Time, MaxDots, PreDefineText, AutoStart); }
