#pragma once
// A kingdom as it has joined, and what it can afford since then: its level, its stamina, the clock of its next upgrade
// and what its cards cost. The host model decides with one a side; each device keeps another one for what it shows.
#include <array>

#include "battle/model/StaminaObject.h"
#include "battle/model/UpgradeObject.h"
#include "battle/protocol/KingdomJoin.h"
#include "design/Records.h"

class KingdomEconomy : public KingdomJoin {  // Level is the kingdom's present level
public:
    explicit KingdomEconomy(const KingdomJoin& join);

    // The card of that kind; null for minions, titans and archers.
    const CharacterSoldierKind* card(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const;
    // The last matching card counts; what is no card has no talents.
    std::array<int, 3> GetEquippedCharacterKindTalentBranchIndices(SOLDIER_CLASS soldierClass) const;
    // A unit of this side with the talents of its card, at the kingdom's present level or at another one.
    Ser_Soldier design(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const {
        return design(race, soldierClass, Level);
    }
    Ser_Soldier design(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level) const;

    bool canPay(int price) const { return StaminaManager.GetCurrentStamina() >= static_cast<float>(price); }
    // The computer rises when it sees fit, whatever its cooldown says.
    bool canUpgrade(bool isOnCredit = false) const;
    // Takes the price of an action as far as the stamina goes; from the computer twice, for its strength is tuned on
    // that.
    void pay(int price);
    void startClocks();

    StaminaObject StaminaManager;
    UpgradeObject UpgradeManager;

protected:
    // To the next level, paid or as the tutorial's gift. False at the last one.
    bool raiseLevel(bool isGift);
};
