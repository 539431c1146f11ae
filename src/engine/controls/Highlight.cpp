/*
 * Pulses an object by half a sine wave around the scale noted at creation, which stopping or a
 * change of activity restores.
 */
#include "engine/controls/Highlight.h"

#include <cmath>
#include <numbers>

#include "engine/scene/ComponentTable.h"

namespace engine {

void Highlight::created() { scale_ = object().localScale(); }

void Highlight::trigger(std::string_view name) {
    // Every name but "Play" stops it.
    playing_ = name == "Play";
    time_ = 0;
    if (!playing_) object().setLocalScale(scale_);
}

void Highlight::activated(bool) {
    time_ = 0;
    object().setLocalScale(scale_);
}

void Highlight::update(float dt) {
    if (!playing_) return;
    // Needs seconds above 0. Halfway, at 0.4 of 0.8, the sine is 1 and the scale 1.08 times the
    // noted one.
    time_ = std::fmod(time_ + dt, seconds);
    float grown = 1 + growth * std::sin(std::numbers::pi_v<float> * time_ / seconds);
    object().setLocalScale({scale_.x * grown, scale_.y * grown, scale_.z});
}

COMPONENT(Highlight) { TAKES(growth, seconds); }

}  // namespace engine
