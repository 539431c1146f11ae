#pragma once
#include "battle/client/IClientBattleObject.h"

// A place on the body of a target, another one for each shot.
engine::Vec2 aimPoint(const IClientBattleObject& target);
