#pragma once
// The battle's own small physics: circles and boxes that push units apart. Nothing here moves by itself; a unit keeps
// its velocity and moves itself.
#include "engine/base/Vec.h"
#include "names/CharacterSoldierKind.h"

namespace CustomPhysics {

enum class PHYSICS_BODY_TYPE { CIRCLE, AABB };

// The owner of a body.
class IPhysicsBody {
public:
    virtual ~IPhysicsBody() = default;
    virtual engine::Vec3 GetPhysicsBodyVelocity() const = 0;
    virtual void SetPhysicsBodyVelocity(engine::Vec3 velocity, SOLDIER_CLASS interactiveClass) = 0;
    virtual void AddImpulsePhysicForce(engine::Vec3 velocity) = 0;
    virtual engine::Vec3 GetPhysicsBodyPosition() const = 0;
};

struct Circle {
    engine::Vec3 Center;
    float Radius = 0;
};

struct AABB {
    engine::Vec3 Min, Max;
    AABB(engine::Vec3 center, engine::Vec2 size)
        : Min(center.x - size.x / 2, center.y - size.y / 2), Max(center.x + size.x / 2, center.y + size.y / 2) {}
};

class VornPhysicsBody;
struct Manifold {
    VornPhysicsBody* ObjectA = nullptr;
    VornPhysicsBody* ObjectB = nullptr;
    engine::Vec3 Normal;  // from A towards B
};

class VornPhysicsBody {
public:
    VornPhysicsBody(PHYSICS_BODY_TYPE type, IPhysicsBody* entity, float mass, float restitution, float radius,
                    engine::Vec3 boxSize, engine::Vec3 fixedPosition, SOLDIER_RACE race, SOLDIER_CLASS soldierClass);

    PHYSICS_BODY_TYPE BodyType;
    IPhysicsBody* Entity;  // null for buildings
    float Mass, InvertMass, Restitution, Radius;
    engine::Vec3 BoxSize, FixedPosition;
    CharacterSoldierKind Kind;

    engine::Vec3 Position() const { return Entity ? Entity->GetPhysicsBodyPosition() : FixedPosition; }
    engine::Vec3 GetVelocity() const { return Entity ? Entity->GetPhysicsBodyVelocity() : engine::Vec3(); }
    void SetVelocity(engine::Vec3 velocity, SOLDIER_CLASS interactiveClass);
    void AddImpulseForce(engine::Vec3 impulse);
    Circle GetCircleBound() const { return {Position(), Radius}; }
    AABB GetAABBBound() const { return {Position(), BoxSize.xy()}; }

    void UpdatePhysics(float updateTime, VornPhysicsBody& other);
    void AddImpulseRadiusForce(engine::Vec3 center, float radius, float power);

    // Of two circles that touch, by the way from the one centre to the other.
    template <class Vec>
    static Vec normal(Vec way) {
        const float distance = way.length();
        return distance > 0 ? way / distance : Vec{1, 0};
    }
    static bool CircleVsCircle(Manifold& manifold);
    static bool AABBVsCircle(Manifold& manifold);  // A the box, B the circle
    static void ResolveCollision(const Manifold& manifold);
    static bool CheckColliderCircleVsCircle(const Circle& a, const Circle& b);
};

}  // namespace CustomPhysics
