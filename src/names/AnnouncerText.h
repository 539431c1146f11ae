#pragma once
// What a player can say to the opponent at the start of a battle.
#include <array>
#include <string_view>

struct ANNOUNCER_TEXT {
    static constexpr std::string_view ANNOUNCER_TEXT_1 = "I am the best !";
    static constexpr std::string_view ANNOUNCER_TEXT_2 = "You think you can beat me ?";
    static constexpr std::string_view ANNOUNCER_TEXT_3 = "Victory is mine";
    static constexpr std::array ALL = {ANNOUNCER_TEXT_1, ANNOUNCER_TEXT_2, ANNOUNCER_TEXT_3};
};
