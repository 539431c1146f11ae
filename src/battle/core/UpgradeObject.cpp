#include "battle/core/UpgradeObject.h"

#include <algorithm>
#include <utility>

UpgradeObject::UpgradeObject(std::string clientID, int level, float cooldown, int energy)
    : ClientID(std::move(clientID)), Level(level), CooldownUpgrade(cooldown), EnergyUpgrade(energy) {}

void UpgradeObject::AssignValues(int level, float cooldown, int energy) {
    AssignValuesForTut(level, CooldownUpgrade + cooldown, energy);
}

void UpgradeObject::AssignValuesForTut(int level, float cooldown, int energy) {
    Level = level;
    CooldownUpgrade = cooldown;
    EnergyUpgrade = energy;
}

void UpgradeObject::UpdateUpgradeObject(float updateTime) {
    constexpr float kLowest = -100000;
    if (Running) CooldownUpgrade = std::max(CooldownUpgrade - updateTime, kLowest);
}
