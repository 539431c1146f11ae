#pragma once
// Shortcuts for objects and particle effects.
#include <cmath>

#include "engine/scene/SceneObject.h"
#include "services/ParticleOptimizeHelperController.h"

namespace ExtensionHelper {

// SetPositionX(object, x) and so on change one part of a place, size or turn (degrees) and leave the other two.
#define SET_PART(name, get, set, part)                          \
    inline void name(engine::SceneObject& object, float part) { \
        engine::Vec3 whole = object.get();                      \
        whole.part = part;                                      \
        object.set(whole);                                      \
    }
#define SET_PARTS(Name, get, set)  \
    SET_PART(Name##X, get, set, x) \
    SET_PART(Name##Y, get, set, y) \
    SET_PART(Name##Z, get, set, z)
SET_PARTS(SetPosition, position, setPosition)
SET_PARTS(SetLocalPosition, localPosition, setLocalPosition)
SET_PARTS(SetLocalScale, localScale, setLocalScale)
SET_PARTS(SetEuler, eulerAngles, setEulerAngles)
#undef SET_PARTS
#undef SET_PART

// Turns a picture to where its unit goes. The direction is the host's; worldScale mirrors it on the other device.
inline void FlipFollowClientDirection(engine::SceneObject& o, float directionX, engine::Vec3 worldScale) {
    float size = std::abs(o.localScale().x);
    SetLocalScaleX(o, worldScale.x * (directionX < 0 ? -size : size));
}

// Thins an effect and all below it for old phones. Call it once for each effect, since every call halves anew.
inline void InitializeOptimize(engine::ParticleSystem& effect) {
    if (const ParticleOptimizeHelperController* controller = ParticleOptimizeHelperController::Instance)
        controller->OptimizeParticleEffectAndChilds(effect);
}
inline void PlayOptimize(engine::ParticleSystem& effect) { effect.restart(); }

}  // namespace ExtensionHelper
