#pragma once
// The command line of `battle`.
#include <string>

#include "engine/base/CommandLine.h"
#include "tools/battle/BattleRun.h"

struct Options {
    BattleOptions battle;
    std::string log, record;  // a file, a folder; empty: none
    int soak = 0;             // battles
    bool isComparing = false;
    std::vector<std::string> compared;  // two files

    engine::CommandLine line();  // fills this
};

std::string commandLine(const BattleOptions& battle);  // that plays it again; without its script
std::vector<Move> readScript(std::string_view text);   // throws an OptionError
