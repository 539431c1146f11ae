#pragma once
// Decides for the computer's side. This one plays any card at any of three places; the others choose both with care.
//
// A turn has two halves: UpdateAI selects a card, and HandleSpawnSoldier deploys it as soon as the stamina suffices and
// the pause since the last one is over.
#include <array>

#include "battle/model/ServerKingdom.h"
#include "names/CharacterSoldierKind.h"
#include "services/VornGameObject.h"

class AIManager;

class RivurazeAI : public VornGameObject {
public:
    virtual void AwakeInitialize(AIManager& controller);  // before it joins: settles its cards
    virtual void Initialize();                            // after that
    virtual void UpdateAI(float updateTime);              // every frame while the battle runs
    virtual void OnPlayerDeplayUnit(const CharacterSoldierKind&) {}

    std::array<CharacterSoldierKind, KingdomJoin::kSlots> EquippedSlots = {
        {{SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN},
         {SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GUNNER},
         {SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GIANT},
         {SOLDIER_RACE::HUMAN, SOLDIER_CLASS::CAVALRY},
         {SOLDIER_RACE::ELF, SOLDIER_CLASS::HUNTRESS}}};

protected:
    void HandleSpawnSoldier(float updateTime);
    virtual engine::Vec2 GetSoldierPosition(const CharacterSoldierKind& card);
    virtual float GetNextSpawnDelay() { return 0; }  // seconds
    virtual void OnSpawnedSoldier() {}

    engine::Random& dice() const { return world().sim; }
    ServerKingdom& enemyKingdom() const;
    float stamina() const { return kingdom->StaminaManager.GetCurrentStamina(); }
    bool canPay(const CharacterSoldierKind& card) const;
    int slotOf(SOLDIER_CLASS soldierClass) const;  // the first one, or -1
    // An upgrade can be waited for: there is one, and its cooldown has fewer seconds left than this part of the stamina
    // maximum has points.
    bool isUpgradeNear(float partOfStamina) const;

    // The teams that a kingdom has sent out, without its wall archers and its dead.
    struct Army {
        int units = 0, cost = 0;  // each team costs what its card did
    };
    static Army armyOf(const ServerKingdom& kingdom);

    AIManager* AIManagerController = nullptr;
    const ServerKingdom* kingdom = nullptr;
    int _SelectedIndex = -1;      // of a slot; -1 for none
    float _DelaySpawnTime = 0;    // seconds until the next deployment; runs while a card is selected
    float _DelayUpgradeTime = 0;  // seconds until the next upgrade; runs while it waits for one
};
