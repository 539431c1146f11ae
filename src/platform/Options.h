#pragma once
// What may be given when a program of ours starts.
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace platform {

// One that a single program understands besides: {"--page", "NAME", "the page it begins with"}.
struct OwnOption {
    std::string name, value, what;  // the value is named by a word; empty: it takes none
};

struct Options {
    std::string shot;  // PNG file for the picture of one frame; the program then ends
    float at = -1;     // seconds of game time after which the program ends
    int width = 1334, height = 750;
    std::uint64_t seed = 0;  // 0: a new one every time
    std::string data;        // folder for saved files
    bool noWindow = false;
    bool verbose = false;
    std::map<std::string, std::string> own;  // those of the one program, by name

    // Nothing when they make no sense; the reason and all options then stand in `help`.
    static std::optional<Options> read(int argc, char** argv, const std::vector<OwnOption>& own, std::string& help);
};

}  // namespace platform
