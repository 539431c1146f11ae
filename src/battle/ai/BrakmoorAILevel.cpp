#include "battle/ai/BrakmoorAILevel.h"

#include "battle/ai/AIManager.h"
#include "design/DesignHelper.h"
#include "engine/base/Text.h"
#include "engine/controls/TextControl.h"

void BrakmoorAILevel_1::Initialize() {
    RivurazeAI_P4::Initialize();
    limits_ = DesignHelper::GetDesignAIReactionSlowLimits(AI_LEVEL);
    _DelaySpawnTime = 0;  // the first card goes at once
    _LimitBeginningStateTime = DesignHelper::GetDesignAILimitTimeForBeginning();
}

void BrakmoorAILevel_1::UpdateAI(float updateTime) {
    RivurazeAI_P4::UpdateAI(updateTime);
    _LimitBeginningStateTime -= updateTime;
    if (engine::TextControl* label = AIManagerController->DebugAIText.get()) {
        const std::string selected =
            _SelectedIndex < 0 ? engine::text(_SelectedIndex)
                               : engine::text(EquippedSlots[static_cast<std::size_t>(_SelectedIndex)].SoldierClass);
        label->setText(engine::join("AI LEVEL: ", AI_LEVEL, "\nDelay Spawn: ", _DelaySpawnTime, "\n State: ", state(),
                                    "\n Selected: ", selected));
    }
}

// Half of the time it answers any team of the player's instead of the most dangerous one.
CharacterSoldierKind BrakmoorAILevel_1::FindEnemySoldierToCounter() {
    return dice().unit() <= 0.5f ? RivurazeAI_P4::FindEnemySoldierToCounter() : FindEnemySoldierToCounterBaseDeploy();
}

CharacterSoldierKind BrakmoorAILevel_1::FindEnemySoldierToCounterBaseDeploy() {
    const std::vector<ServerTeamSoldier*>& teams = enemyKingdom().TeamSoldiers;
    if (teams.empty()) return {};
    constexpr int kDraws = 12;  // there may be nobody but the archers on the wall
    const ServerTeamSoldier* team = nullptr;
    for (int i = 0; i < kDraws && (!team || team->TeamClass == SOLDIER_CLASS::BOW_MAN); ++i)
        team = teams[static_cast<std::size_t>(dice().below(0, static_cast<int>(teams.size())))];
    return {team->TeamRace, team->TeamBestJob};
}

float BrakmoorAILevel_1::GetNextSpawnDelay() {
    return RivurazeAI_P4::GetNextSpawnDelay() + dice().real(limits_.leastReaction, limits_.longestReaction);
}

float BrakmoorAILevel_1::GetNextUpgradeDelay() {
    return _MAX_DELAY_UPGRADE + dice().real(limits_.leastUpgradeDelay, limits_.longestUpgradeDelay);
}
