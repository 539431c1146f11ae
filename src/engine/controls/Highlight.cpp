#include "engine/controls/Highlight.h"

#include <cmath>
#include <numbers>

#include "engine/scene/ComponentTable.h"

namespace engine {

namespace {
constexpr float kSeconds = 0.8f;  // of one pulse
constexpr float kGrowth = 0.08f;
}  // namespace

void Highlight::created() { scale_ = object().localScale(); }

void Highlight::trigger(std::string_view name) {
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
    time_ = std::fmod(time_ + dt, kSeconds);
    float growth = kGrowth * std::sin(std::numbers::pi_v<float> * time_ / kSeconds);
    object().setLocalScale({scale_.x * (1 + growth), scale_.y * (1 + growth), scale_.z});
}

COMPONENT(Highlight) {}

}  // namespace engine
