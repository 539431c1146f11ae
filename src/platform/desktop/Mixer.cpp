/*
 * Mixes the game's sounds on the device's own thread, from voices that the game's thread keeps up
 * to date. follow() sets goals under the device's lock: which voices play, how loud, and which are
 * leaving. SDL calls mix() with that lock held; it glides towards the goals, adds the voices up
 * and drops those that are over. When take() hears that the device has gone, follow() looks for
 * another one.
 */
#include "platform/desktop/Mixer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/desktop/Quiet.h"

namespace platform {

namespace {
// From silence to full volume takes 400 samples.
constexpr float kGlide = 1.0f / 400;  // change of volume from one sample to the next
// The device runs a little behind the game; a sound that is nearly over may end by itself.
constexpr std::size_t kNearlyOver = engine::AudioClip::kRate / 5;
constexpr Uint32 kLook = 2000;  // milliseconds from one search for a lost device to the next
}  // namespace

bool Mixer::start() {
    Quiet quiet;
    // Noted before the outcome is known, so that a failed search also waits its time before the
    // next.
    lookedAt_ = SDL_GetTicks();
    isLost_ = !SDL_WasInit(SDL_INIT_AUDIO) && SDL_InitSubSystem(SDL_INIT_AUDIO) != 0;
    if (isLost_) return false;
    SDL_AudioSpec wanted{};
    wanted.freq = engine::AudioClip::kRate;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.userdata = this;
    wanted.callback = [](void* mixer, Uint8* out, int bytes) {
        // Two channels of 16 bits make 4 bytes a pair: 4096 bytes are 1024 pairs.
        static_cast<Mixer*>(mixer)->mix(reinterpret_cast<std::int16_t*>(out), static_cast<std::size_t>(bytes) / 4);
    };
    device_ = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    isLost_ = device_ == 0;
    // A device opens paused and would never ask for sound.
    if (device_) SDL_PauseAudioDevice(device_, 0);
    return !isLost_;
}

Mixer::~Mixer() {
    if (device_) SDL_CloseAudioDevice(device_);
}

void Mixer::take(const SDL_Event& event) {
    if (event.type != SDL_AUDIODEVICEREMOVED || event.adevice.iscapture || event.adevice.which != device_) return;
    SDL_CloseAudioDevice(std::exchange(device_, 0));
    isLost_ = true;
    // May wrap below zero, which does no harm: the unsigned difference in follow() still comes out
    // as at least kLook, so it searches at once.
    lookedAt_ -= kLook;  // mostly there is another one already
    // No lock is needed: the device is closed, and its thread has ended with it.
    voices_.clear();
    newest_ = 0;  // what still sounds begins anew
}

void Mixer::setSilent(bool isSilent) {
    if (isSilent == (wantedLoudness_ == 0)) return;
    if (device_) SDL_LockAudioDevice(device_);
    wantedLoudness_ = isSilent ? 0 : 1;
    if (device_) SDL_UnlockAudioDevice(device_);
}

void Mixer::follow(const engine::AudioSystem& audio) {
    if (isLost_ && (SDL_GetTicks() - lookedAt_ < kLook || !start())) return;
    if (device_) SDL_LockAudioDevice(device_);
    // All are marked first and those still listed are unmarked below; who stays marked has ended
    // or was stopped in the game.
    for (Voice& v : voices_) v.leaving = true;
    for (const auto& sound : audio.voices()) {
        auto known = std::find_if(voices_.begin(), voices_.end(), [&](const Voice& v) { return v.id == sound.id; });
        if (known == voices_.end()) {
            // This needs new sounds to have higher numbers than old ones and to be listed in
            // rising order.
            if (sound.id <= newest_) continue;  // over already: the device was ahead of the game
            newest_ = sound.id;
            known = voices_.insert(
                known, {sound.id, engine::AudioStream(sound.clip), sound.pitch, sound.volume(), 0, false, false});
        }
        known->wanted = sound.volume();
        known->stream.loops = sound.loops();
        known->leaving = false;
    }
    for (Voice& v : voices_)
        if (v.leaving && (v.stream.loops || v.stream.left() > kNearlyOver)) v.wanted = 0;
    if (device_) SDL_UnlockAudioDevice(device_);
}

std::size_t Mixer::Voice::read(float* out, std::size_t count) {
    if (pitch == 1) return stream.read(out, count);
    // At pitch 1.5 the places read are 0, 1.5 and 3. The 2 at the start fetches two samples, which
    // leaves 0; then 1.5 fetches one and leaves 0.5, halfway between the second and the third.
    for (std::size_t i = 0; i < count; ++i, between += pitch) {
        for (; between >= 1; --between) {
            before = after;
            // Fewer than asked for: mix() takes that for the end of the voice.
            if (stream.read(&after, 1) == 0) return i;
        }
        out[i] = std::lerp(before, after, between);
    }
    return count;
}

void Mixer::mix(std::int16_t* out, std::size_t pairs) {
    sum_.assign(pairs, 0);
    part_.resize(pairs);
    for (Voice& v : voices_) {
        const std::size_t count = v.read(part_.data(), pairs);
        for (std::size_t i = 0; i < count; ++i) {
            v.volume += std::clamp(v.wanted - v.volume, -kGlide, kGlide);
            sum_[i] += part_[i] * v.volume;
        }
        // One that is silent but not leaving stays, as it may get louder again.
        v.isOver = count < pairs || (v.leaving && v.volume <= 0);
    }
    std::erase_if(voices_, [](const Voice& v) { return v.isOver; });
    // Many sounds at once are pressed together instead of cut off.
    for (std::size_t i = 0; i < pairs; ++i) {
        loudness_ += std::clamp(wantedLoudness_ - loudness_, -kGlide, kGlide);
        // A sum of 1 comes out as 0.72 and one of 3 as 0.99; it can't pass 1, so the product fits
        // 16 bits.
        out[2 * i] = out[2 * i + 1] = static_cast<std::int16_t>(std::tanh(sum_[i] * 0.9f) * loudness_ * 32767);
    }
}

}  // namespace platform
