#pragma once
// Decides when a kingdom may go up to its next level.
#include <string>

#include "design/Records.h"

class UpgradeObject {
public:
    UpgradeObject(std::string clientID, const Ser_OverallParameters& level);

    // After an upgrade. The time that has passed since the last cooldown ended counts for the new one.
    void AssignValues(const Ser_OverallParameters& level);
    void AssignValuesForTut(const Ser_OverallParameters& level);  // the tutorial has a wait of its own, in full
    void AddCooldownUpgrade(float seconds) { CooldownUpgrade += seconds; }
    void SetCooldownUpgrade(float seconds) { CooldownUpgrade = seconds; }
    void UpdateUpgradeObject(float updateTime);
    bool ReadyToUpgrade(float stamina) const {
        return ReadyToUpgradeOnlyCooldown() && ReadyToUpgradeOnlyEnergy(stamina);
    }
    bool ReadyToUpgradeOnlyCooldown() const { return CooldownUpgrade <= 0; }
    bool ReadyToUpgradeOnlyEnergy(float stamina) const { return stamina >= static_cast<float>(EnergyUpgrade); }
    void StartRunning() { Running = true; }
    void StopRunning() { Running = false; }

    std::string ClientID;
    int Level = 1;
    float CooldownUpgrade = 0;  // seconds; below 0 once the wait is over
    int EnergyUpgrade = 0;      // stamina that the next upgrade costs
    bool Running = false;
};
