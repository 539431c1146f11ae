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

void write(CommandRecord record, SavedBattleData& data) {
    record.sort();
    for (const CommandRecord::Group& group : record.groups()) {
        data.BattleDataIndex.push_back(static_cast<float>(group.frameIndex));
        data.BattleData.push_back(PipeCommand{group.frameIndex, record.commandsOf(group)}.ExportToNetWorkData());
    }
}
}  // namespace

SavedBattleData takeBattleData(GameManagerController& battle) {
    SavedBattleData data = sidesOf(battle);
    write(std::exchange(battle.PipeCommand_GC->Record, {}), data);
    return data;
}

SavedBattleResultData battleResult(const GameManagerController& battle) {
    SavedBattleResultData result;
    if (const BattleSide* home = battle.Sides.home()) {
        result.HomeClientID = home->ClientID;
        result.HomeName = home->Name;
        result.HomeClientScores = home->Scores;
        result.HomeClientAnnounce = home->Announce;
        for (const CharacterSoldierKind& kind : home->Deck) {
            result.HomeClientRaces.push_back(kind.SoldierRace);
            result.HomeClientClasses.push_back(kind.SoldierClass);
            result.HomeSkinTypes.push_back(kind.SoldierSkinType);
        }
    }
    if (const BattleSide* enemy = battle.Sides.enemy()) {
        result.ClientID = enemy->ClientID;
        result.ClientName = enemy->Name;
        result.ClientScores = enemy->Scores;
        result.ClientAnnounce = enemy->Announce;
        for (const CharacterSoldierKind& kind : enemy->Deck) {
            result.ClientRaces.push_back(kind.SoldierRace);
            result.ClientClasses.push_back(kind.SoldierClass);
            result.ClientSkinTypes.push_back(kind.SoldierSkinType);
        }
    }
    return result;
}

void SaveBattleData(GameManagerController& battle, StatisticsInformation statistics) {
    battle.world().part<SaveQueue>().addLong(
        "record", [commands = sidesOf(battle), record = std::exchange(battle.PipeCommand_GC->Record, {}),
                   result = battleResult(battle), statistics = std::move(statistics)]() mutable {
            write(std::move(record), commands);
            if (!GameDataHelper::SaveBattleData(commands, result, statistics))
                engine::log::error("<>===## SAVE BATTLE RESULT ERROR: battle ", result.SaveGameId, " is not whole");
            GameDataHelper::CleanRedundantBattleDataDirectories();
        });
}
