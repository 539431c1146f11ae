#include "platform/Options.h"

#include <algorithm>

#include "engine/base/Text.h"

namespace platform {

using engine::StartOption;

std::vector<StartOption> Options::all(std::vector<StartOption> own) {
    own.insert(own.end(),
               {{"--shot", "FILE.png", "saves the picture of one frame and ends; needs no display", shot},
                {"--at", "SECONDS", "ends after so much game time; with --shot, the moment of the picture", at},
                {"--no-window", "", "runs without picture and sound, with --at as fast as it can", noWindow},
                {"--verbose", "", "tells on the terminal what happens, not only what fails", verbose}});
    return ofWorld(std::move(own));
}

std::vector<StartOption> Options::ofWorld(std::vector<StartOption> own) {
    const auto takeSize = [this](const std::string& value) {
        const std::vector<std::string> parts = engine::split(value, 'x');
        width = engine::parseInt(parts[0]).value_or(0);
        height = parts.size() == 2 ? engine::parseInt(parts[1]).value_or(0) : 0;
        isSized = true;
        return width >= 16 && height >= 16 && width <= 8192 && height <= 8192;
    };
    const auto takeInsets = [this](const std::string& value) {
        const std::vector<std::string> parts = engine::split(value, ',');
        if (parts.size() != 4) return false;
        float* const sides[] = {&insets.left, &insets.top, &insets.right, &insets.bottom};
        for (std::size_t i = 0; i < 4; ++i) *sides[i] = static_cast<float>(engine::parseInt(parts[i]).value_or(-1));
        return std::ranges::all_of(sides, [](const float* side) { return *side >= 0; });
    };
    own.insert(own.end(), {{"--size", "WxH", "pixels of the window or picture; a picture has 1334x750", takeSize},
                           {"--insets", "L,T,R,B",
                            "pixels at its left, top, right and bottom edge that controls keep clear of, as of a notch",
                            takeInsets},
                           {"--seed", "N", "the same seed and the same input give the same game", seed},
                           {"--data", "DIR", "keeps saved files there", data}});
    return own;
}

engine::Screen Options::screen() const {
    return engine::Screen::of(static_cast<float>(width), static_cast<float>(height), insets);
}

}  // namespace platform
