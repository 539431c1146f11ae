#include "tools/battle/BattleRun.h"

#include <chrono>
#include <map>

#include "battle/ai/AIManager.h"
#include "battle/model/HostServerGameManager.h"
#include "battle/model/ServerSoldier.h"
#include "battle/session/BattleRecord.h"
#include "engine/base/Log.h"
#include "engine/templates/Template.h"
#include "names/UnitClass.h"
#include "profile/Decks.h"
#include "profile/GameDataHelper.h"
#include "profile/PlayerData.h"
#include "services/ChangingSettings.h"
#include "tools/battle/Player.h"

namespace {

constexpr float kSecondsOfLoading = 10;  // more than any battle takes until its clock runs
constexpr float kEndless = 60, kStuck = 60;

class LoggedViews : public engine::Component, public IBattleClient {
public:
    explicit LoggedViews(const CommandLog& log) : log_(log) {}
    void Initialize() override {}
    void InitializeKingdom() override {}
    void UpdateClient(float) override {}
    void OnExecuteCommands(std::uint32_t frame, const Command& command) override {
        log_(world().time(), frame, command);
    }

private:
    const CommandLog& log_;
};

// Looks once a second for teams that neither move nor lose anybody, and for a bot that saves its stamina for ever.
class Watch {
public:
    void look(const HostServerGameManager& host, float time, BattleReport& report) {
        for (const auto& kingdom : host.ServerKingdoms) {
            for (const ServerTeamSoldier* team : kingdom->TeamSoldiers) {
                if (team->TeamBestJob == SOLDIER_CLASS::BOW_MAN || team->Soldiers.empty()) continue;
                float trace = 0;
                for (const ServerSoldier* unit : team->Soldiers)
                    trace +=
                        unit->GetPosition().x * 7 + unit->GetPosition().y + static_cast<float>(unit->GetCurrentHP());
                Seen& seen = teams_[{kingdom->KingdomID, team->TeamID}];
                bool isFighting = team->Soldiers[0]->State == SOLDIER_STATE::ATTACK;
                if (seen.trace != trace || isFighting)
                    seen = {trace, time, false};
                else if (time - seen.since > kEndless && !seen.isCounted)
                    seen.isCounted = true, ++report.endlessTeams;
            }
        }
        const ServerKingdom* bot = host.GetKingdom(AIManager::ClientID);
        if (!bot) return;
        if (bot->TeamCount != botTeams_ || bot->Level != botLevel_) {
            botTeams_ = bot->TeamCount;
            botLevel_ = bot->Level;
            botActed_ = time;
        }
        if (time - botActed_ > kStuck) report.isBotStuck = true;
    }

private:
    struct Seen {
        float trace = 0, since = 0;
        bool isCounted = false;
    };
    std::map<std::pair<int, int>, Seen> teams_;
    int botTeams_ = 0, botLevel_ = 0;
    float botActed_ = 0;
};

Deck randomDeck(engine::Random& dice) {
    Deck deck;
    for (std::size_t i = 0; i < deck.size();) {
        auto soldierClass = static_cast<SOLDIER_CLASS>(dice.below(0, engine::enumCount<SOLDIER_CLASS>));
        const UnitClass& unit = unitClass(soldierClass);
        bool isNew = std::none_of(deck.begin(), deck.begin() + static_cast<std::ptrdiff_t>(i),
                                  [&](const auto& kind) { return kind.SoldierClass == soldierClass; });
        if (!unit.isCard() || !isNew) continue;
        deck[i] = {unit.Race, soldierClass};
        // One after the other: as arguments of one call, each compiler would throw them in an order of its own.
        const int second = dice.below(0, 2), third = dice.below(0, 2);
        deck[i++].SetTalentBranchIndices(0, second, third);
    }
    return deck;
}

}  // namespace

BattleOptions randomBattle(BattleOptions battle, engine::Random& dice) {
    battle.level = dice.within(1, 15);
    battle.map = static_cast<MINI_MAP>(dice.below(0, engine::enumCount<MINI_MAP>));
    battle.deck = randomDeck(dice);
    battle.opponent = randomDeck(dice);
    return battle;
}

std::size_t BattleReport::streamBytes() const {
    std::size_t size = 0;
    for (const std::string& group : commands.BattleData) size += group.size();
    return size;
}

