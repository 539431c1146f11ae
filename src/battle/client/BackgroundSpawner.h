#pragma once
// Small life on the battlefield. Its template says where each creature lives.
#include <vector>

#include "engine/pictures/Skeleton.h"
#include "names/Enumerations.h"
#include "services/VornGameObject.h"

// A squirrel or a rabbit, or what lives there in other lands: idles, hops, and runs between two places if it has a
// second one.
class Squirrel : public VornGameObject {
public:
    void created() override;
    void UpdateSquirrel(float updateTime);
    void LiveIn(MINI_MAP land);

    engine::Vec2 Way;    // from the one place to the other; none: it stays
    float MoveTime = 3;  // seconds of a run, an idle spell or a spell of hops

private:
    void run();
    void become(std::string_view animal);

    engine::Checked<engine::Skeleton> skeleton_;
    engine::Vec3 home_;
    bool isAway_ = false;
    float left_ = 0;  // seconds of the present spell
};

// Flutters along a curve and back, for ever.
class Butterfly : public VornGameObject {
public:
    void PlayButterflyAnimation();

    // From its own place; z is how far the way to the next point bulges upwards, in halves of its length.
    std::vector<engine::Vec3> Positions;
    float MoveTime = 15;  // seconds for the whole way
};

// Drifts to the right and comes again from the left.
class FlyingCloud : public VornGameObject {
public:
    void UpdateFlyingCloud(float updateTime);
    float Speed = 0.5f;  // world units a second
};

class BackgroundSpawner : public VornGameObject {
public:
    void Initialize();
    void UpdateBackgroundSpawner(float updateTime);
    void Populate(MINI_MAP land, bool isLeft);  // that half of the field

private:
    std::vector<Squirrel*> squirrels_;
    std::vector<FlyingCloud*> clouds_;
};
