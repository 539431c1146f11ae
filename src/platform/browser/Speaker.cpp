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

// clang-format off
EM_JS(void, speakerOpen, (int rate), {
    // Beyond 1 a sum is pressed together instead of cut off.
    const kRoom = 8, curve = Float32Array.from({length: 4097}, (_, i) => Math.tanh((i / 2048 - 1) * kRoom * 0.9));
    const speaker = Module.speaker = {voices: new Map(), kept: new Map(), last: 0, free: [], isSilent: false};
    speaker.ended = ({target}) => {
        const voice = target.voice;
        voice.sources.delete(target);
        if (target.isPiece) speaker.free.push(target.buffer);
        if (voice.isOver && !voice.sources.size) voice.gain.disconnect();
    };
    speaker.play = (id, buffer, time, from) => {
        const voice = speaker.voices.get(id), source = speaker.context.createBufferSource();
        source.buffer = buffer;
        source.connect(voice.gain);
        source.onended = speaker.ended;
        source.voice = voice;
        voice.sources.add(source);
        source.start(time, from);
        return source;
    };
    speaker.wake = () => {
        const context = speaker.context;
        if (context && !speaker.isSilent && context.state != 'running') context.resume().catch(() => {});
    };
    const touched = () => {
        if (!speaker.context) {
            const context = speaker.context = new AudioContext({sampleRate: rate, latencyHint: 'interactive'});
            const quieter = context.createGain(), press = context.createWaveShaper();
            quieter.gain.value = 1 / kRoom;
            press.curve = curve;
            quieter.connect(press).connect(context.destination);
            speaker.out = quieter;
            context.onstatechange = speaker.wake;  // a phone call ends
        }
        speaker.wake();
    };
    for (const event of ['touchend', 'mousedown', 'keydown'])
        window.addEventListener(event, touched, {capture: true, passive: true});
});
// Seconds; less than 0 while nothing can be heard.
EM_JS(double, speakerTime, (), {
    const speaker = Module.speaker, context = speaker.context;
    return context && context.state == 'running' && !speaker.isSilent ? context.currentTime : -1;
});
EM_JS(void, speakerSetSilent, (bool isSilent), {
    const speaker = Module.speaker;
    speaker.isSilent = isSilent;
    if (isSilent) speaker.context?.suspend().catch(() => {});
    speaker.wake();
});
// A sound of so many samples, to be filled bit by bit: new memory costs more time than what lies in it.
EM_JS(int, speakerKeep, (int count, int rate), {
    const speaker = Module.speaker;
    speaker.kept.set(++speaker.last, speaker.context.createBuffer(1, count, rate));
    return speaker.last;
});
EM_JS(void, speakerFill, (int sound, const float* samples, int count, int at), {
    Module.speaker.kept.get(sound).copyToChannel(HEAPF32.subarray(samples >> 2, (samples >> 2) + count), 0, at);
});
EM_JS(void, speakerDrop, (int sound), { Module.speaker.kept.delete(sound); });  // what plays it may go on
EM_JS(void, speakerPlay, (double id, int sound, double from, double time), {
    Module.speaker.play(id, Module.speaker.kept.get(sound), time, from);
});
// A piece of a sound that nobody needs again. Its place is taken by another one; silence at its end hides nothing.
EM_JS(void, speakerPlayPiece, (double id, const float* samples, int count, int most, int rate, double time), {
    const speaker = Module.speaker, piece = speaker.free.pop() || speaker.context.createBuffer(1, most, rate);
    piece.copyToChannel(HEAPF32.subarray(samples >> 2, (samples >> 2) + count), 0);
    if (count < most) piece.getChannelData(0).fill(0, count);
    speaker.play(id, piece, time, 0).isPiece = true;
});
EM_JS(void, speakerSetVolume, (double id, float volume), {
    const speaker = Module.speaker;
    let voice = speaker.voices.get(id);
    if (voice) return void voice.gain.gain.setTargetAtTime(volume, speaker.context.currentTime, 0.005);
    speaker.voices.set(id, voice = {gain: speaker.context.createGain(), sources: new Set()});
    voice.gain.gain.value = volume;
    voice.gain.connect(speaker.out);
});
EM_JS(void, speakerEnd, (double id, bool isAtOnce), {
    const speaker = Module.speaker, voice = speaker.voices.get(id), now = speaker.context.currentTime;
    speaker.voices.delete(id);
    voice.isOver = true;
    if (!voice.sources.size) voice.gain.disconnect();
    if (!isAtOnce) return;
    voice.gain.gain.setTargetAtTime(0, now, 0.005);
    for (const source of voice.sources) source.stop(now + 0.03);
});
// clang-format on

}  // namespace

// A short sound that the browser keeps.
struct Speaker::Kept {
    int number;

    explicit Kept(std::size_t samples) : number(speakerKeep(static_cast<int>(samples), static_cast<int>(kRate))) {}
    Kept(const Kept&) = delete;
    Kept& operator=(const Kept&) = delete;
    ~Kept() { speakerDrop(number); }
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
        if (kept) speakerFill(kept->number, &samples[size], static_cast<int>(count), static_cast<int>(size));
        samples.resize(size += count);
        if (rest->loops || rest->left() > 0) return;
        rest.reset();
        if (kept) std::vector<float>().swap(samples);
    }
    bool isForgotten() const { return clip.use_count() == (rest ? 1 : 0); }  // by the game
};

double Speaker::Voice::waiting() const { return static_cast<double>(track->size - at) / kRate; }

void Speaker::open() { speakerOpen(engine::AudioClip::kRate); }

void Speaker::setSilent(bool isSilent) { speakerSetSilent(isSilent); }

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
                       from > 0 ? 0 : sound.volume(), false, true});
    speakerSetVolume(static_cast<double>(sound.id), voices_.back().volume);
}

void Speaker::handOver(Voice& voice, double now) {
    Track& track = *voice.track;
    // At a whole sample, so that the pieces meet exactly.
    if (voice.due < now) voice.due = std::ceil((now + kSoon) * kRate) / kRate;
    const auto id = static_cast<double>(voice.id);
    while (voice.at < track.size) {
        std::size_t count = track.size - voice.at;
        if (track.kept && !track.rest) {
            speakerPlay(id, track.kept->number, static_cast<double>(voice.at) / kRate, voice.due);
        } else {
            count = std::min(count, kMost);
            speakerPlayPiece(id, &track.samples[voice.at], static_cast<int>(count), kMost, static_cast<int>(kRate),
                             voice.due);
        }
        voice.at += count;
        voice.due += static_cast<double>(count) / kRate;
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
    const double now = speakerTime();
    for (Voice& v : voices_) v.isListed = false;
    for (const auto& sound : audio.voices()) {
        if (now < 0 || sound.volume() == 0) continue;
        auto known = std::find_if(voices_.begin(), voices_.end(), [&](const Voice& v) { return v.id == sound.id; });
        if (known == voices_.end()) begin(sound), known = voices_.end() - 1;
        known->isListed = true;
        if (!known->track->kept && known->track->rest) known->track->rest->loops = sound.loops();
        if (known->volume != sound.volume())
            speakerSetVolume(static_cast<double>(known->id), known->volume = sound.volume());
    }
    std::erase_if(voices_, [&](const Voice& v) {
        if (!v.isListed) speakerEnd(static_cast<double>(v.id), !v.isWhole || v.due > now + kBeside);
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
