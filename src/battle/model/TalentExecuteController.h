#pragma once
// The talents of one unit kind, as the host model meets them: they see every hit that a unit with damage talents deals
// or takes, may change it, and then carry it out. Made by battle/model/talents, kept in the unit's design record, and
// shared by all units that were built from that record.
#include "battle/model/IServerBattleObject.h"
#include "battle/protocol/BattleTypes.h"
#include "names/CharacterSoldierKind.h"

class ServerSoldier;
class Talent;

struct DealDamage {
    int damage;
    ServerSoldier& attacker;
    IServerBattleObject& target;
};

class TalentExecuteController {
public:
    explicit TalentExecuteController(const CharacterSoldierKind& kind) : SoldierKind(kind) {}
    virtual ~TalentExecuteController() = default;

    // Whether the chosen branches of the levels from 1 up to this one hold a talent. Call the hooks below only then.
    virtual bool IsHaveAnyTalentsAtLevel(int level) const = 0;
    // Injures the target with what the talents leave of the damage.
    virtual void ExecuteAtDealDamage(int level, DealDamage hit) = 0;
    // Takes what the talents leave of the damage from the unit's hit points. Sends no injury command.
    virtual void ExecuteAtTakeDamage(int level, ServerSoldier& unit, Hit hit) = 0;
    // The chosen talent of that kind that a unit of this level has, or null.
    virtual const Talent* GetTalent(int level, TALENT_ID talentID) const = 0;

    CharacterSoldierKind SoldierKind;
};
