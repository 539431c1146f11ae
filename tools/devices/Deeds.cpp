#include "tools/devices/Deeds.h"

#include <algorithm>

#include "design/DesignHelper.h"
#include "names/UnitClass.h"
#include "profile/AchievementManagerController.h"
#include "profile/IAPManagerController.h"
#include "profile/OwnChanges.h"

namespace {

using engine::Random;
using Kind = CharacterSoldierKind;

IAPManagerController& shop() { return *IAPManagerController::Instance; }

template <class T>
const T& any(const std::vector<T>& all, Random& dice) {
    return all[static_cast<std::size_t>(dice.below(0, static_cast<int>(all.size())))];
}

template <class Enum>
Enum any(Random& dice) {
    return static_cast<Enum>(dice.below(0, engine::enumCount<Enum>));
}

bool hasUnit(const std::vector<Kind>& kinds, const Kind& kind) {
    return std::ranges::any_of(kinds, [&](const Kind& other) { return other.isSameUnit(kind); });
}

Kind anyCard(Random& dice) {
    for (;;)
        if (const auto unit = any<SOLDIER_CLASS>(dice); unitClass(unit).isCard()) return {unitClass(unit).Race, unit};
}

// ---- deeds: false when there is nothing to do ----

bool buyCard(PlayerData& player, Random& dice) {
    const Kind card = anyCard(dice);
    return !hasUnit(player.UnlockSoldierKinds, card) && shop().BuySoldier(50, card.SoldierRace, card.SoldierClass);
}

bool buyGoldenSkin(PlayerData& player, Random& dice) {
    const Kind& card = any(player.UnlockSoldierKinds, dice);
    return !hasUnit(player.PlayerDataFile.UnlockGoldenSkinTypes, card) && shop().BuyGoldenAvatar(30, card);
}

bool buyMap(PlayerData& player, Random& dice) {
    const auto map = any<MINI_MAP>(dice);
    return std::ranges::count(player.UnlockMap, map) == 0 && shop().BuyMap(map);
}

bool buyStickers(PlayerData& player, Random& dice) {
    const auto set = any<STICKER_SET>(dice);
    return std::ranges::count(player.PlayerDataFile.UnlockableStickerSets, set) == 0 && shop().BuyStickerSet(20, set);
}

bool buyTalent(PlayerData& player, Random& dice) {
    const Kind& card = any(player.UnlockSoldierKinds, dice);
    const TalentTree tree{0, dice.below(0, 2), dice.below(0, 2)};
    if (std::ranges::count(player.GetSoldierTalentTreeUnlockables(card.SoldierClass), tree)) return false;
    if (!shop().BuyTalent(10, card, tree)) return false;
    player.ChangeDataSoldierTalentBranchIndices(card.SoldierRace, card.SoldierClass, tree);
    return true;
}

bool takeDailyReward(PlayerData& player, Random&) {
    int& day = player.PlayerDataFile.DailyCurrentDay;
    once(engine::join("daily reward ", day), [&] { player.AddGems(5 + day); });
    ++day;
    player.SavePlayerData();
    return true;
}

bool takeStar(PlayerData& player, Random&) {
    AchievementManagerController& achievements = *AchievementManagerController::Instance;
    for (const AchievementData& data : player.PlayerDataFile.PlayerAchievement) {
        const auto id = static_cast<ACHIEVEMENT>(data.AchievementID);
        const Achievement achievement = achievements.GetAchievement(id);
        if (achievement.GotReward || achievement.ProcessCount < achievement.MaxRequireProcess) continue;
        achievements.ClaimBonusAchievement(id);
        achievements.UpdateAchievement(id);
        return true;
    }
    return false;
}

// The menu lets him do nothing else before.
bool chooseCardOfLevel(PlayerData& player, Random& dice) {
    const Kind card = any(player.BonusSoldierKinds, dice);
    player.UnlockCharacterCard(card);
    player.SetOffBonusCharacter();
    player.IncreaseSyncXp();
    return true;
}

bool changeDeck(PlayerData& player, Random& dice) {
    auto& deck = EQUIPPMENT_SLOTS::SOLDIER_CLASSES.get()[0];
    const Kind& card = any(player.UnlockSoldierKinds, dice);
    if (!unitClass(card.SoldierClass).isCard() || std::ranges::count(deck, card.SoldierClass)) return false;
    const auto slot = static_cast<std::size_t>(dice.below(0, static_cast<int>(deck.size())));
    deck[slot] = card.SoldierClass;
    EQUIPPMENT_SLOTS::SOLDIER_RACES.get()[0][slot] = card.SoldierRace;
    player.SavePlayerDeckData(0);
    return true;
}

struct Deed {
    std::string_view name;
    bool (*act)(PlayerData&, Random&);
};

const std::vector<Deed> kDeeds{
    {"buys a card", buyCard},
    {"buys a golden skin", buyGoldenSkin},
    {"buys a map", buyMap},
    {"buys stickers", buyStickers},
    {"buys a talent", buyTalent},
    {"buys a tome", [](PlayerData&, Random&) { return shop().BuyXpTomeBook(XP_TOME_BOOK::LEVEL_1, 7); }},
    {"buys coins", [](PlayerData&, Random&) { return shop().BuyTradingCoin(5, 50); }},
    {"buys talent stones", [](PlayerData&, Random&) { return shop().BuyTradingTalentStone(5, 20); }},
    {"buys energy", [](PlayerData&, Random&) { return shop().BuyFullStamina(); }},
    {"takes a daily reward", takeDailyReward},
    {"takes a star", takeStar},
    {"changes his deck", changeDeck},
    {"changes his name",
     [](PlayerData& player, Random& dice) {
         player.PlayerDataFile.PlayerName = engine::join("Marigold ", dice.below(0, 1000));
         player.SavePlayerData();
         return true;
     }},
};

void offerCards(PlayerData& player) {
    std::vector<Kind> kinds = DesignHelper::GetDesignUnlockNewCharacterByLevel(player.PlayerDataFile.Level);
    std::erase_if(kinds, [&](const Kind& kind) {
        return hasUnit(player.UnlockSoldierKinds, kind) || hasUnit(player.BonusSoldierKinds, kind);
    });
    if (kinds.size() > 3) kinds.resize(3);
    if (!kinds.empty()) player.setOnBonusCharacter(kinds);
}

}  // namespace

std::string_view doSomething(PlayerData& player, Random& dice) {
    if (!player.BonusSoldierKinds.empty()) return chooseCardOfLevel(player, dice) ? "chooses a card" : "";
    const Deed& deed = any(kDeeds, dice);
    return deed.act(player, dice) ? deed.name : "";
}

void beginBattle(PlayerData& player) {
    player.AddStaminaForEnterBattle(-DesignHelper::GetDesignStaminaCostPerBattle());
    player.IncreaseSyncGameProcessPerBattle(1);
}

// As BattleResult does it.
void endBattle(PlayerData& player, Random& dice) {
    const bool isWon = dice.chance(60);
    player.IncreaseUsingUnit(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN, 3);
    player.AddImmediateBonusAfterBattle(isWon ? 25 : -std::min(25, player.PlayerDataFile.TrophyEXP), dice.below(0, 20),
                                        dice.below(0, 5), 0);
    if (player.IncreasePlayerXP(dice.below(10, 70))) offerCards(player);
    isWon ? player.IncreaseWinCount() : player.DecreaseWinCount();
}
