#pragma once
// The command line of `battle`.
#include <stdexcept>
#include <string>

#include "tools/battle/BattleRun.h"

struct Options {
    BattleOptions battle;
    std::string log, record;  // a file, a folder; empty: none
    int soak = 0;             // battles
};

struct OptionError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Throws OptionError, whose text names what is wrong and what would be right.
Options readOptions(int count, char** arguments);
std::vector<Move> readScript(std::string_view text);
