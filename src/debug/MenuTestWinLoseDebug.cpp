#include "debug/MenuTestWinLoseDebug.h"

#include "design/DesignHelper.h"
#include "engine/base/Log.h"
#include "engine/scene/ComponentTable.h"
#include "menu/shell/Menu.h"
#include "online/client/AccountFolder.h"
#include "profile/GameDataHelper.h"
#include "profile/PlayerData.h"

using namespace engine;

namespace {
void rebuildCards() {
    if (ICardsTab* cards = menuScreen().GetTabCardEquipment()) cards->Rebuild();
}
}  // namespace

void MenuTestWinLoseDebug::showNumbers() {
    WinTxt->setText(join("Win ", WinNumber));
    LoseTxt->setText(join("Lose ", LoseNumber));
}

void MenuTestWinLoseDebug::OnWinFullScoresBtnTouch() {
    ++WinNumber;
    showNumbers();
    CompleteABattle(true, 2);
}

void MenuTestWinLoseDebug::OnLoseBtnTouch() {
    ++LoseNumber;
    showNumbers();
    CompleteABattle(false, IsHasLoseScore->isOn() ? 1 : 0);
}

void MenuTestWinLoseDebug::CompleteABattle(bool, int scores) {
    PlayerData& player = *PlayerData::Instance;
    const Ser_PlayerDesignData& design = player.PlayerDataFile.Design_Data;
    int xp = 0;
    for (int score = 1; score <= scores; ++score)
        xp += score == 1 ? design.BreakWallsXpPerBattle : design.BreakCastleXpPerBattle;
    if (player.IncreasePlayerXP(xp)) {
        player.IncreasePlayerXP(DesignHelper::GetDesignBonusXPLevelUp(player.PlayerDataFile.Level - 1));
        rebuildCards();
    }
    menuScreen().RefreshTopGUI();
}

void MenuTestWinLoseDebug::ReturnToBegin() {
    WinNumber = LoseNumber = 0;
    showNumbers();
    PlayerData& player = *PlayerData::Instance;
    player.flush();  // nothing of the old player is written afterwards
    EmptyFoldier(GameDataHelper::GetGameDirectorySavePath(), online::folderOf(world()).filename());  // who he is
    player.LoadPlayerData();
    player.InitializePlayerDeckData();
    menuScreen().RefreshTopGUI();
    rebuildCards();
}

void MenuTestWinLoseDebug::EmptyFoldier(const files::Path& folder, const files::Path& kept) {
    std::vector<files::Path> folders;
    try {
        for (const auto& entry : std::filesystem::directory_iterator(folder))
            if (entry.path().filename() == kept)
                continue;
            else if (entry.symlink_status().type() == std::filesystem::file_type::directory)
                folders.push_back(entry.path());
            else
                std::filesystem::remove(entry.path());
    } catch (const std::exception& e) {
        engine::log::error("<>### DEBUG ERROR: ", e.what());
    }
    for (const files::Path& below : folders) EmptyFoldier(below);
}

COMPONENT(MenuTestWinLoseDebug) {
    NEEDS(WinTxt, LoseTxt, IsHasLoseScore);
    HANDLES(OnWinFullScoresBtnTouch, OnLoseBtnTouch, OnDeleteDataTouch);
}
