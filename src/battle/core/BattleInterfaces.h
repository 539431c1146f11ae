#pragma once
// What the battle core knows of the floors above it. Views, input and tutorial implement these; a battle without a
// window runs with HeadlessClient and without the rest.
#include <string>

#include "battle/core/Command.h"
#include "engine/Vec.h"

// A projectile or short effect that the main loop steps until it says that it is done.
class IFreeGameObject {
public:
    virtual ~IFreeGameObject() = default;
    virtual void IUpdate(float updateTime) = 0;
    virtual void IDestroy(float delay) = 0;
    virtual bool CanDestroy() const = 0;
};

// The view side of one battle on one device.
class IBattleClient {
public:
    virtual ~IBattleClient() = default;
    virtual void Initialize() = 0;
    virtual void UpdateClient(float updateTime) = 0;
    // The role is settled: fixes this device's id and mirror and sends its join.
    virtual void InitializeKingdom(const std::string& clientID, bool isHost, const std::string& playerName) = 0;
    virtual void SetClientID(const std::string& clientID) = 0;
    virtual const std::string& GetClientID() const = 0;
    virtual engine::Vec3 GetWorldScale() const = 0;  // (-1, 1, 1) on the device that is not the host
    virtual std::string GetEnemyName() const = 0;    // empty before the enemy has joined
    virtual void OnExecuteCommands(std::uint32_t frameIndex, const Command& command) = 0;
};

// A part of the scene that the main loop sets up and steps: deployment input, field overlay, connection indicator.
class IBattleController {
public:
    virtual ~IBattleController() = default;
    virtual void Initialize() = 0;
    virtual void UpdateController(float updateTime) = 0;
};

// What the tutorial holds back in the host model.
class IBattleTutorial {
public:
    virtual ~IBattleTutorial() = default;
    virtual bool IsPauseUnitFightAfterDeploy() const = 0;
    virtual bool IsPauseUnitUpdateForWaitingForUpgrade() const = 0;
    virtual bool IsPauseUnitMarchingAfterDeploy() const = 0;
    virtual bool IsInTutDeploySwordman() const = 0;
    virtual void ShowNextTutStep() = 0;
};
