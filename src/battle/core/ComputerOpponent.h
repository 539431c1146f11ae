#pragma once
// The computer opponent stands on a higher floor than the battle that it joins.
class GameManagerController;

// Adds the opponent of an offline or tutorial battle to its scene, before the battle starts. battle/ai sets it; null
// while the program has none.
using ComputerOpponentFactory = void (*)(GameManagerController& battle);
inline ComputerOpponentFactory AddComputerOpponent = nullptr;
