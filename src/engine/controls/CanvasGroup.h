#pragma once
#include "engine/scene/Component.h"
#include "engine/scene/Tween.h"

namespace engine {

// Holds for its whole subtree, together with the groups above it.
class CanvasGroup final : public Component, public Tinted {
public:
    bool isInteractable = true;  // off: buttons catch touches and do nothing
    bool blocksTouches = true;   // off: touches pass through

    float alpha() const { return alpha_; }
    void setAlpha(float alpha) { alpha_ = clamp01(alpha); }
    // The alpha alone, so that tween::fade works on groups too.
    Color color() const override { return {1, 1, 1, alpha_}; }
    void setColor(Color color) override { setAlpha(color.a); }

    void created() override;
    void destroyed() override;

private:
    float alpha_ = 1;
};

}  // namespace engine
