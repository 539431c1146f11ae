#include "battle/result/BattleResult.h"

#include <algorithm>

#include "battle/model/ZaviVaviraGameUtil.h"
#include "battle/protocol/Command.h"
#include "battle/session/BattleRecord.h"
#include "battle/session/GameManagerController.h"
#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "names/GameSettings.h"
#include "names/UnitClass.h"
#include "profile/AchievementManagerController.h"
#include "profile/PlayerData.h"
#include "services/Analytics.h"

namespace {

BattleKind battleKind() { return GameManagerController::Instance->kind(); }

// ---- boosters ----

template <class Book>
bool hasBook(const std::vector<Book>& books, int level) {
    return std::ranges::any_of(books,
                               [&](const Book& book) { return static_cast<int>(book.ID) == level && book.number > 0; });
}

// One of each kind that the player has chosen, as long as he has any.
void spendBooks(PlayerData& player) {
    const SavedPlayerData& data = player.PlayerDataFile;
    if (hasBook(data.PlayerXpTomeBookRemain, data.PrevUseXpTomeBook)) {
        const auto book = static_cast<XP_TOME_BOOK>(data.PrevUseXpTomeBook);
        player.AddXpTomeBook(book, -1);
        PLAYER_SCENE_DATA::XP_TOME_BOOK_BONUS = DesignHelper::GetXpTomeBookBonus(book);
    }
    if (hasBook(data.PlayerTrophyTomeBookRemain, data.PrevUseTrophyTomeBook)) {
        const auto book = static_cast<TROPHY_TOME_BOOK>(data.PrevUseTrophyTomeBook);
        player.AddTrophyTomeBook(book, -1);
        PLAYER_SCENE_DATA::TROPHY_TOME_BOOK_BONUS = DesignHelper::GetTrophyTomeBookBonus(book);
    }
}

// What was agreed for this battle ends with it.
struct Boosters {
    float experience = std::exchange(PLAYER_SCENE_DATA::XP_TOME_BOOK_BONUS.get(), 0);
    int trophies = std::exchange(PLAYER_SCENE_DATA::TROPHY_TOME_BOOK_BONUS.get(), 0);
    bool isWithoutReward = std::exchange(PLAYER_SCENE_DATA::IS_PLAY_WITHOUT_REWARD.get(), false);
};

// ---- winnings ----

int draw(const DropRate& rate, engine::Random& dice) {
    return ZaviVaviraGameUtil::GetCurrencyBonusAccorrdingDropRate(rate.percent, rate.most, rate.least, dice);
}

int experience(int scores, const Ser_PlayerDesignData& design) {
    return scores > 0 ? design.BreakWallsXpPerBattle + (scores - 1) * design.BreakCastleXpPerBattle : 0;
}

// The menu lets the player choose one of them.
void offerNewKinds(PlayerData& player) {
    std::vector<CharacterSoldierKind> kinds =
        DesignHelper::GetDesignUnlockNewCharacterByLevel(player.PlayerDataFile.Level);
    std::erase_if(kinds, [&](const CharacterSoldierKind& kind) {
        auto isSame = [&](const CharacterSoldierKind& other) { return other.SoldierClass == kind.SoldierClass; };
        return std::ranges::any_of(player.UnlockSoldierKinds, isSame) ||
               std::ranges::any_of(player.BonusSoldierKinds, isSame);
    });
    const auto most = static_cast<std::size_t>(DesignHelper::GetDesignNumberBonusCharacterToReward());
    if (kinds.size() > most) kinds.resize(most);
    if (!kinds.empty()) player.setOnBonusCharacter(kinds);
}

}  // namespace

void BattleResult::created() {
    VornGameObject::created();
    CreateSingleton(Instance, false, false);
    GameManagerController::Instance->Result_GC = this;
    // The tables of its end are read now, for then it has no time for them.
    DesignHelper::GetCoinDropRateDesign();
    DesignHelper::GetDesignNeedUpDropRank(1, 0, 0);
}

void BattleResult::OnExecuteCommands(const Command& command) {
    const BattleSides& sides = GameManagerController::Instance->Sides;
    if (!sides.home() || !sides.enemy()) return;
    if (command.as<BattleReady>())
        Statistics.Initialize(sides.home()->SoldierKinds(), sides.enemy()->SoldierKinds());
    else if (const auto* over = command.as<BattleOver>())
        end(over->LoserID != sides.homeID(), *sides.home(), *sides.enemy());
    else
        count(command);
}

