#pragma once
// What lies in a chest. It belongs to the player as soon as it is drawn.
#include <span>
#include <string>

#include "engine/scene/Sprite.h"
#include "menu/shell/Menu.h"

namespace TreasureBonusManager {

struct Treasure {
    const engine::Sprite* picture = nullptr;
    std::string title;
    TAB_GUI home{};  // where the player finds it
};

// For the third star of an achievement: a golden skin, or a trophy book.
Treasure UnlockTreasureAchievement(int achievementID);
Treasure UnlockTrophyBook();

// Each chance is a threshold: the index of the largest one below the roll of 1 to 100, or the last index.
int GetItemInArrayBasedOnPercentage(std::span<const int> chances, int roll);

}  // namespace TreasureBonusManager
