#include "battle/session/BattleRecord.h"

#include "battle/session/GameManagerController.h"
#include "battle/session/PipeCommandController.h"
#include "engine/base/Log.h"
#include "profile/GameDataHelper.h"
#include "services/SaveQueue.h"

namespace {
SavedBattleData sidesOf(const GameManagerController& battle) {
    SavedBattleData data;
    data.IsHost = battle.GetFlipFromWorld().x > 0;  // who took the battle over still sees it as a guest
    if (const BattleSide* home = battle.Sides.home()) {
        data.HomeClientID = home->ClientID;
        data.HomeTrophyScore = home->TrophyScore;
    }
    if (const BattleSide* enemy = battle.Sides.enemy()) {
        data.ClientID = enemy->ClientID;
        data.ClientTroyScore = enemy->TrophyScore;
    }
    return data;
}

// The stored form of a deck is three lists that belong together.
void divide(std::span<const CharacterSoldierKind> deck, std::vector<SOLDIER_RACE>& races,
            std::vector<SOLDIER_CLASS>& classes, std::vector<SOLDIER_SKIN_TYPE>& skins) {
    for (const CharacterSoldierKind& kind : deck) {
        races.push_back(kind.SoldierRace);
        classes.push_back(kind.SoldierClass);
        skins.push_back(kind.SoldierSkinType);
    }
}

std::string textOf(const CommandRecord& record, const CommandRecord::Group& group, Digits digits) {
    return PipeCommand{group.frameIndex, record.commandsOf(group)}.ExportToNetWorkData(digits);
}
// Both devices keep the same record.
Digits digitsOf(const GameManagerController& battle) {
    return battle.kind().isOnline() ? Digits::VISIBLE : Digits::ALL;
}

// A battle on its way into the history.
class Saving {
public:
    Saving(GameManagerController& battle, StatisticsInformation statistics)
        : commands_(sidesOf(battle)),
          record_(std::exchange(battle.PipeCommand_GC->Record, {})),
          digits_(digitsOf(battle)),
          result_(battleResult(battle)),
          statistics_(std::move(statistics)) {}

    // As much as a slow phone does beside a frame; false when all is done.
    bool goOn() {
        if (!file_)
            begin();
        else if (next_ < record_.groups().size())
            addPart();
        else if (!std::exchange(isSaved_, true))
            save();
        else
            return GameDataHelper::CleanRedundantBattleDataDirectories(), false;
        return true;
    }

private:
    void begin() {
        record_.sort();
        for (const CommandRecord::Group& group : record_.groups())
            commands_.BattleDataIndex.push_back(static_cast<float>(group.frameIndex));
        commands_.SaveGameId = GameDataHelper::GetNewBattleHistoryDirectoryPath().number;
        file_.emplace(commands_);
    }
    // The first ones are small: browsers compile what is called for the first time.
    void addPart() {
        constexpr std::size_t kFirst = 1'000, kMost = 12'000;  // bytes
        part_ = std::clamp(2 * part_, kFirst, kMost);
        for (; next_ < record_.groups().size() && file_->waiting() < part_; ++next_)
            file_->add(textOf(record_, record_.groups()[next_], digits_));
        file_->pack();
    }
    void save() {
        if (!GameDataHelper::SaveBattleData(std::move(*file_), result_, statistics_))
            engine::log::error("<>===## SAVE BATTLE RESULT ERROR: battle ", result_.SaveGameId, " is not whole");
    }

    SavedBattleData commands_;
    CommandRecord record_;
    Digits digits_;
    SavedBattleResultData result_;
    StatisticsInformation statistics_;
    std::optional<LongSave> file_;
    std::size_t next_ = 0, part_ = 0;
    bool isSaved_ = false;
};
}  // namespace

SavedBattleData takeBattleData(GameManagerController& battle) {
    SavedBattleData data = sidesOf(battle);
    CommandRecord record = std::exchange(battle.PipeCommand_GC->Record, {});
    record.sort();
    data.BattleData.reserve(record.groups().size());
    for (const CommandRecord::Group& group : record.groups()) {
        data.BattleDataIndex.push_back(static_cast<float>(group.frameIndex));
        data.BattleData.push_back(textOf(record, group, digitsOf(battle)));
    }
    return data;
}

SavedBattleResultData battleResult(const GameManagerController& battle) {
    SavedBattleResultData result;
    if (const BattleSide* home = battle.Sides.home()) {
        result.HomeClientID = home->ClientID;
        result.HomeName = home->Name;
        result.HomeClientScores = home->Scores;
        result.HomeClientAnnounce = home->Announce;
        divide(home->Deck, result.HomeClientRaces, result.HomeClientClasses, result.HomeSkinTypes);
    }
    if (const BattleSide* enemy = battle.Sides.enemy()) {
        result.ClientID = enemy->ClientID;
        result.ClientName = enemy->Name;
        result.ClientScores = enemy->Scores;
        result.ClientAnnounce = enemy->Announce;
        divide(enemy->Deck, result.ClientRaces, result.ClientClasses, result.ClientSkinTypes);
    }
    return result;
}

void SaveBattleData(GameManagerController& battle, StatisticsInformation statistics) {
    battle.world().part<SaveQueue>().addParts(
        [saving = std::make_shared<Saving>(battle, std::move(statistics))] { return saving->goOn(); });
}
