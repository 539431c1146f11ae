#include "battle/model/VornPhysicsBody.h"

#include <algorithm>

using engine::Vec2;
using engine::Vec3;

namespace CustomPhysics {

VornPhysicsBody::VornPhysicsBody(PHYSICS_BODY_TYPE type, IPhysicsBody* entity, float mass, float restitution,
                                 float radius, Vec3 boxSize, Vec3 fixedPosition, SOLDIER_RACE race,
                                 SOLDIER_CLASS soldierClass)
    : BodyType(type),
      Entity(entity),
      Mass(mass),
      InvertMass(mass > 0 ? 1 / mass : 0),
      Restitution(restitution),
      Radius(radius),
      BoxSize(boxSize),
      FixedPosition(fixedPosition),
      Kind(race, soldierClass) {}

void VornPhysicsBody::SetVelocity(Vec3 velocity, SOLDIER_CLASS interactiveClass) {
    if (Entity) Entity->SetPhysicsBodyVelocity(velocity, interactiveClass);
}

void VornPhysicsBody::AddImpulseForce(Vec3 impulse) {
    if (Entity) Entity->AddImpulsePhysicForce(impulse);
}

// The collision of this circle with another body.
void VornPhysicsBody::UpdatePhysics(float, VornPhysicsBody& other) {
    if (BodyType != PHYSICS_BODY_TYPE::CIRCLE) return;
    const bool isBox = other.BodyType == PHYSICS_BODY_TYPE::AABB;
    Manifold manifold;
    manifold.ObjectA = isBox ? &other : this;
    manifold.ObjectB = isBox ? this : &other;
    if (isBox ? AABBVsCircle(manifold) : CircleVsCircle(manifold)) ResolveCollision(manifold);
}

// A push away from an explosion; weaker with the distance, nothing beyond the radius.
void VornPhysicsBody::AddImpulseRadiusForce(Vec3 center, float radius, float power) {
    const Vec3 way = Position() - center;
    const float falloff = std::clamp(radius - way.length(), 0.0f, radius);
    Vec3 direction = way.normalized();
    if (direction == Vec3()) direction = {0, 1};
    AddImpulseForce(direction * (power * falloff * InvertMass));
}

bool VornPhysicsBody::CircleVsCircle(Manifold& manifold) {
    const Vec3 way = manifold.ObjectB->Position() - manifold.ObjectA->Position();
    const float reach = manifold.ObjectA->Radius + manifold.ObjectB->Radius;
    if (way.lengthSquared() > reach * reach) return false;
    manifold.Normal = normal(way);
    return true;
}

// The normal is the way between the centres, not of length 1.
bool VornPhysicsBody::AABBVsCircle(Manifold& manifold) {
    const Vec2 way = (manifold.ObjectB->Position() - manifold.ObjectA->Position()).xy();
    const Vec2 half = manifold.ObjectA->BoxSize.xy() * 0.5f;
    const Vec2 closest{std::clamp(way.x, -half.x, half.x), std::clamp(way.y, -half.y, half.y)};
    if ((way - closest).length() > manifold.ObjectB->Radius) return false;
    const bool isInside = closest == way;
    manifold.Normal = isInside ? -way : way;
    return true;
}

void VornPhysicsBody::ResolveCollision(const Manifold& manifold) {
    VornPhysicsBody &a = *manifold.ObjectA, &b = *manifold.ObjectB;
    const Vec3 velocityA = a.GetVelocity(), velocityB = b.GetVelocity();
    const float approach = dot(velocityA - velocityB, manifold.Normal);
    const float invertMass = a.InvertMass + b.InvertMass;
    if (approach < 0 || invertMass <= 0) return;
    const float bounce = 1 + std::min(a.Restitution, b.Restitution);
    const Vec3 impulse = manifold.Normal * (approach * bounce / invertMass);
    a.SetVelocity(velocityA - impulse * a.InvertMass, b.Kind.SoldierClass);
    b.SetVelocity(velocityB + impulse * b.InvertMass, a.Kind.SoldierClass);
}

bool VornPhysicsBody::CheckColliderCircleVsCircle(const Circle& a, const Circle& b) {
    const float reach = a.Radius + b.Radius;
    return reach * reach >= (a.Center - b.Center).xy().lengthSquared();
}

}  // namespace CustomPhysics
