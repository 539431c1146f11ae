#include "menu/shell/TreasureBonusManager.h"

#include "design/DesignHelper.h"
#include "engine/scene/World.h"
#include "profile/IAPManagerController.h"
#include "services/ResourceManager.h"

using namespace engine;

namespace TreasureBonusManager {

int GetItemInArrayBasedOnPercentage(std::span<const int> chances, int roll) {
    int result = static_cast<int>(chances.size()) - 1, best = 0;
    for (std::size_t i = 0; i < chances.size(); ++i)
        if (roll > chances[i] && chances[i] > best) best = chances[i], result = static_cast<int>(i);
    return result;
}

Treasure UnlockTrophyBook() {
    const int level = GetItemInArrayBasedOnPercentage(DesignHelper::GetDesignShopTrophyTreasureBookItems(),
                                                      World::current().cosmetic.within(1, 100));
    const auto book = static_cast<TROPHY_TOME_BOOK>(level);
    IAPManagerController::Instance->BuyTrophyTomeBook(book, 0);
    if (IMenuScene* menu = IMenuScene::Instance)
        if (IHomeTab* home = menu->screen()->GetTabStartBattleGUI()) home->RefreshTrophyInformation(false);
    return {ResourceManager::GetTrophyTomeBookSprite(book), DesignHelper::GetDesignShopTrophyItem(level).Name,
            TAB_GUI::START_BATTLE};
}

Treasure UnlockTreasureAchievement(int achievementID) {
    const float percent = DesignHelper::GetDesignAchievementTreasureAvatarBundlePercent();
    if (World::current().cosmetic.real(0, 1) > percent * 0.01f) return UnlockTrophyBook();
    CharacterSoldierKind kind = DesignHelper::GetDesignAchievementBonusCharacterAvatar(achievementID);
    kind.SoldierSkinType = SOLDIER_SKIN_TYPE::GOLDEN;
    IAPManagerController::Instance->BuyGoldenAvatar(0, kind);
    return {ResourceManager::GetSlotSprite(kind.SoldierRace, kind.SoldierClass, false, false, kind.SoldierSkinType),
            "Golden Avatar Hero", TAB_GUI::CARDS};
}

}  // namespace TreasureBonusManager
