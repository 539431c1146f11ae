// The end of a battle: who cheers, what the player wins, and what is kept of it.
#include "battle/client/ClientKingdom.h"
#include "battle/client/IBattleScreen.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/model/ZaviVaviraGameUtil.h"
#include "battle/session/BattleRecord.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkManager.h"
#include "battle/session/OuterDelayMethodController.h"
#include "design/DesignHelper.h"
#include "engine/base/Log.h"
#include "names/GameSettings.h"
#include "profile/AchievementManagerController.h"
#include "profile/PlayerData.h"
#include "services/AudioController.h"

namespace {

constexpr float kUntilEndScreen = 3;  // seconds

int draw(const DropRate& rate, engine::Random& dice) {
    return ZaviVaviraGameUtil::GetCurrencyBonusAccorrdingDropRate(rate.percent, rate.most, rate.least, dice);
}

BattleBonus winnings(bool isWin, int scores, const PlayerData& player, engine::Random& dice) {
    BattleBonus bonus;
    const int trophies = player.PlayerDataFile.Design_Data.TrophyBonusPerBattle;
    bonus.Trophy = isWin ? trophies : -trophies;
    // A battle that was entered without energy brings no currencies.
    if (std::exchange(PLAYER_SCENE_DATA::IS_PLAY_WITHOUT_REWARD.get(), false)) return bonus;
    bonus.Money = draw(DesignHelper::GetCoinDropRateDesign(), dice) * scores;
    bonus.TalentStone = draw(DesignHelper::GetTalentStoneDropRateDesign(), dice) * scores;
    bonus.FourLeaf = draw(DesignHelper::GetLuckyLeafDropRateDesign(), dice) * scores;
    return bonus;
}

int experience(int scores, const PlayerData& player) {
    const auto& design = player.PlayerDataFile.Design_Data;
    return scores > 0 ? design.BreakWallsXpPerBattle + (scores - 1) * design.BreakCastleXpPerBattle : 0;
}

// With what the books add that were spent on this battle.
void pay(bool isWin, int xp, BattleBonus& bonus, PlayerData& player) {
    const float xpFactor = std::exchange(PLAYER_SCENE_DATA::XP_TOME_BOOK_BONUS.get(), 0);
    const int moreTrophies = std::exchange(PLAYER_SCENE_DATA::TROPHY_TOME_BOOK_BONUS.get(), 0);
    if (isWin) {
        if (xpFactor > 0) xp = engine::roundToInt(static_cast<float>(xp) * xpFactor);
        bonus.TrophyExtra = moreTrophies;
        player.IncreaseWinCount();
    } else {
        player.DecreaseWinCount();
    }
    player.AddImmediateBonusAfterBattle(bonus.Trophy + bonus.TrophyExtra, bonus.Money, bonus.TalentStone,
                                        bonus.FourLeaf);
    player.IncreasePlayerXP(xp);
}

void reportAchievements(bool isWin, const BattleSide& home, const BattleSide& enemy,
                        std::span<const UnitStatisticsInformation> units, const PlayerData& player) {
    AchievementManagerController* achievements = AchievementManagerController::Instance;
    if (!achievements) return;
    std::vector<CharacterSoldierKind> deck;
    for (const CharacterSoldierKind& kind : home.Deck)
        deck.push_back(player.GetDataSoldierWithSkinAndTalents(kind.SoldierRace, kind.SoldierClass));
    achievements->ReportCompleteBattle(home.PlayerLevel, enemy.PlayerLevel, isWin, home.HasWall, deck, units);
}

}  // namespace

void KingdomManagerClient::EndGameProcess(bool isWin) {
    if (AudioController* audio = AudioController::Instance) {
        audio->ResetAudioInGame();
        audio->StopCastleBreakFireSound();
        audio->FadeOutMusic(kUntilEndScreen);
    }
    (isWin ? home_ : enemy_)->Victory();
    (isWin ? enemy_ : home_)->Lose();

    if (std::exchange(isTitanWarning_, false)) IBattleScreen::current().StopWarningTitanAppearance(true);

    GameManagerController& battle = *GameManagerController::Instance;
    const BattleSide &home = home_->side(), &enemy = enemy_->side();
    const bool isReplay = battle.IsIntoReplayMode(), isTutorial = GAME_SETTING::GAME_MODE == GAME_MODE::TUTORIAL;
    IBattleScreen& screen = IBattleScreen::current();
    BattleBonus bonus;
    if (PlayerData* player = PlayerData::Instance) {
        bonus = winnings(isWin, home.Scores, *player, world().sim);
        if (!isReplay) {
            Statistics.SetEndBattleData(home.Name, enemy.Name, home.Scores, enemy.Scores,
                                        battle.Pace.BattleTimeManager.BattleTime);
            const StatisticsInformation statistics = Statistics.GetFullStatisticData();
            screen.AssignStatisticData(statistics);
            pay(isWin, experience(home.Scores, *player), bonus, *player);
            if (isTutorial) player->PlayerDataFile.IsPassedGamePlayTutorial = true;
            reportAchievements(isWin, home, enemy, statistics.PlayerUnitStatistics, *player);
            int& battles = player->PlayerDataFile.SyncStorageNumberBattles;  // since the last upload
            battles = battles % GAME_SETTING::NUMBER_BATTLES_TO_UPLOAD_TO_STORAGE + 1;
            player->SavePlayerData();
        }
    }
    if (!isReplay && !isTutorial) start(saveBattle());

    screen.ResetSlots(home.ClientID);
    screen.InitializeGUIEndBattle(isWin, home.Scores, bonus);
    battle.OuterDelayMethod_GC->AddNewDelayMethod(
        [isReplay] {
            if (NetworkManager* network = NetworkManager::Instance; network && !isReplay) network->StopConnecting();
            IBattleScreen::current().PlayEndBattleAnim();
        },
        kUntilEndScreen);
    if (GAME_SETTING::GAME_MODE == GAME_MODE::ONLINE) engine::log::info("<>===### Battle Real End Trip");
}

// The other commands of the last frame belong to the record too.
engine::Routine KingdomManagerClient::saveBattle() {
    co_await engine::endOfFrame();
    SaveBattleData(*GameManagerController::Instance, Statistics.GetFullStatisticData());
}
