#pragma once
// The talents that act while a unit fights: they see every hit that it deals or takes, may change it, and then carry it
// out. Only for a unit that has talents.
#include "battle/model/IServerBattleObject.h"

class ServerSoldier;
class Talent;

struct DealDamage {
    int damage;
    ServerSoldier& attacker;
    IServerBattleObject& target;
};

// Injures the target with what the attacker's talents leave of the damage.
void ExecuteAtDealDamage(DealDamage hit);
// Takes what the unit's talents leave of the damage from its hit points. Sends no injury command.
void ExecuteAtTakeDamage(ServerSoldier& unit, Hit hit);

// One talent's share of the first: the damage that the next one sees.
int changeDealtDamage(const Talent& talent, const DealDamage& hit);
