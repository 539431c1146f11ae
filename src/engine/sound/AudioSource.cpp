#include "engine/sound/AudioSource.h"

namespace engine {

void AudioSource::play() {
    AudioSystem& audio = world().system<AudioSystem>();
    std::erase_if(audio.voices_, [this](const auto& v) { return v.follows && v.source == this; });
    audio.add(*this, clip, 1, true);
}

void AudioSource::playOnce(std::shared_ptr<const AudioClip> sound, float loudness) {
    world().system<AudioSystem>().add(*this, std::move(sound), loudness, false);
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

void AudioSystem::add(AudioSource& source, std::shared_ptr<const AudioClip> clip, float loudness, bool follows) {
    if (clip && clip->size > 0 && source.object().isActive())
        voices_.push_back({next_++, source, std::move(clip), loudness, follows, 0});
}

void AudioSystem::step(World&, float) {
    std::erase_if(voices_, [](Voice& v) {
        v.time += kStep;
        double length = v.clip->length();
        if (v.loops() && v.time >= length) v.time -= length;
        return !v.source || v.time >= length;
    });
}

}  // namespace engine
