#pragma once
// Shortcuts for objects and particle effects. Those that change one part of a place in the world are SceneObject's own.
#include <cmath>

#include "engine/Particles.h"
#include "engine/SceneObject.h"
#include "foundation/VornGameObject.h"

namespace ExtensionHelper {

inline void SetLocalPositionX(engine::SceneObject& o, float x) {
    o.setLocalPosition({x, o.localPosition().y, o.localPosition().z});
}
inline void SetLocalPositionY(engine::SceneObject& o, float y) {
    o.setLocalPosition({o.localPosition().x, y, o.localPosition().z});
}
inline void SetLocalPositionZ(engine::SceneObject& o, float z) {
    o.setLocalPosition({o.localPosition().x, o.localPosition().y, z});
}
inline void SetLocalScaleX(engine::SceneObject& o, float x) {
    o.setLocalScale({x, o.localScale().y, o.localScale().z});
}

// Turns a picture to where its unit goes. The direction is the host's; worldScale mirrors it on the other device.
inline void FlipFollowClientDirection(engine::SceneObject& o, float directionX, engine::Vec3 worldScale) {
    float size = std::abs(o.localScale().x);
    SetLocalScaleX(o, worldScale.x * (directionX < 0 ? -size : size));
}

// The phone's Android API level, set at start-up; 0 on everything else.
inline engine::WorldValue<int> AndroidVersion{0};

// Thins an effect and all below it for old phones: half the particles on the levels 22 and 23, none on those before.
// Call it once for each effect, since every call halves anew.
void InitializeOptimize(engine::ParticleSystem& effect);
inline void PlayOptimize(engine::ParticleSystem& effect) { effect.restart(); }

}  // namespace ExtensionHelper

// Thins the effects of the object it is put on.
class ParticleOptimizeComponent : public VornGameObject {
public:
    void started() override;
};
