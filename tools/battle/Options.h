#pragma once
// The command line of `battle`.
#include <stdexcept>
#include <string>

#include "tools/battle/BattleRun.h"

struct Options {
    BattleOptions battle;
    std::string log, record;  // a file, a folder; empty: none
    int soak = 0;             // battles
    bool isHelpWanted = false;
};

struct OptionError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Throws OptionError, whose text names what is wrong and what would be right.
Options readOptions(int count, char** arguments);
std::string_view usage();
std::string commandLine(const BattleOptions& battle);  // that plays it again; without its script
std::vector<Move> readScript(std::string_view text);
