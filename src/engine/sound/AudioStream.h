#pragma once
// Reads a clip from some moment on, piece by piece, and round and round as long as it loops.
#include <array>
#include <memory>

#include "engine/sound/AudioClip.h"

struct OpusDecoder;

namespace engine {

class AudioStream {
public:
    explicit AudioStream(std::shared_ptr<const AudioClip> clip, double from = 0);  // seconds

    bool loops = false;
    std::size_t read(float* out, std::size_t count);  // answers how many samples there were: fewer only at the end
    std::size_t left() const { return clip_->size - at_; }  // samples until the end

private:
    struct End {
        void operator()(OpusDecoder* decoder) const;
    };
    void begin(std::size_t at);
    void goRound();
    void take(float* out, std::size_t count);  // also beyond the end
    void decode();

    std::shared_ptr<const AudioClip> clip_;
    std::unique_ptr<OpusDecoder, End> decoder_;
    std::string_view rest_;  // packets
    std::size_t at_ = 0;     // sample of the clip that comes next
    std::array<float, AudioClip::kPacket> decoded_{};
    std::size_t ready_ = 0;  // of them at their end, still to be read
};

}  // namespace engine
