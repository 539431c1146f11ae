#include "platform/browser/Speaker.h"

#include <emscripten.h>

#include <algorithm>
#include <cmath>
#include <span>

namespace platform {

namespace {

constexpr std::size_t kPacket = engine::AudioClip::kPacket;
constexpr double kRate = engine::AudioClip::kRate;
constexpr double kSoon = 0.02, kNeeded = 0.1, kAhead = 2;  // seconds
constexpr int kBetween = 2;                                // packets that each picture decodes for later ones
constexpr double kPiece = 0.2;                             // seconds; handing one over costs something of its own
constexpr std::size_t kMost = (10 + kBetween) * kPacket;   // samples of a piece
constexpr float kShort = 3;                                // seconds; such a sound is kept
// So far the browser may run beside the game: a sound that is nearly over ends by itself, and one that is some steps
// old begins at its start.
constexpr double kBeside = 0.2;

EM_JS(void, soundOpen, (int rate), { Sound.open(rate); });
EM_JS(void, soundSetSilent, (bool isSilent), { Sound.setSilent(isSilent); });
EM_JS(double, soundTime, (), { return Sound.time(); });
EM_JS(int, soundKeep, (int count, int rate), { return Sound.keep(count, rate); });
EM_JS(void, soundFill, (int sound, const float* samples, int count, int at),
      { Sound.fill(sound, samples, count, at); });
EM_JS(void, soundDrop, (int sound), { Sound.drop(sound); });
EM_JS(void, soundBegin, (double id, float volume, float pitch), { Sound.begin(id, volume, pitch); });
EM_JS(void, soundSetVolume, (double id, float volume), { Sound.setVolume(id, volume); });
EM_JS(void, soundPlay, (double id, int sound, double from, double time), { Sound.play(id, sound, from, time); });
EM_JS(void, soundPlayPiece, (double id, const float* samples, int count, int most, int rate, double time),
      { Sound.playPiece(id, samples, count, most, rate, time); });
EM_JS(void, soundEnd, (double id, bool isAtOnce), { Sound.end(id, isAtOnce); });

}  // namespace

// A short sound that the browser keeps.
struct Speaker::Kept {
    int number;

    explicit Kept(std::size_t samples) : number(soundKeep(static_cast<int>(samples), static_cast<int>(kRate))) {}
    Kept(const Kept&) = delete;
    Kept& operator=(const Kept&) = delete;
    ~Kept() { soundDrop(number); }
};

struct Speaker::Track {
    std::weak_ptr<const engine::AudioClip> clip;
    std::unique_ptr<engine::AudioStream> rest;  // null when all is decoded
    std::unique_ptr<const Kept> kept;
    std::vector<float> samples;  // decoded; of a long sound those that the browser does not have yet
    std::size_t size = 0;        // of them, also when they are gone because the browser has all of a kept sound

    Track(const std::shared_ptr<const engine::AudioClip>& sound, double from, bool isKept)
        : clip(sound), rest(std::make_unique<engine::AudioStream>(sound, from)) {
        if (isKept) kept = std::make_unique<const Kept>(sound->size);
        samples.reserve(isKept ? sound->size + kPacket : kMost);
    }

