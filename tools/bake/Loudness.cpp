#include "bake/Loudness.h"

#include <algorithm>
#include <cmath>

#include "engine/sound/AudioClip.h"

namespace {

constexpr std::size_t kRate = engine::AudioClip::kRate, kLookout = kRate / 200;
constexpr float kCeiling = 0.89f;  // -1 dB

struct Filter {
    double b0, b1, b2, a1, a2, x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    double next(double x) {
        const double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
        x2 = x1, x1 = x, y2 = y1, y1 = y;
        return y;
    }
};

// Every sample gets the mean of the gains that its neighbours need, each held for the time of the lookout.
void limit(std::vector<float>& samples) {
    const std::size_t size = samples.size(), back = size - kLookout % size;
    std::vector<float> gains(size, 1);
    for (std::size_t i = 0; i < size; ++i)
        if (const float peak = std::abs(samples[i]); peak > kCeiling)
            for (std::size_t k = 0; k <= 2 * kLookout; ++k) {
                float& gain = gains[(i + back + k) % size];
                gain = std::min(gain, kCeiling / peak);
            }
    double sum = 0;
    for (std::size_t k = 0; k <= 2 * kLookout; ++k) sum += static_cast<double>(gains[(back + k) % size]);
    for (std::size_t i = 0; i < size; ++i) {
        samples[i] *= static_cast<float>(sum / (2 * kLookout + 1));
        sum += static_cast<double>(gains[(i + kLookout + 1) % size] - gains[(i + back) % size]);
    }
}

}  // namespace

float loudness(const std::vector<float>& samples, float seconds) {
    // The two filters of the standard, for 48000 Hz: the head lifts what is high, the ear hardly hears the deepest.
    Filter head{1.5351249, -2.6916962, 1.1983928, -1.6906593, 0.7324808}, ear{1, -2, 1, -1.9900475, 0.9900723};
    const std::size_t window = seconds == kWhole ? samples.size() : static_cast<std::size_t>(seconds * kRate);
    std::vector<double> power(samples.size());
    double sum = 0, most = 0;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const double s = ear.next(head.next(static_cast<double>(samples[i])));
        power[i] = s * s;
        sum += power[i] - (i >= window ? power[i - window] : 0);
        most = std::max(most, sum);
    }
    return static_cast<float>(-0.691 + 10 * std::log10(most / static_cast<double>(window) + 1e-12));
}

void level(std::vector<float>& samples, float decibels, float seconds) {
    // Holding peaks down takes some loudness away, so a few rounds are needed.
    for (int round = 0; round < 6; ++round) {
        const float gain = std::pow(10.0f, (decibels - loudness(samples, seconds)) / 20);
        if (std::abs(gain - 1) < 0.01f) break;
        for (float& s : samples) s *= gain;
        limit(samples);
    }
}
