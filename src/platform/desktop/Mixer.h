#pragma once
// Plays what an audio system lists, on the sound device.
#include <SDL.h>

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/sound/AudioSource.h"
#include "engine/sound/AudioStream.h"

namespace platform {

class Mixer {
public:
    Mixer() = default;
    ~Mixer();
    Mixer(const Mixer&) = delete;
    Mixer& operator=(const Mixer&) = delete;

    // False when there is no device. It is looked for again and again: the headset may still come, or come back.
    bool start();
    void follow(const engine::AudioSystem& audio);  // once a frame
    void setSilent(bool isSilent);                  // what it plays goes on unheard
    void take(const SDL_Event& event);              // which may say that the device has gone

    // Adds up the next part: pairs of left and right.
    void mix(std::int16_t* out, std::size_t pairs);

private:
    struct Voice {
        std::uint64_t id;
        engine::AudioStream stream;
        float pitch;
        float volume, wanted;  // the one glides to the other, so that nothing clicks
        bool leaving, isOver;
        float before = 0, after = 0, between = 2;  // the two samples around the next one, none read yet

        std::size_t read(float* out, std::size_t count);  // at its pitch; answers as the stream does
    };
    SDL_AudioDeviceID device_ = 0;
    bool isLost_ = false;
    Uint32 lookedAt_ = 0;  // milliseconds; when it was last looked for
    float loudness_ = 1, wantedLoudness_ = 1;
    std::vector<Voice> voices_;  // shared with the device's thread, under its lock
    std::uint64_t newest_ = 0;   // number of the last sound that was taken on
    std::vector<float> part_, sum_;
};

}  // namespace platform
