// Sparkles that circle around what is new or waits for a touch.
#include <cmath>

#include "engine/scene/ComponentTable.h"
#include "services/VornGameObject.h"

class NewCardOrbit : public VornGameObject {
public:
    void started() override { center_ = object().localPosition(); }
    void update(float dt) override {
        angle_ = std::fmod(angle_ + Speed * dt, kRound);
        object().setLocalPosition(center_ + engine::Vec3{std::cos(angle_), std::sin(angle_), 0} * Radius);
    }

    float Speed = 5, Radius = 100;  // radians a second, logical pixels

private:
    static constexpr float kRound = 6.2831853f;  // radians
    engine::Vec3 center_;
    float angle_ = 0;
};

COMPONENT(NewCardOrbit) { TAKES(Speed, Radius); }
