/*
 * Carries a kingdom's level, stamina and upgrade state from its join to the last level, taking the
 * figures of each level from the design tables. canUpgrade only answers; raiseLevel pays and moves
 * on without asking it, so cost and cooldown are for the caller to check.
 */
#include "battle/model/KingdomEconomy.h"

#include "design/DesignHelper.h"
#include "names/GameSettings.h"

static constexpr int kFirstLevel = 1;

KingdomEconomy::KingdomEconomy(const KingdomJoin& join)
    : KingdomJoin(join),
      StaminaManager(ClientID, DesignHelper::GetDesignOverall(kFirstLevel)),
      UpgradeManager(ClientID, DesignHelper::GetDesignOverall(kFirstLevel)) {
    Level = kFirstLevel;
}

const CharacterSoldierKind* KingdomEconomy::card(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const {
    for (const CharacterSoldierKind& kind : Deck)
        if (kind.SoldierRace == race && kind.SoldierClass == soldierClass) return &kind;
    return nullptr;
}

std::array<int, 3> KingdomEconomy::GetEquippedCharacterKindTalentBranchIndices(SOLDIER_CLASS soldierClass) const {
    std::array<int, 3> indices{};
    if (soldierClass == SOLDIER_CLASS::BOW_MAN) return indices;
    // Race is not compared, and the loop runs on, so of two cards with the same class the later
    // one decides.
    for (const CharacterSoldierKind& kind : Deck)
        if (kind.SoldierClass == soldierClass) indices = kind.TalentBranchSelectedIndices;
    return indices;
}

Ser_Soldier KingdomEconomy::design(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level) const {
    const auto [branch1, branch2, branch3] = GetEquippedCharacterKindTalentBranchIndices(soldierClass);
    return DesignHelper::GetDesignSoldierData(race, soldierClass, level, branch1, branch2, branch3);
}

bool KingdomEconomy::canUpgrade(bool isOnCredit) const {
    // Credit waives only the price; the last level still refuses. A computer does not wait for the
    // cooldown.
    return Level < GAME_SETTING::MAX_LEVEL && (isOnCredit || canPay(UpgradeManager.EnergyUpgrade)) &&
           (IsComputer || UpgradeManager.ReadyToUpgradeOnlyCooldown());
}

void KingdomEconomy::pay(int price) {
    StaminaManager.SpendStamina(price);
    // A computer is charged a second time: a price of 30 asks 60 of it.
    if (IsComputer) StaminaManager.SpendStamina(price);
}

void KingdomEconomy::startClocks() {
    StaminaManager.StartRunning();
    UpgradeManager.StartRunning();
}

bool KingdomEconomy::raiseLevel(bool isGift) {
    if (Level >= GAME_SETTING::MAX_LEVEL) return false;
    // Payment must precede AssignValues, while EnergyUpgrade still holds the price of the level
    // being left.
    if (!isGift) pay(UpgradeManager.EnergyUpgrade);
    const Ser_OverallParameters next = DesignHelper::GetDesignOverall(++Level);
    StaminaManager.Upgrade(next);
    if (isGift)
        UpgradeManager.AssignValuesForTut(next);
    else
        UpgradeManager.AssignValues(next);
    return true;
}
