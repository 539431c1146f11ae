#pragma once
// Balls that bounce off each other as units do, but with types of their own: to try the rules out.
#include "engine/controls/Image.h"
#include "services/VornGameObject.h"

struct Circle {
    engine::Vec3 Center;
    float Radius = 0;
};

class TestVornPhysics : public VornGameObject {
public:
    void started() override;
    void update(float dt) override;
    Circle GetCircleBound() const;
    // Strongest in the middle, nothing at the radius.
    void AddRadiusForce(engine::Vec3 center, float radius, float power);

    bool CanMove = false;                                    // flies to where a touch ends
    float Restitution = 0, Mass = 0, Speed = 0, Radius = 0;  // without mass nothing moves it
    engine::Vec3 Normal, Velocity, DesPos;
    float Invert_Mass = 0;
};

struct Manifold {
    TestVornPhysics *ObjectA = nullptr, *ObjectB = nullptr;
    engine::Vec3 Normal;  // from A to B
};

class PhysicsController : public VornGameObject {
public:
    void update(float) override;
    static bool CircleVsCircle(Manifold& m);
    static void ResolveCollision(const Manifold& m);

    std::vector<TestVornPhysics*> Balls;
};

// Where a touch ends the balls are blown away from this object.
class AddForceController : public engine::Component {
public:
    void update(float) override;
    PhysicsController* PhysicsGC = nullptr;
};

// Touched, the picture in the world goes below the control on the screen. The camera drifts meanwhile.
class TestObject : public VornGameObject {
public:
    void update(float dt) override;
    engine::SceneObject *UIImg = nullptr, *Img = nullptr;
};