// ---- the start ----

void BattleResult::update(float) {
    if (GameManagerController::Instance->Pace.isFightOn() && !std::exchange(hasBegun_, true)) begin();
}

void BattleResult::begin() {
    PlayerData* player = PlayerData::Instance;
    if (!player || battleKind().isReplay()) return;
    IAnalytics::get().LogEventBattleTripsStartBattle(player->PlayerDataFile.Level);
    if (battleKind().isOnline()) IAnalytics::get().LogEventBattleRealTripStartBattle(player->PlayerDataFile.Level);
    if (battleKind().isLesson()) return;
    player->AddStaminaForEnterBattle(-DesignHelper::GetDesignStaminaCostPerBattle());
    player->IncreaseSyncGameProcessPerBattle(1);
    spendBooks(*player);
}

// ---- during the battle ----

CharacterSoldierKind BattleResult::kindOf(const BattleSide& side, int team) const {
    const auto& teams = teams_[side.IsHome ? 0 : 1];
    auto found = teams.find(team);
    return found == teams.end() ? CharacterSoldierKind() : found->second;
}

void BattleResult::countDeployment(const BattleSide& side, int team, const CharacterSoldierKind& kind) {
    const auto [race, soldierClass] = std::pair(kind.SoldierRace, kind.SoldierClass);
    teams_[side.IsHome ? 0 : 1][team] = kind;
    Statistics.StatisticDeploy(1, race, soldierClass, side.IsHome);
    Statistics.StatisticTotalEnergy(static_cast<float>(side.design(race, soldierClass, 1).Cost), race, soldierClass,
                                    side.IsHome);
    PlayerData* player = PlayerData::Instance;
    if (player && side.IsHome && !battleKind().isReplay() && unitClass(soldierClass).isCard())
        player->IncreaseUsingUnit(race, soldierClass, 1);
}

void BattleResult::count(const Command& command) {
    const BattleSides& sides = GameManagerController::Instance->Sides;
    AchievementManagerController* achievements = AchievementManagerController::Instance;
    if (const auto* team = command.as<TeamStartDeploy>()) {
        if (const BattleSide* side = sides.find(team->ClientID))
            countDeployment(*side, team->TeamID, {team->Race, team->Class});
    } else if (const auto* kill = command.as<StatisticsKill>()) {
        const BattleSide* side = sides.find(kill->Unit.ClientID);
        if (!side) return;
        const CharacterSoldierKind kind = kindOf(*side, kill->Unit.TeamID);
        Statistics.StatisticKill(1, kind.SoldierRace, kind.SoldierClass, side->IsHome);
    } else if (const auto* damage = command.as<StatisticsDamage>()) {
        const BattleSide* side = sides.find(damage->Unit.ClientID);
        if (!side) return;
        const CharacterSoldierKind kind = kindOf(*side, damage->Unit.TeamID);
        Statistics.StatisticDmgBuilding(damage->Power, kind.SoldierRace, kind.SoldierClass, side->IsHome);
    } else if (const auto* skill = command.as<SoldierSkill>()) {
        const BattleSide* side = sides.find(skill->Unit.ClientID);
        if (achievements && side && side->IsHome) achievements->ReportUnitShowSkill(kindOf(*side, skill->Unit.TeamID));
    } else if (const auto* hit = command.as<SoldierInjure>()) {
        const BattleSide* side = sides.find(hit->Unit.ClientID);
        if (!achievements || !side || side->IsHome) return;
        const CharacterSoldierKind attacker(hit->Race, hit->Class);
        achievements->ReportUnitAttackSuccessful(attacker, false, false, hit->Power, side->Level);
        if (hit->Hp <= 0) achievements->ReportUnitKillEnemy(attacker, kindOf(*side, hit->Unit.TeamID), false, false);
    } else if (const auto* blow = command.as<PillarInjure>()) {
        const BattleSide* side = sides.find(blow->Pillar.ClientID);
        if (!achievements || !side || side->IsHome) return;
        const CharacterSoldierKind attacker(blow->Race, blow->Class);
        const bool isCastle = blow->Pillar.PillarID == 0;
        achievements->ReportUnitAttackSuccessful(attacker, !isCastle, isCastle, blow->Power, side->Level);
        if (blow->Hp <= 0) achievements->ReportUnitKillEnemy(attacker, {}, !isCastle, isCastle);
    }
}

