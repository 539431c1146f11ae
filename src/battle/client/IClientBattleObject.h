#pragma once
// Anything that a unit's view or the cannon can aim at: a unit or a building. Keep a Ref of it, units are pooled.
#include "engine/scene/SceneObject.h"

class IClientBattleObject {
public:
    virtual ~IClientBattleObject() = default;
    virtual void IBattleObjectInjure(int power) = 0;  // shows that it was hit
    virtual bool IBattleObjectIsDead() const = 0;     // true from its death on, while it still lies on the field too
    virtual engine::SceneObject& GetTransform() const = 0;
    virtual engine::Vec3 GetShownPlace() const { return GetTransform().position(); }  // where the player sees it
    virtual engine::Vec3 GetModelCenterPos() const = 0;  // a place on its body, in the world
    virtual engine::Vec3 GetBoundOffset() const = 0;     // from its place to its body
    virtual float GetBoundRange() const = 0;             // size of its body; shots are spread over it
};
