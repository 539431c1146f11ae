#pragma once
// Talents stand on a higher floor than the design records that they change.

struct CharacterSoldierKind;
struct Ser_Soldier;

// Gives the record its TalentExecution for the kind's chosen branches and lets the stat talents up to record.Level
// change its figures. battle/model/talents sets it before any battle starts; without it no unit has talents.
using TalentHook = void (*)(const CharacterSoldierKind& kind, Ser_Soldier& record);
inline TalentHook talentHook = nullptr;
