#pragma once
// Gives up a battle whose player stayed away too long: in the background for some seconds or, where he plays with
// somebody, without a network on his return. Replays and the tutorial wait for him.
#include <optional>

#include "services/VornGameObject.h"

class BackgroundApplicationController : public VornGameObject {
public:
    static constexpr double STAY_BATTLE_DURATION = 6;  // seconds

    void paused(bool isInBackground) override { OnApplicationBackground(isInBackground); }
    void OnApplicationBackground(bool isInBackground);

private:
    std::optional<double> leftAt_;  // uptime, while he is away
};
