#pragma once
// Plays what an audio system lists, in a web browser, which mixes it beside the page's own work.
//
// A sound goes to the browser in short pieces that follow each other to the sample, some time before they are heard: so
// no long one has to be there as a whole, and a picture that comes late leaves no gap. Short sounds are kept there for
// the next time.
#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "engine/sound/AudioSource.h"
#include "engine/sound/AudioStream.h"

namespace platform {

class Speaker {
public:
    void open();                                    // browsers allow sound from the first touch on
    void follow(const engine::AudioSystem& audio);  // once a frame
    void setSilent(bool isSilent);

private:
    struct Kept;
    struct Track;  // a sound that is being decoded: a short one for all who play it, a long one for a single voice
    struct Voice {
        std::uint64_t id;
        std::shared_ptr<Track> track;
        std::size_t at;  // sample of the track that comes next
        double due;      // when it is heard, on the browser's clock
        double pitch;
        float volume;
        bool isWhole, isListed;  // its end is on its way; the audio system has it still

        double waiting() const;  // seconds that are decoded, and not on their way yet
    };
    void begin(const engine::AudioSystem::Voice& sound);
    void handOver(Voice& voice, double now);
    void workAhead(const engine::AudioSystem& audio, double now);
    std::shared_ptr<Track> keep(const std::shared_ptr<const engine::AudioClip>& clip);

    std::vector<Voice> voices_;
    double last_ = -1;  // time of the last picture, on the browser's clock; less than 0 when nothing could be heard
    std::map<const engine::AudioClip*, std::shared_ptr<Track>> kept_;
};

}  // namespace platform
