#pragma once
// All that the host model needs from outside. Who makes a model gives it one; it outlives the model.
#include <functional>
#include <string>

#include "engine/base/Random.h"

struct Command;

class IModelSurroundings {
public:
    virtual ~IModelSurroundings() = default;

    virtual void report(Command&& command) = 0;                         // tells the views, in this frame
    virtual void after(float seconds, std::function<void()> call) = 0;  // of battle time
    virtual engine::Random& dice() = 0;                                 // for all that the model leaves to chance
    virtual bool standsLeft(const std::string& clientID) const = 0;     // this side advances to the right
    virtual float titanPower() const { return 0; }                      // by this share a new titan is stronger

    // The tutorial.
    virtual bool holdsTeams() const { return false; }  // none moves or fights
    virtual bool isFirstUpgradeFree() const { return false; }
    virtual void onTeamFights(bool isLeft) { static_cast<void>(isLeft); }
};
