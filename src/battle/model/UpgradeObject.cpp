#include "battle/model/UpgradeObject.h"

#include <algorithm>
#include <utility>

UpgradeObject::UpgradeObject(std::string clientID, const Ser_OverallParameters& level) : ClientID(std::move(clientID)) {
    AssignValues(level);
}

void UpgradeObject::AssignValues(const Ser_OverallParameters& level) {
    Level = level.Level;
    CooldownUpgrade += level.TimeToNextUpgrade;
    EnergyUpgrade = level.CostToNextUpgrade;
}

void UpgradeObject::AssignValuesForTut(const Ser_OverallParameters& level) {
    constexpr float kTutorialCooldown = 15;
    AssignValues(level);
    CooldownUpgrade = kTutorialCooldown;
}

void UpgradeObject::UpdateUpgradeObject(float updateTime) {
    constexpr float kLowest = -100000;
    if (Running) CooldownUpgrade = std::max(CooldownUpgrade - updateTime, kLowest);
}
