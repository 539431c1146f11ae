/*
 * Keeps the list of sounding voices. A source puts its sounds in through add(), which may refuse
 * them, and takes its own out again by comparing the source. step() moves each voice on by its
 * pitch and drops it when the clip is over or the source is gone.
 */
#include "engine/sound/AudioSource.h"

namespace engine {

void AudioSource::play() {
    AudioSystem& audio = world().system<AudioSystem>();
    // Voices from playOnce() go on. The old one has to go before add(), which would otherwise take
    // it for an echo and refuse the restart.
    std::erase_if(audio.voices_, [this](const auto& v) { return v.follows && v.source == this; });
    audio.add(*this, clip, 1, 1, true);
}

void AudioSource::playOnce(std::shared_ptr<const AudioClip> sound, float loudness, float sway) {
    const float pitch = sway > 0 ? world().cosmetic.real(1 - sway, 1 + sway) : 1;
    world().system<AudioSystem>().add(*this, std::move(sound), loudness, pitch, false);
}

void AudioSource::stop() {
    std::erase_if(world().system<AudioSystem>().voices_, [this](const auto& v) { return v.source == this; });
}

bool AudioSource::isPlaying() const {
    for (const auto& v : world().system<AudioSystem>().voices())
        if (v.source == this) return true;
    return false;
}

void AudioSource::activated(bool active) {
    if (!active) stop();
}

void AudioSource::destroyed() { stop(); }

// The same sound twice in a moment is only louder, and hollow.
void AudioSystem::add(AudioSource& source, std::shared_ptr<const AudioClip> clip, float loudness, float pitch,
                      bool follows) {
    if (!clip || clip->size == 0 || !source.object().isActive()) return;
    // Voice time counts seconds of the clip, hence the factor: at pitch 2, 0.045 seconds heard are
    // 0.09 of the clip.
    for (const Voice& v : voices_)
        if (v.clip == clip && v.time < kEcho * static_cast<double>(v.pitch)) return;
    voices_.push_back({next_++, source, std::move(clip), loudness, pitch, follows, 0});
}

void AudioSystem::step(World&, float) {
    std::erase_if(voices_, [](Voice& v) {
        v.time += kStep * static_cast<double>(v.pitch);
        double length = v.clip->length();
        // The remainder is kept so that rounds stay in time: 2.01 in a clip of 2 seconds goes on
        // at 0.01.
        if (v.loops() && v.time >= length) v.time -= length;
        return !v.source || v.time >= length;
    });
}

}  // namespace engine
