#include "debug/TestVornPhysics.h"

#include <algorithm>

#include "engine/controls/Input.h"
#include "engine/scene/Camera.h"
#include "engine/scene/ComponentTable.h"

using namespace engine;

void TestVornPhysics::started() { Invert_Mass = Mass == 0 ? 0 : 1 / Mass; }

void TestVornPhysics::update(float dt) {
    const Input& input = world().system<Input>();
    if (CanMove && input.pointerWentUp()) {
        DesPos = Vec3(Camera::main()->screenToWorld(input.pointerPosition()).xy());
        Normal = (DesPos - object().position()).normalized();
        Velocity = Normal * Speed;
    }
    object().setPosition(object().position() + Velocity * dt);
    Velocity = Velocity * 0.99f;
}

Circle TestVornPhysics::GetCircleBound() const { return {Vec3(object().position().xy()), Radius}; }

void TestVornPhysics::AddRadiusForce(Vec3 center, float radius, float power) {
    const Vec3 way = object().position() - center;
    const float force = std::clamp(radius - way.length(), 0.0f, radius);
    const Vec3 direction = way.length() > 0 ? way.normalized() : Vec3(0, 1, 0);
    Velocity = Velocity + direction * (power * force * Invert_Mass);
}

// Each pair twice, once each way.
void PhysicsController::update(float) {
    for (TestVornPhysics* a : Balls)
        for (TestVornPhysics* b : Balls) {
            Manifold m{a, b, {}};
            if (a != b && CircleVsCircle(m)) ResolveCollision(m);
        }
}

bool PhysicsController::CircleVsCircle(Manifold& m) {
    const Circle a = m.ObjectA->GetCircleBound(), b = m.ObjectB->GetCircleBound();
    const Vec3 way = b.Center - a.Center;
    const float distance = way.length();
    if (distance > a.Radius + b.Radius) return false;
    m.Normal = distance > 0 ? way * (1 / distance) : Vec3(1, 0, 0);
    return true;
}

void PhysicsController::ResolveCollision(const Manifold& m) {
    TestVornPhysics &a = *m.ObjectA, &b = *m.ObjectB;
    const float speed = dot(a.Velocity - b.Velocity, m.Normal), invertMass = a.Invert_Mass + b.Invert_Mass;
    if (speed < 0 || invertMass == 0) return;  // they part already, or nothing can move them
    const Vec3 impulse = m.Normal * (speed * (1 + std::min(a.Restitution, b.Restitution)) / invertMass);
    a.Velocity = a.Velocity - impulse * a.Invert_Mass;
    b.Velocity = b.Velocity + impulse * b.Invert_Mass;
}

void AddForceController::update(float) {
    if (!world().system<Input>().pointerWentUp()) return;
    for (TestVornPhysics* ball : PhysicsGC->Balls) ball->AddRadiusForce(object().position(), 2, 2);
}

void TestObject::update(float dt) {
    Camera& camera = *Camera::main();
    if (world().system<Input>().pointerWentDown())
        Img->setPosition(Vec3(camera.screenToWorld(UIImg->position().xy()).xy()));
    camera.object().setPosition(camera.object().position() + Vec3(1, 1, 0) * dt);
}

COMPONENT(TestVornPhysics) { TAKES(CanMove, Restitution, Mass, Speed, Radius); }
COMPONENT(PhysicsController) { NEEDS(Balls); }
COMPONENT(AddForceController) { NEEDS(PhysicsGC); }
COMPONENT(TestObject) { NEEDS(UIImg, Img); }
