#pragma once
// A sound in memory.
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Files.h"

namespace engine {

struct AudioClip {
    static constexpr int kRate = 44100;

    std::string name;
    int channels = 1;                   // 1 or 2, left first
    std::vector<std::int16_t> samples;  // kRate a second for each channel

    float length() const {  // seconds
        return static_cast<float>(samples.size()) / static_cast<float>(channels * kRate);
    }
    // A WAV file of 16 bits at kRate; null and one line when it is missing or broken.
    static std::shared_ptr<const AudioClip> load(const files::Path& path);
};

}  // namespace engine
