#pragma once
// What every program of ours may be given when it starts.
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/CommandLine.h"
#include "engine/scene/Screen.h"

namespace platform {

struct Options {
    std::string shot;  // PNG file for the picture of one frame; the program then ends
    float at = -1;     // seconds of game time after which the program ends
    int width = 1334, height = 750;
    bool isSized = false;    // somebody wants just this size
    engine::Insets insets;   // that the controls keep clear of, as on a phone with a notch
    std::uint64_t seed = 0;  // 0: a new one every time
    std::string data;        // folder for saved files
    bool noWindow = false;
    bool verbose = false;

    engine::Screen screen() const;

    // What fills them, behind a program's own ones. Programs that save pictures of many moments take only some.
    std::vector<engine::StartOption> all(std::vector<engine::StartOption> own);
    std::vector<engine::StartOption> ofWorld(std::vector<engine::StartOption> own);
};

}  // namespace platform
