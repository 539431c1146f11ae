#pragma once
// The AI of offline battles, at its fastest: the levels in BrakmoorAILevel.h slow it down.
//
// Each frame it weighs both sides and settles its state: opening, attack, defence, rush, or saving for the kingdom
// upgrade. The state chooses the next card (RivurazeAI_P4Cards.cpp) and its place (RivurazeAI_P4Places.cpp). The
// computer stands on the right and advances to the left.
#include <optional>
#include <vector>

#include "battle/ai/RivurazeAI.h"
#include "design/AIRecords.h"

class ServerSoldier;
struct UnitFilter;

class RivurazeAI_P4 : public RivurazeAI {
public:
    void created() override;
    void AwakeInitialize(AIManager& controller) override;
    void Initialize() override;
    void UpdateAI(float updateTime) override;

    AI_STATE state() const { return _State; }
    void setState(AI_STATE state);  // a change drops the selected card

    // ---- cards ----
    // The first unit of the player's that is worth an answer: a strong attacker that it already answers on the field,
    // then an ordinary one, then any. Empty when there is none.
    virtual CharacterSoldierKind FindEnemySoldierToCounter();
    int GetLowestEnergyMeleeUnitIndex() const;  // any other without a melee card; -1 when no slot can be played

    // ---- places ----
    engine::Vec2 GetSoldierPosition(const CharacterSoldierKind& card) override;
    engine::Vec2 GetFurthestPosition() const;  // its front: no team is deployed ahead of it

protected:
    virtual bool isOpeningOver() const;  // the player has moved
    virtual AI_STATE GetRushAttackDetail() const;
    float GetNextSpawnDelay() override;
    virtual float GetNextUpgradeDelay() { return _MAX_DELAY_UPGRADE; }
    void OnSpawnedSoldier() override;

    static constexpr float _MAX_DELAY_UPGRADE = 3.5f;

private:
    // How its side compares with the player's.
    struct Situation {
        bool hasMoreStamina, hasMoreHp;
        bool operator==(const Situation&) const = default;
    };
    enum class AI_BEGINNING_CASE { INSTANT_DEPLOY_LOWEST_ENERGY_UNIT, WAITING_FOR_A_WHILE, WAITING_FOR_FULL_ENERGY };

    void HandleState();
    AI_STATE GetStateDetail_1();
    AI_STATE DetectStateBaseOnSituationPercentage(const AISituationPercents& percents);
    bool CheckIsTimeForUpgrade() const { return isUpgradeNear(0.5f); }
    void InitializeBeginningState();
    void HandleBeginning(float updateTime);
    void HandleCounterPhase();
    void HandleRushAttackPhase();
    void HandleUpgrade(float updateTime);

    bool isPlayable(int index) const;
    int drawCard(AI_SOLDIER_BATTLE_TYPE role);   // NONE: any; -1 when there is none
    int cheapestCard(float longestRange) const;  // -1 when there is none

    const ServerSoldier* outermost(const UnitFilter& filter, bool isLeftmost, bool isMelee = false) const;
    std::optional<engine::Vec2> middleOfGroup(bool isMelee) const;
    std::optional<engine::Vec2> findPlace(AI_DEPLOY_PLACE place) const;
    std::vector<AIDeployDesign> FindAIDeployDesigns(const CharacterSoldierKind& card) const;
    std::optional<engine::Vec2> GetDeployPositionRelativeDesign(const AIDeployDesign& plan, const Ser_Soldier& design);
    std::optional<engine::Vec2> GetDesignPosition(const CharacterSoldierKind& card, const Ser_Soldier& design);
    std::optional<engine::Vec2> ValidateDeployPosition(engine::Vec2 place, const Ser_Soldier& design) const;

    AI_STATE _State = AI_STATE::INIT;
    std::optional<Situation> _Situation;                  // the one that settled its state; empty: the next one will
    std::vector<AIDeployDesign> _TeamAIDeployDesignList;  // of its cards
    AI_BEGINNING_CASE _BeginningCase = AI_BEGINNING_CASE::INSTANT_DEPLOY_LOWEST_ENERGY_UNIT;
    float _BeginningCaseWaitingTime = 0;  // seconds
};
