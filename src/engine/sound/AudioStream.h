#pragma once
// Reads a sound from somewhere on, piece by piece, and in a loop as long as wanted.
#include <memory>

#include "engine/sound/AudioClip.h"

namespace engine {

class AudioStream {
public:
    explicit AudioStream(std::shared_ptr<const AudioClip> clip, double from = 0) : clip_(std::move(clip)) {
        at_ = std::min(static_cast<std::size_t>(from * AudioClip::kRate), length());
    }

    bool loops = false;
    // How many samples were left; fewer than wanted only at the end.
    std::size_t read(float* out, std::size_t wanted) {
        const auto channels = static_cast<std::size_t>(clip_->channels);
        for (std::size_t i = 0; i < wanted; ++i, ++at_) {
            if (at_ >= length()) {
                if (!loops) return i;
                at_ = 0;
            }
            out[i] = static_cast<float>(clip_->samples[at_ * channels]) / 32768;
        }
        return wanted;
    }

private:
    std::size_t length() const { return clip_->samples.size() / static_cast<std::size_t>(clip_->channels); }

    std::shared_ptr<const AudioClip> clip_;
    std::size_t at_ = 0;
};

}  // namespace engine
