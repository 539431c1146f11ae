#pragma once
// Plays sounds. The game's time scale does not touch them; without a sound device they take as long as with one.
#include <memory>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/World.h"
#include "engine/sound/AudioClip.h"

namespace engine {

class AudioSource : public Component {
public:
    std::shared_ptr<const AudioClip> clip;
    float volume = 1;  // 0 to 1, also of what plays already
    bool loop = false;

    void play();  // the clip, from its start
    // Beside the clip, which stays. With `sway` it is each time higher or lower by chance, up to that part of its
    // pitch.
    void playOnce(std::shared_ptr<const AudioClip> sound, float loudness = 1, float sway = 0);
    void stop();  // all of this source
    bool isPlaying() const;
    void activated(bool active) override;
    void destroyed() override;
};

// What sounds now. The platform mixes it; a sound ends by the world's own time, so it is over in the same frame with
// and without a device.
class AudioSystem : public FrameSystem {
public:
    static constexpr Stage kStage = Stage::EVENTS;
    static constexpr double kEcho = 0.045;  // seconds in which a sound that has begun isn't begun again

    struct Voice {
        std::uint64_t id;
        Ref<AudioSource> source;
        std::shared_ptr<const AudioClip> clip;
        float loudness;  // times the source's volume
        float pitch;     // 1.1 is a tenth higher, and over sooner
        bool follows;    // the source's own clip, which follows its loop flag
        double time;     // seconds of the clip that were played

        bool loops() const { return follows && source && source->loop; }
        float volume() const { return source ? clamp01(source->volume * loudness) : 0; }
    };
    const std::vector<Voice>& voices() const { return voices_; }
    // Short sounds that will be heard before long, the most urgent first. A platform may make them ready between
    // others.
    std::vector<std::weak_ptr<const AudioClip>> soon;
    void step(World& world, float dt) override;

private:
    friend class AudioSource;
    void add(AudioSource& source, std::shared_ptr<const AudioClip> clip, float loudness, float pitch, bool follows);

    std::vector<Voice> voices_;
    std::uint64_t next_ = 1;
};

}  // namespace engine