    void decode() {  // a packet
        samples.resize(size + kPacket);
        const std::size_t count = rest->read(&samples[size], kPacket);
        if (kept) soundFill(kept->number, &samples[size], static_cast<int>(count), static_cast<int>(size));
        samples.resize(size += count);
        if (rest->loops || rest->left() > 0) return;
        rest.reset();
        if (kept) std::vector<float>().swap(samples);
    }
    bool isForgotten() const { return clip.use_count() == (rest ? 1 : 0); }  // by the game
};

double Speaker::Voice::waiting() const { return static_cast<double>(track->size - at) / kRate / pitch; }

void Speaker::open() { soundOpen(engine::AudioClip::kRate); }

void Speaker::setSilent(bool isSilent) { soundSetSilent(isSilent); }

std::shared_ptr<Speaker::Track> Speaker::keep(const std::shared_ptr<const engine::AudioClip>& clip) {
    auto& kept = kept_[clip.get()];
    if (!kept || kept->clip.expired()) kept = std::make_shared<Track>(clip, 0, true);
    return kept;
}

void Speaker::begin(const engine::AudioSystem::Voice& sound) {
    // What runs for some time already, such as music before the first touch, is heard from where it is.
    const double from = sound.time < kBeside ? 0 : sound.time;
    const bool isShort = from == 0 && !sound.loops() && sound.clip->length() < kShort;
    voices_.push_back({sound.id, isShort ? keep(sound.clip) : std::make_shared<Track>(sound.clip, from, false), 0, 0,
                       static_cast<double>(sound.pitch), from > 0 ? 0 : sound.volume(), false, true});
    soundBegin(static_cast<double>(sound.id), voices_.back().volume, sound.pitch);
}

void Speaker::handOver(Voice& voice, double now) {
    Track& track = *voice.track;
    // At a whole sample, so that the pieces meet exactly.
    if (voice.due < now) voice.due = std::ceil((now + kSoon) * kRate) / kRate;
    const auto id = static_cast<double>(voice.id);
    while (voice.at < track.size) {
        std::size_t count = track.size - voice.at;
        if (track.kept && !track.rest) {
            soundPlay(id, track.kept->number, static_cast<double>(voice.at) / kRate, voice.due);
        } else {
            count = std::min(count, kMost);
            soundPlayPiece(id, &track.samples[voice.at], static_cast<int>(count), kMost, static_cast<int>(kRate),
                           voice.due);
        }
        voice.at += count;
        voice.due += static_cast<double>(count) / kRate / voice.pitch;
    }
    voice.isWhole = !track.rest;
    if (track.kept) return;
    track.samples.clear();
    track.size = voice.at = 0;
}

// Where a phone has no time to spare, nothing may have to be decoded at the moment when it shall be heard.
void Speaker::workAhead(const engine::AudioSystem& audio, double now) {
    for (int i = 0; i < kBetween; ++i) {
        Track* next = nullptr;
        double least = now + kAhead;
        for (const Voice& v : voices_)
            if (v.track->rest && v.due + v.waiting() < least) next = v.track.get(), least = v.due + v.waiting();
        for (std::size_t k = 0; k < audio.soon.size() && !next; ++k)
            if (const auto clip = audio.soon[k].lock(); clip && clip->length() < kShort)
                if (Track& track = *keep(clip); track.rest) next = &track;
        if (!next) return;
        next->decode();
    }
}

void Speaker::follow(const engine::AudioSystem& audio) {
    const double now = soundTime();
    for (Voice& v : voices_) v.isListed = false;
    for (const auto& sound : audio.voices()) {
        if (now < 0 || sound.volume() == 0) continue;
        auto known = std::find_if(voices_.begin(), voices_.end(), [&](const Voice& v) { return v.id == sound.id; });
        if (known == voices_.end()) begin(sound), known = voices_.end() - 1;
        known->isListed = true;
        if (!known->track->kept && known->track->rest) known->track->rest->loops = sound.loops();
        if (known->volume != sound.volume())
            soundSetVolume(static_cast<double>(known->id), known->volume = sound.volume());
    }
    std::erase_if(voices_, [&](const Voice& v) {
        if (!v.isListed) soundEnd(static_cast<double>(v.id), !v.isWhole || v.due > now + kBeside);
        return !v.isListed;
    });
    std::erase_if(kept_, [](const auto& entry) { return entry.second->isForgotten(); });
    if (now < 0) return void(last_ = now);

    // Each picture makes what is needed before the next two, and something for later.
    const double needed = now + (last_ < 0 ? kNeeded : std::clamp(2 * (now - last_), kNeeded, kAhead));
    last_ = now;
    for (Voice& v : voices_) {
        if (v.isWhole || v.due >= needed) continue;
        while (v.track->rest && std::max(v.due, now + kSoon) + v.waiting() < needed) v.track->decode();
        handOver(v, now);
    }
    workAhead(audio, now);
    for (Voice& v : voices_)
        if (!v.isWhole && (!v.track->rest || v.waiting() >= std::min(kPiece, v.due - now))) handOver(v, now);
}

}  // namespace platform
