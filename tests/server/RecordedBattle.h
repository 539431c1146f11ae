#pragma once
// What two devices tell each other in a battle that fills the field.
#include <string>
#include <vector>

struct Saying {
    double time;  // seconds since the fight began
    int player;   // 0 or 1
    std::string text;
};

std::vector<Saying> recordBattle(int seed);
