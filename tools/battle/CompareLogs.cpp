#include "tools/battle/CompareLogs.h"

#include "engine/base/Text.h"

static std::string stepOf(const std::string& line) {
    constexpr std::string_view kStep = "\"f\":";
    const std::size_t begin = line.find(kStep);
    if (begin == std::string::npos) return "?";
    const std::size_t number = begin + kStep.size();
    return line.substr(number, line.find_first_not_of("0123456789", number) - number);
}

std::string firstDifference(std::istream& a, std::istream& b) {
    for (int number = 1;; ++number) {
        std::string lineA, lineB;
        const bool hasA = !!std::getline(a, lineA), hasB = !!std::getline(b, lineB);
        if (!hasA && !hasB) return {};
        if (hasA && hasB && lineA == lineB) continue;
        return engine::join("command ", number, ", step ", stepOf(hasA ? lineA : lineB), "\n  ",
                            hasA ? lineA : "(the end)", "\n  ", hasB ? lineB : "(the end)");
    }
}
