/*
 * Decodes a clip's Opus packets one at a time into decoded_ and hands out the samples from there.
 * read() stops or goes round at the clip's end, take() copies and calls decode() whenever ready_
 * is down to 0, and begin() sets the decoder to any sample. at_ and ready_ have to move together,
 * since left() and the copying rely on them.
 */
#include "engine/sound/AudioStream.h"

#include <opus.h>

#include <algorithm>
#include <cmath>
#include <new>

namespace engine {

namespace {
constexpr std::size_t kTuneIn = 8;  // packets until a decoder that begins in the middle is right
}

AudioStream::AudioStream(std::shared_ptr<const AudioClip> clip, double from)
    : clip_(std::move(clip)), decoder_(opus_decoder_create(AudioClip::kRate, 1, nullptr)) {
    if (!decoder_) throw std::bad_alloc();
    // A start beyond the end becomes the end, or left() would wrap round below zero.
    begin(std::min(static_cast<std::size_t>(from * AudioClip::kRate), clip_->size));
}

void AudioStream::End::operator()(OpusDecoder* decoder) const { opus_decoder_destroy(decoder); }

void AudioStream::decode() {
    const std::string_view packet = AudioClip::next(rest_);
    const int count =
        packet.empty()
            ? 0
            : opus_decode_float(decoder_.get(), reinterpret_cast<const unsigned char*>(packet.data()),
                                static_cast<opus_int32>(packet.size()), decoded_.data(), AudioClip::kPacket, 0);
    // The block is full in any case, even with no packet left, so take() can go past the end and
    // still finish.
    std::fill(decoded_.begin() + std::max(count, 0), decoded_.end(), 0.0f);  // broken ones are silent
    ready_ = decoded_.size();
}

void AudioStream::begin(std::size_t at) {
    rest_ = clip_->packets;
    opus_decoder_ctl(decoder_.get(), OPUS_RESET_STATE);
    // Sample 0 lies at the start of packet 1, so packet 0 is only decoded ahead of it. For a start
    // in the middle of the clip's eleventh block `last` is 11: packets 0 to 2 are skipped, 3 to 11
    // decoded, and half of the last block is left to read.
    const std::size_t last = 1 + at / AudioClip::kPacket;
    for (std::size_t i = 0; i <= last; ++i)
        if (i + kTuneIn < last)
            AudioClip::next(rest_);
        else
            decode();
    at_ = at;
    ready_ -= at % AudioClip::kPacket;
}

void AudioStream::take(float* out, std::size_t count) {
    while (count > 0) {
        if (ready_ == 0) decode();
        const std::size_t part = std::min(count, ready_);
        out = std::copy_n(decoded_.end() - static_cast<std::ptrdiff_t>(ready_), part, out);
        ready_ -= part;
        at_ += part;
        count -= part;
    }
}

// No two rounds leave the decoder quite alike, so the one glides into the other.
void AudioStream::goRound() {
    std::array<float, AudioClip::kGlide> after;
    // These samples lie past the end and push at_ beyond the size; begin(0) puts it right before
    // left() is asked again.
    take(after.data(), after.size());
    begin(0);
    for (std::size_t i = 0; i < after.size(); ++i)
        decoded_[i] = std::lerp(after[i], decoded_[i], static_cast<float>(i) / static_cast<float>(after.size()));
}

std::size_t AudioStream::read(float* out, std::size_t count) {
    std::size_t done = 0;
    while (done < count) {
        if (left() == 0) {
            // An empty clip has nothing left even after going round, so looping it would never
            // end.
            if (!loops || clip_->size == 0) break;
            goRound();
        }
        const std::size_t part = std::min(count - done, left());
        take(out + done, part);
        done += part;
    }
    return done;
}

}  // namespace engine
