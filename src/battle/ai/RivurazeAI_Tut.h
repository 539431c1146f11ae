#pragma once
// The opponent of the tutorial: deploys once when the tutorial asks for it, and sends a few units now and then once all
// is taught. Never upgrades.
#include "battle/ai/RivurazeAI.h"

class RivurazeAI_Tut : public RivurazeAI {
public:
    void UpdateAI(float updateTime) override;
    // When the stamina does not suffice, the team comes after the tutorial.
    void SpawnTutorialUnit();

protected:
    engine::Vec2 GetSoldierPosition(const CharacterSoldierKind& card) override;
    float GetNextSpawnDelay() override { return dice().real(8, 12); }
};
