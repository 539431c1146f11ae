#pragma once
// Makes the player one who has played for weeks and has a bit of everything, for pictures of the menu.
#include "design/DesignHelper.h"
#include "names/Cards.h"
#include "profile/PlayerData.h"

inline void makeVeteran(PlayerData& player) {
    SavedPlayerData& profile = player.PlayerDataFile;
    profile.PlayerName = "Marigold";
    profile.WinnerAnnouncer = "For the hill and the hay!";
    profile.Level = 8;
    profile.Design_Data = DesignHelper::GetDesignPlayerData(profile.Level);
    profile.LevelXP = profile.Design_Data.NextLevelExpPoint * 3 / 5;
    profile.TrophyEXP = 1284;
    profile.Money = 365;
    profile.Coin = 12480;
    profile.TalentStone = 48;
    profile.TotalWin = 61;
    profile.TotalLose = 48;
    profile.RemainStaminaForEnterBattle = 18;
    profile.LastestTimeGiveStamina = player.world().clock().utcNow();
    profile.DailyDateDayBeginTimeData = player.world().clock().localNow().endOfDay();
    profile.IsPassedGamePlayTutorial = profile.IsPassedMenuTutorial = profile.IsRatedGame = true;
    player.UnlockMap = {MINI_MAP::HOLLY, MINI_MAP::ICE, MINI_MAP::SMUG, MINI_MAP::VOLCANO};
    profile.SelectedMiniMap = MINI_MAP::ICE;
    for (int level : {0, 2, 3})
        profile.PlayerTrophyTomeBookRemain.push_back({static_cast<TROPHY_TOME_BOOK>(level), 4 - level});
    const auto& kinds = ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS;
    for (std::size_t i = 0; i < kinds.size(); i += 2)
        if (std::ranges::find(player.UnlockSoldierKinds, kinds[i].SoldierClass, &CharacterSoldierKind::SoldierClass) ==
            player.UnlockSoldierKinds.end())
            player.UnlockCharacterCard(kinds[i]);
    player.SavePlayerData();
}
