#pragma once
// What is heard, how often and how loud: who listens to a fight for minutes hears what stands out.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>

#include "bake/Loudness.h"
#include "engine/scene/World.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/AudioStream.h"

class Mix {
public:
    // Once a step.
    void listen(engine::World& world) {
        seconds_ += engine::kStep;
        for (const auto& voice : world.system<engine::AudioSystem>().voices()) {
            if (voice.id <= last_) continue;
            last_ = voice.id;
            Sound& sound = sounds_[voice.clip->name];
            if (sound.times++ == 0) sound.alone = loudnessOf(voice.clip);
            sound.volume = std::max(sound.volume, voice.volume());
        }
    }

    void print() const {
        for (const auto& [name, sound] : sounds_)
            std::printf("%-38s %5.1f a minute  %6.1f dB\n", name.c_str(), 60 * sound.times / seconds_,
                        sound.alone + 20 * std::log10(std::max(sound.volume, 0.001f)));
    }

private:
    struct Sound {
        int times = 0;
        float alone = 0, volume = 0;  // decibels at full volume; the most that it was played at
    };
    static float loudnessOf(const std::shared_ptr<const engine::AudioClip>& clip) {
        std::vector<float> samples(clip->size);
        engine::AudioStream(clip).read(samples.data(), samples.size());
        return loudness(samples, kBlow);
    }

    std::map<std::string, Sound> sounds_;
    std::uint64_t last_ = 0;
    float seconds_ = 0;
};
