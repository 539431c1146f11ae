// Sparkles that circle around a card.
#include <cmath>

#include "engine/scene/ComponentTable.h"
#include "services/VornGameObject.h"

class NewCardOrbit : public VornGameObject {
public:
    void started() override { center_ = object().localPosition(); }
    void update(float dt) override {
        angle_ = std::fmod(angle_ + kSpeed * dt, kRound);
        object().setLocalPosition(center_ + engine::Vec3{std::cos(angle_), std::sin(angle_), 0} * kRadius);
    }

private:
    static constexpr float kSpeed = 5, kRound = 6.2831853f;  // radians a second, radians
    static constexpr float kRadius = 100;                    // logical pixels
    engine::Vec3 center_;
    float angle_ = 0;
};

COMPONENT(NewCardOrbit) {}
