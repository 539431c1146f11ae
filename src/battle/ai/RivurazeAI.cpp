#include "battle/ai/RivurazeAI.h"

#include "battle/ai/AIManager.h"
#include "battle/model/HostServerGameManager.h"
#include "battle/model/UnitWalk.h"
#include "names/GameSettings.h"

void RivurazeAI::AwakeInitialize(AIManager& controller) { AIManagerController = &controller; }

void RivurazeAI::Initialize() { kingdom = AIManagerController->BotServerKingdom; }

void RivurazeAI::UpdateAI(float updateTime) {
    if (_SelectedIndex < 0) _SelectedIndex = dice().below(0, static_cast<int>(EquippedSlots.size()));
    HandleSpawnSoldier(updateTime);
}

engine::Vec2 RivurazeAI::GetSoldierPosition(const CharacterSoldierKind&) {
    constexpr float kHeights[] = {0, 1.5f, 2.5f};
    return {0, kHeights[dice().below(0, static_cast<int>(std::size(kHeights)))]};
}

void RivurazeAI::HandleSpawnSoldier(float updateTime) {
    if (_SelectedIndex < 0) return;
    if (_DelaySpawnTime > 0) _DelaySpawnTime -= updateTime;
    const CharacterSoldierKind& card = EquippedSlots[static_cast<std::size_t>(_SelectedIndex)];
    if (_DelaySpawnTime > 0) return;
    if (!canPay(card)) {
        const bool isTooDear = stamina() >= kingdom->StaminaManager.GetMaxStamina();
        if (isTooDear) _SelectedIndex = -1;  // at this level it would wait for ever
        return;
    }
    AIManagerController->DeployArmy(card, GetSoldierPosition(card));
    _SelectedIndex = -1;
    _DelaySpawnTime = GetNextSpawnDelay();
    OnSpawnedSoldier();
}

// ---- what it knows ----

ServerKingdom& RivurazeAI::enemyKingdom() const { return *kingdom->GetHost().GetEnemyKingdom(kingdom->ClientID); }

bool RivurazeAI::canPay(const CharacterSoldierKind& card) const {
    return stamina() >= static_cast<float>(AIManagerController->GetSoldierDesign(card, kingdom->Level).Cost);
}

int RivurazeAI::slotOf(SOLDIER_CLASS soldierClass) const {
    auto found = std::ranges::find(EquippedSlots, soldierClass, &CharacterSoldierKind::SoldierClass);
    return found == EquippedSlots.end() ? -1 : static_cast<int>(found - EquippedSlots.begin());
}

bool RivurazeAI::isUpgradeNear(float partOfStamina) const {
    return kingdom->Level < GAME_SETTING::MAX_LEVEL &&
           kingdom->UpgradeManager.CooldownUpgrade < kingdom->StaminaManager.GetMaxStamina() * partOfStamina;
}

RivurazeAI::Army RivurazeAI::armyOf(const ServerKingdom& kingdom) {
    constexpr UnitFilter kSentOut{.Deploying = true};
    Army army;
    for (const ServerTeamSoldier* team : kingdom.TeamSoldiers) {
        if (!kSentOut.accepts(*team) || team->Soldiers.empty()) continue;
        army.units += static_cast<int>(team->Soldiers.size());
        army.cost += team->Soldiers[0]->Design_Data.Cost;
    }
    return army;
}
