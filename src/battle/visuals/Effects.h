#pragma once
#include "battle/client/ClientSoldier.h"

// A particle effect that a unit keeps for all its lives: from its template, still, at a place on the unit. Null when
// there is no such template.
engine::ParticleSystem* addEffect(ClientSoldier& unit, std::string_view path, engine::Vec3 place);

// Shows an effect on the unit once.
void showOnce(ClientSoldier& unit, std::string_view path, engine::Vec3 place, float seconds);