// ---- the end ----

void BattleResult::end(bool isWin, const BattleSide& home, const BattleSide& enemy) {
    PlayerData* player = PlayerData::Instance;
    if (std::exchange(isOver_, true) || !player || battleKind().isReplay()) return;
    const Ser_PlayerDesignData design = player->PlayerDataFile.Design_Data;
    const Boosters boosters;
    Bonus.Trophy =
        isWin ? design.TrophyBonusPerBattle : -std::min(design.TrophyBonusPerBattle, player->PlayerDataFile.TrophyEXP);
    if (!boosters.isWithoutReward) {
        engine::Random& dice = world().sim;
        Bonus.Money = draw(DesignHelper::GetCoinDropRateDesign(), dice) * home.Scores;
        Bonus.TalentStone = draw(DesignHelper::GetTalentStoneDropRateDesign(), dice) * home.Scores;
        Bonus.FourLeaf = draw(DesignHelper::GetLuckyLeafDropRateDesign(), dice) * home.Scores;
    }

    Statistics.SetEndBattleData(home.Name, enemy.Name, home.Scores, enemy.Scores,
                                GameManagerController::Instance->Pace.BattleTimeManager.BattleTime);
    int xp = experience(home.Scores, design);
    if (isWin) {
        if (boosters.experience > 0) xp = engine::roundToInt(static_cast<float>(xp) * boosters.experience);
        Bonus.TrophyExtra = boosters.trophies;
    }
    player->AddImmediateBonusAfterBattle(Bonus.Trophy + Bonus.TrophyExtra, Bonus.Money, Bonus.TalentStone,
                                         Bonus.FourLeaf);
    if (player->IncreasePlayerXP(xp)) offerNewKinds(*player);
    isWin ? player->IncreaseWinCount() : player->DecreaseWinCount();  // ranks go by the level that he has now
    if (battleKind().isLesson()) player->PlayerDataFile.IsPassedGamePlayTutorial = true;
    int& battles = player->PlayerDataFile.SyncStorageNumberBattles;  // since the last upload
    battles = battles % GAME_SETTING::NUMBER_BATTLES_TO_UPLOAD_TO_STORAGE + 1;

    if (AchievementManagerController* achievements = AchievementManagerController::Instance) {
        std::vector<CharacterSoldierKind> deck;
        for (const CharacterSoldierKind& kind : home.Deck)
            deck.push_back(player->GetDataSoldierWithSkinAndTalents(kind.SoldierRace, kind.SoldierClass));
        achievements->ReportCompleteBattle(home.PlayerLevel, enemy.PlayerLevel, isWin, home.HasWall, deck,
                                           Statistics.GetFullStatisticData().PlayerUnitStatistics);
    }
    player->SavePlayerData();
    IAnalytics::get().LogEventBattleTripsEndBattle(player->PlayerDataFile.Level);
    if (battleKind().isOnline()) IAnalytics::get().LogEventBattleRealTripEndBattle(player->PlayerDataFile.Level);
    if (!battleKind().isLesson()) start(save());
}

// The other commands of the last frame belong to the record too.
engine::Routine BattleResult::save() {
    co_await engine::endOfFrame();
    SaveBattleData(*GameManagerController::Instance, Statistics.GetFullStatisticData());
}

void BattleResult::BreakOff(BATTLE_BREAK how) {
    PlayerData* player = PlayerData::Instance;
    if (std::exchange(isOver_, true) || !hasBegun_ || !player || !battleKind().isInEarnest()) return;
    const bool isWin = how == BATTLE_BREAK::OPPONENT_LEFT;
    const Boosters boosters;
    const int trophies = player->PlayerDataFile.Design_Data.TrophyBonusPerBattle;
    player->AddImmediateBonusAfterBattle(isWin ? trophies + boosters.trophies : -trophies, 0, 0, 0);
    if (isWin) {
        player->IncreaseWinCount();
        IAnalytics::get().LogEventDisconnectedWin();
    } else if (how == BATTLE_BREAK::CONNECTION_LOST) {
        player->DecreaseWinCount();
        IAnalytics::get().LogEventDisconnectedLose();
    }
}

COMPONENT(BattleResult) {}
