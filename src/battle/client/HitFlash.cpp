#include "battle/client/HitFlash.h"

void flashHit(engine::Drawable& look, bool isHome) {
    if (look.fillPhase != 0) return;
    constexpr float kSeconds = 0.2f, kStrength = 0.5f;  // up, and as long down again
    constexpr float kFaint = 0.001f;                    // on, though nothing can be seen yet
    look.fillColor = isHome ? engine::Color{0, 0, 1} : engine::Color{1, 0, 0};
    look.fillPhase = kFaint;
    auto show = [&look](float phase) { look.fillPhase = phase; };
    engine::tween::value(look.object(), kFaint, kStrength, kSeconds, show).thereAndBack().then([&look] {
        look.fillPhase = 0;
    });
}

void squash(engine::SceneObject& body) {
    constexpr engine::Vec3 kSqueezed{1.08f, 0.92f, 1};
    constexpr float kSeconds = 0.06f;  // and as long back
    if (!engine::tween::isTweening(body)) engine::tween::scale(body, kSqueezed, kSeconds).thereAndBack();
}
