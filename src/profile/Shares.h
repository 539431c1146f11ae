#pragma once
// The player's trophies, money, experience and battles are the sums of what each of his devices has won and spent. So
// two devices that have gone on by themselves can be joined in any order, and as often as it takes.
#include <functional>

#include "profile/SavedPlayerData.h"

using Shares = std::vector<Share>;

Share& shareOf(Shares& all, const std::string& source);
bool contains(const Shares& all, const Shares& shares);
void settle(SavedPlayerData& profile, const std::string& source);  // what is in no other share is in this one
void join(SavedPlayerData& profile, const Shares& shares, const std::string& ownSource);

// What he can get but once, he has got and paid once, on however many devices. Of gifts that follow each other,
// `number` says which one it is.
void once(const std::string& thing, int number, const std::function<void()>& change);
