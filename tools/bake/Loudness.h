#pragma once
#include <algorithm>
#include <cmath>
#include <vector>

// How loud the loudest fifth of a second is, 1 being a full square wave. Bass counts little: a phone hardly plays it.
inline float loudness(const std::vector<float>& samples) {
    constexpr std::size_t kWindow = 44100 / 5;
    constexpr float kBass = 0.035f;  // follows what is below 250 Hz
    std::vector<double> power(samples.size());
    float bass = 0;
    double sum = 0, most = 0;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        bass += kBass * (samples[i] - bass);
        power[i] = (samples[i] - bass) * (samples[i] - bass);
        sum += power[i] - (i >= kWindow ? power[i - kWindow] : 0);
        most = std::max(most, sum);
    }
    return static_cast<float>(std::sqrt(most / kWindow));
}
