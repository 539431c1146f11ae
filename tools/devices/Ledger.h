#pragma once
// What the player has won, paid and bought, on whichever device: that he has to have on each of them.
#include <map>
#include <set>
#include <string>
#include <vector>

#include "profile/PlayerData.h"

struct Possessions {
    std::map<std::string, std::int64_t> numbers;
    std::multiset<std::string> things;  // there is one of each
    static Possessions of(const PlayerData& player);
};

std::string changes(const Possessions& before, const Possessions& after);  // ", 5 gems less"

class Ledger {
public:
    // Who is poor can spend on two devices what he has but once. Neither takes anything back then.
    Ledger(const Possessions& first, bool isPoor) : total_(first), isPoor_(isPoor) {}
    // What a device had before he did something there, and after it.
    void note(const Possessions& before, const Possessions& after);
    std::vector<std::string> faults(const Possessions& device) const;

private:
    Possessions total_;
    const bool isPoor_;
    std::map<std::string, std::map<std::string, std::int64_t>> costs_;  // of things that he got meanwhile
};