std::string BattleReport::hash() const {
    std::uint64_t hash = 0xcbf29ce484222325;
    for (const std::string& group : commands.BattleData)
        for (char c : group) hash = (hash ^ static_cast<unsigned char>(c)) * 0x100000001b3;
    std::string text;
    for (int shift = 60; shift >= 0; shift -= 4) text += "0123456789abcdef"[hash >> shift & 15];
    return text;
}

std::string BattleReport::text() const {
    return engine::join("{\"winner\":\"", winner, "\",\"seconds\":", seconds, ",\"score_home\":", scoreHome,
                        ",\"score_away\":", scoreAway, ",\"steps\":", steps, ",\"times_real_time\":", timesRealTime,
                        ",\"stream_bytes\":", streamBytes(), ",\"hash\":\"", hash(), "\"}");
}

HeadlessBattle::HeadlessBattle(const BattleOptions& options, const CommandLog& log)
    : options_(options), world_({options.seed, {}}), use_(world_), log_(log) {
    world_.clock().set(engine::DateTime::of(2000, 1, 1));  // the record carries the time of day
    GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
    PLAYER_SCENE_DATA::SLOTS = options.deck;
    PLAYER_SCENE_DATA::SELECTED_MINI_MAP = options.map;
    PlayerData& profile = world_.create("PlayerData").add<PlayerData>();
    profile.PlayerDataFile.PlayerName = "Home";
    profile.PlayerDataFile.Level = options.level;
    profile.PlayerDataFile.EquippedSkinTypes.assign(options.deck.begin(), options.deck.end());  // with their talents
    for (const CharacterSoldierKind& card : options.deck)
        profile.PlayerDataFile.TalentUnlockableDataList.push_back(
            {card.SoldierRace, card.SoldierClass, {card.TalentBranchSelectedIndices}});

    engine::SceneObject& scene = world_.create("Battle");
    battle_ = &scene.add<GameManagerController>();
    if (!options.isPaid && !options.isShown) battle_->Result_GC = nullptr;
    if (options.isShown) engine::load<engine::Template>("layouts/battle/views")->spawn();
    if (log_) battle_->Client_GC = &scene.add<LoggedViews>(log_);
    home_ = std::make_unique<Player>(Side::HOME, options_);
    if (options.opponent)
        away_ = std::make_unique<AwayPlayer>(options_);
    else
        addComputerOpponent(*battle_);
    world_.step();
    if (away_) away_->join(*battle_);
}

HeadlessBattle::~HeadlessBattle() {
    battle_->IsCompleteBattle = true;  // nobody pays for a battle that stopped at its limit
}

float HeadlessBattle::seconds() const { return battle_->Pace.BattleTimeManager.BattleTime; }

bool HeadlessBattle::step() {
    if (battle_->IsCompleteBattle || seconds() >= options_.limit) return false;
    world_.step();
    if (!battle_->Pace.BattleTimeManager.Running)
        return !battle_->IsCompleteBattle && world_.time() < kSecondsOfLoading;
    if (!isFighting_ && away_) away_->startFight(*battle_);
    isFighting_ = true;
    home_->update(*battle_);
    if (away_) away_->update(*battle_);
    return true;
}

BattleReport runBattle(const BattleOptions& options, const CommandLog& log) {
    BattleReport report;
    int failuresBefore = engine::log::failureCount();
    auto begin = std::chrono::steady_clock::now();
    HeadlessBattle run(options, log);
    Watch watch;
    while (run.step())
        if (run.world().frame() % 50 == 0) watch.look(*run.battle().host(), run.seconds(), report);
    std::chrono::duration<double> taken = std::chrono::steady_clock::now() - begin;

    GameManagerController& battle = run.battle();
    const BattleSide *home = battle.Sides.home(), *away = battle.Sides.enemy();
    if (battle.IsCompleteBattle) report.winner = home->HasCastle ? "home" : "away";
    report.seconds = run.seconds();
    if (home) report.scoreHome = home->Scores;
    if (away) report.scoreAway = away->Scores;
    report.steps = static_cast<std::int64_t>(run.world().frame());
    report.timesRealTime = run.world().time() / taken.count();
    report.failures = engine::log::failureCount() - failuresBefore;

    report.result = battleResult(battle);
    if (!options.isWritten) return report;
    // A finished battle that was paid has gone into the history, with its commands.
    bool isSaved = battle.Result_GC && battle.IsCompleteBattle;
    report.commands = isSaved ? GameDataHelper::LoadDataCommandById(1).value() : takeBattleData(battle);
    return report;
}
