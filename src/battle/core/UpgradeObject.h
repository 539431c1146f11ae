#pragma once
// Decides when a kingdom may go up to its next level.
#include <string>

class UpgradeObject {
public:
    UpgradeObject(std::string clientID, int level, float cooldown, int energy);

    // After an upgrade. The time that has passed since the last cooldown ended counts for the new one.
    void AssignValues(int level, float cooldown, int energy);
    void AssignValuesForTut(int level, float cooldown, int energy);  // the new cooldown runs in full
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
