#pragma once
// Three simpler AIs. A battle uses one when its component stands on or below the AIManager's object.
#include "battle/ai/RivurazeAI.h"
#include "design/AIRecords.h"

class SimpleAI : public RivurazeAI {
protected:
    static constexpr float MAX_DELAY_UPGRADE = 14;

    SimpleAI() { _DelayUpgradeTime = MAX_DELAY_UPGRADE; }
    bool DelayForUpgrade() const { return isUpgradeNear(0.75f); }
    void HandleUpgrade(float updateTime);  // upgrades after the delay, even if it cannot pay for it
    float frontX(float start) const;       // of its leftmost unit that is to the left of the start
};

// Answers the player's strongest class, else sends lancers and giants behind its own front.
class RivurazeAI_P1 : public SimpleAI {
public:
    RivurazeAI_P1();
    void UpdateAI(float updateTime) override;

private:
    void SpawnUnitAgainstEnemy(SOLDIER_CLASS enemyClass);
    void SpawnUnitAttack();
    engine::Vec2 GetAvaiableDeployPosition(SOLDIER_CLASS enemyClass);
};

// Weighs numbers, prices and walls each frame; the state chooses the next card and its place.
class PhaseAI : public SimpleAI {
public:
    void Initialize() override;
    void UpdateAI(float updateTime) override;
    AI_STATE state() const { return _State; }

protected:
    virtual int chooseSlot() = 0;
    float GetNextSpawnDelay() override { return dice().real(2, 3); }
    bool draw(float least) { return dice().unit() > least; }
    bool isDefending() const { return _State == AI_STATE::DEFEND || _State == AI_STATE::RUSH_DEFEND; }
    bool isWallStanding() const { return !kingdom->GetWallPillar().IBattleObjectIsDead(); }
    float frontStart() const { return isWallStanding() ? 0.0f : 4.0f; }

    AI_STATE _State = AI_STATE::INIT;

private:
    AI_STATE chooseState() const;
};

// With cards of its own.
class RivurazeAI_P2 : public PhaseAI {
public:
    RivurazeAI_P2();

protected:
    int chooseSlot() override;
    engine::Vec2 GetSoldierPosition(const CharacterSoldierKind& card) override;
};

// With a card for each task, from those of the player's level.
class RivurazeAI_P3 : public PhaseAI {
public:
    void AwakeInitialize(AIManager& controller) override;

protected:
    int chooseSlot() override;
    engine::Vec2 GetSoldierPosition(const CharacterSoldierKind& card) override;

private:
    float GetFarthestPosition() const;
};
