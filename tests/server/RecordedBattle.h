#pragma once
// What two devices tell each other in a whole battle. Its players send what they can pay; some seeds fill the field.
#include <string>
#include <vector>

struct Saying {
    double time;  // seconds since the fight began
    int player;   // 0 or 1
    std::string text;
};

using Recording = std::vector<Saying>;
Recording recordBattle(int seed);
constexpr int kFullestBattle = 19;  // its seed, of the first two dozen
