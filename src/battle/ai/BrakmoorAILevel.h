#pragma once
// The AI of offline battles at four speeds. It pauses after each deployment and upgrade, never rushes, ends the opening
// when the player waits too long, and thinks again whenever he deploys.
#include "battle/ai/RivurazeAI_P4.h"

class BrakmoorAILevel_1 : public RivurazeAI_P4 {
public:
    explicit BrakmoorAILevel_1(int level = 1) : AI_LEVEL(level) {}
    void Initialize() override;
    void UpdateAI(float updateTime) override;
    void OnPlayerDeplayUnit(const CharacterSoldierKind&) override { _SelectedIndex = -1; }
    CharacterSoldierKind FindEnemySoldierToCounter() override;

    const int AI_LEVEL;

protected:
    bool isOpeningOver() const override { return _LimitBeginningStateTime <= 0 || RivurazeAI_P4::isOpeningOver(); }
    AI_STATE GetRushAttackDetail() const override { return AI_STATE::ATTACK; }
    float GetNextSpawnDelay() override;
    float GetNextUpgradeDelay() override;

private:
    CharacterSoldierKind FindEnemySoldierToCounterBaseDeploy();

    AIReactionLimits limits_{};
    float _LimitBeginningStateTime = 0;  // seconds left of the opening
};

struct BrakmoorAILevel_2 : BrakmoorAILevel_1 {
    BrakmoorAILevel_2() : BrakmoorAILevel_1(2) {}
};
struct BrakmoorAILevel_3 : BrakmoorAILevel_1 {
    BrakmoorAILevel_3() : BrakmoorAILevel_1(3) {}
};
struct BrakmoorAILevel_4 : BrakmoorAILevel_1 {
    BrakmoorAILevel_4() : BrakmoorAILevel_1(4) {}
};
