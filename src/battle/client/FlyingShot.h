#pragma once
// Everything that flies from a shooter to its target. The host has decided the hit long before: a shot is only seen.
//
// Its template is a picture with this class; a particle system "Trail" below it goes along, one called "Impact" plays
// where it lands. How a kind flies stands in its row in FlyingShot.cpp. Shots are pooled, and gone when nothing of them
// can be seen any more.
#include <string>
#include <string_view>
#include <vector>

#include "battle/session/BattleInterfaces.h"
#include "engine/base/NamedEnum.h"
#include "engine/pictures/Particles.h"
#include "engine/pictures/SpriteRenderer.h"
#include "services/VornGameObject.h"

NAMED_ENUM(SHOT_KIND, BURST, ARROW, HUNTRESS_ARROW, FIRE_ARROW, HARPOON, WIND_CUTTER, MAGIC, FIRE_BALL, BOMB,
           CANNON_BALL)

struct ShotKind;

class FlyingShot : public VornGameObject, public IFreeGameObject {
public:
    struct Flight {
        engine::Vec3 From, To;  // in the world
        float Time = 0;         // seconds
        bool IsArc = false;
        bool IsHidden = false;  // too short to be seen: only trail and impact show, or a spinning axe
        bool IsInAir = false;   // where it lands
        int Direction = 1;      // -1: thrown to the left
        // How its impact is turned, in degrees, and how large it is; -1 mirrors it.
        float ImpactAngle = 0;
        engine::Vec3 ImpactScale{1, 1, 1};
    };
    // Takes one from the pool ("Arrow", "HuntressArrow_BLUE") and lets it fly. Nothing when there is no such kind.
    static FlyingShot* launch(std::string_view poolName, const Flight& flight);
    // One that has arrived already: only its impact shows.
    static FlyingShot* burst(std::string_view poolName, engine::Vec3 place, float angle = 0,
                             engine::Vec3 scale = {1, 1, 1}) {
        return launch(poolName, {.From = place, .To = place, .ImpactAngle = angle, .ImpactScale = scale});
    }

    void created() override;
    void Fire(const Flight& flight);
    void IUpdate(float updateTime) override;
    void IDestroy(float delay) override;
    bool CanDestroy() const override;

    SHOT_KIND Kind = SHOT_KIND::BURST;
    std::string Sound;  // where it lands; none: no sound
    engine::ParticleSystem *Trail = nullptr, *Impact = nullptr;

private:
    const ShotKind& kind() const;
    void place(float t);
    void land();

    Flight flight_;
    engine::Vec3 from_, to_;  // with the depth in which this kind flies
    float age_ = 0, height_ = 0;
    bool hasLanded_ = false;
    engine::SpriteRenderer* picture_ = nullptr;
    std::vector<engine::ParticleSystem*> effects_;
};
