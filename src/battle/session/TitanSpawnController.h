#pragma once
// Sends a titan to both sides at fixed battle times, each pair stronger than the one before. The host decides; the
// other device keeps the same count. What the screen shows of it, it reads here.
#include "names/Enumerations.h"
#include "services/VornGameObject.h"

class GameManagerController;

NAMED_ENUM(TITAN_SPAWN_STATE, INIT, START, CONTINUE)

class TitanSpawnController : public VornGameObject {
public:
    void Initialize(GameManagerController& battle);
    void UpdateTitanSpawn();

    // Asks the host model for one more titan of this map's kind, as strong as the next pair.
    void SpawnTitan(MINI_MAP map, const std::string& clientID, engine::Vec3 position);
    static SOLDIER_CLASS GetTitanSoldierClass(MINI_MAP map);  // each side's titan comes from its own map
    float GetStackPower() const { return TitanUpgradePercent * static_cast<float>(_NumberPowerStack); }
    int GetNumberStackPower() const { return _NumberPowerStack; }  // pairs so far, less one
    void SetWaitingFromServer(bool isWaiting) { _IsWaitingFromServer = isWaiting; }

    // Until the next pair; nothing before the first one.
    float secondsToNextTitan() const { return secondsLeft_; }
    bool hasStarted() const { return _State == TITAN_SPAWN_STATE::CONTINUE; }

    float ContinuousTimeSpawn = 0;  // seconds between two pairs
    float TitanUpgradePercent = 0;  // a fraction of the figures, for every stack
    float TitanBeginTime = 0;       // battle seconds of the first pair

private:
    GameManagerController* battle_ = nullptr;
    int _NumberPowerStack = -1;
    TITAN_SPAWN_STATE _State = TITAN_SPAWN_STATE::INIT;
    bool _IsWaitingFromServer = false;  // for the pair that is due, on the device that does not host
    float _SpawnTime = 0;               // battle seconds when the last pair was due
    float secondsLeft_ = 0;
};
