#pragma once

// Made by the build from all that decides a battle; see cmake/BattleVersion.cmake. Whoever has another one never meets.
extern const char* const kBattleVersion;
