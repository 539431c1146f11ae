#pragma once
// What is kept of a battle once it is over.
#include "profile/SavedBattle.h"

class GameManagerController;

// Takes the commands out of the battle; a second call finds none.
SavedBattleData takeBattleData(GameManagerController& battle);
SavedBattleResultData battleResult(const GameManagerController& battle);
// Into the battle history, which keeps the last few. Nobody waits for it.
void SaveBattleData(GameManagerController& battle, StatisticsInformation statistics);
