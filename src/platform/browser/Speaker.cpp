#include "platform/browser/Speaker.h"

#include <emscripten.h>

#include <algorithm>
#include <cmath>

namespace platform {

namespace {

constexpr std::size_t kPiece = engine::AudioClip::kRate / 50 * 4;  // samples
constexpr double kSoon = 0.02, kNeeded = 0.1, kAhead = 2;          // seconds
constexpr float kShort = 3;                                        // seconds; such a sound is kept
// So far the browser may run beside the game: a sound that is nearly over ends by itself, and one that is some steps
// old begins at its start.
constexpr double kBeside = 0.2;

// clang-format off
EM_JS(void, speakerOpen, (int rate), {
    // Beyond 1 a sum is pressed together instead of cut off.
    const kRoom = 8, curve = Float32Array.from({length: 4097}, (_, i) => Math.tanh((i / 2048 - 1) * kRoom * 0.9));
    const speaker = Module.speaker = {voices: new Map(), pieces: new Map(), last: 0, isSilent: false};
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
EM_JS(int, speakerTake, (const float* samples, int count, int rate), {
    const speaker = Module.speaker, piece = speaker.context.createBuffer(1, count, rate);
    piece.copyToChannel(HEAPF32.subarray(samples >> 2, (samples >> 2) + count), 0);
    speaker.pieces.set(++speaker.last, piece);
    return speaker.last;
});
EM_JS(void, speakerDrop, (int piece), { Module.speaker.pieces.delete(piece); });
EM_JS(void, speakerPlay, (double id, int piece, double time), {
    const speaker = Module.speaker, voice = speaker.voices.get(id), source = speaker.context.createBufferSource();
    source.buffer = speaker.pieces.get(piece);
    source.connect(voice.gain);
    source.onended = () => {
        voice.sources.delete(source);
        if (voice.isOver && !voice.sources.size) voice.gain.disconnect();
    };
    voice.sources.add(source);
    source.start(time);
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

struct Speaker::Piece {
    int number;     // for the browser
    double length;  // seconds

    Piece(int n, double l) : number(n), length(l) {}
    Piece(const Piece&) = delete;
    Piece& operator=(const Piece&) = delete;
    ~Piece() { speakerDrop(number); }  // what plays it may go on

    static std::shared_ptr<const Piece> read(engine::AudioStream& stream) {  // null at the end
        constexpr int kRate = engine::AudioClip::kRate;
        float samples[kPiece];
        const std::size_t count = stream.read(samples, kPiece);
        if (count == 0) return nullptr;
        return std::make_shared<Piece>(speakerTake(samples, static_cast<int>(count), kRate),
                                       static_cast<double>(count) / kRate);
    }
};

struct Speaker::Kept {
    std::weak_ptr<const engine::AudioClip> clip;
    std::unique_ptr<engine::AudioStream> rest;  // what the browser does not have yet
    std::vector<std::shared_ptr<const Piece>> pieces;

    std::shared_ptr<const Piece> piece(std::size_t i) {
        if (i < pieces.size()) return pieces[i];
        if (!rest) return nullptr;
        auto next = Piece::read(*rest);
        if (next)
            pieces.push_back(next);
        else
            rest.reset();
        return next;
    }
};

void Speaker::open() { speakerOpen(engine::AudioClip::kRate); }

void Speaker::setSilent(bool isSilent) { speakerSetSilent(isSilent); }

std::shared_ptr<Speaker::Kept> Speaker::keep(const std::shared_ptr<const engine::AudioClip>& clip) {
    auto& kept = kept_[clip.get()];
    if (!kept || kept->clip.expired())
        kept = std::make_shared<Kept>(Kept{clip, std::make_unique<engine::AudioStream>(clip), {}});
    return kept;
}

void Speaker::begin(const engine::AudioSystem::Voice& sound) {
    // What runs for some time already, such as music before the first touch, is heard from where it is.
    const double from = sound.time < kBeside ? 0 : sound.time;
    Voice voice{sound.id, nullptr, nullptr, 0, 0, from > 0 ? 0 : sound.volume(), false, true};
    if (from == 0 && !sound.loops() && sound.clip->length() < kShort)
        voice.kept = keep(sound.clip);
    else
        voice.stream = std::make_unique<engine::AudioStream>(sound.clip, from);
    speakerSetVolume(static_cast<double>(voice.id), voice.volume);
    voices_.push_back(std::move(voice));
}

void Speaker::playNext(Voice& voice, double now) {
    const auto piece = voice.kept ? voice.kept->piece(voice.piece++) : Piece::read(*voice.stream);
    voice.isWhole = !piece;
    if (!piece) return;
    // At a whole sample, so that the pieces meet exactly.
    constexpr double kRate = engine::AudioClip::kRate;
    if (voice.due < now) voice.due = std::ceil((now + kSoon) * kRate) / kRate;
    speakerPlay(static_cast<double>(voice.id), piece->number, voice.due);
    voice.due += piece->length;
}

void Speaker::follow(const engine::AudioSystem& audio) {
    const double now = speakerTime();
    for (Voice& v : voices_) v.isListed = false;
    for (const auto& sound : audio.voices()) {
        if (now < 0 || sound.volume() == 0) continue;
        auto known = std::find_if(voices_.begin(), voices_.end(), [&](const Voice& v) { return v.id == sound.id; });
        if (known == voices_.end()) begin(sound), known = voices_.end() - 1;
        known->isListed = true;
        if (known->stream) known->stream->loops = sound.loops();
        if (known->volume != sound.volume())
            speakerSetVolume(static_cast<double>(known->id), known->volume = sound.volume());
    }
    std::erase_if(voices_, [&](const Voice& v) {
        if (!v.isListed) speakerEnd(static_cast<double>(v.id), !v.isWhole || v.due > now + kBeside);
        return !v.isListed;
    });

    // Each picture makes what is needed before the next two, and one piece more for whoever has least.
    const double needed = now + (last_ < 0 ? kNeeded : std::clamp(2 * (now - last_), kNeeded, kAhead));
    last_ = now;
    Voice* poorest = nullptr;
    for (Voice& v : voices_) {
        while (!v.isWhole && v.due < needed) playNext(v, now);
        if (!v.isWhole && v.due < now + kAhead && (!poorest || v.due < poorest->due)) poorest = &v;
    }
    if (poorest) playNext(*poorest, now);
    // The game has let go of the clip, or nobody waits for the rest of it.
    std::erase_if(kept_, [](const auto& entry) {
        const auto& kept = entry.second;
        return kept->clip.expired() || (kept->rest && kept.use_count() == 1);
    });
}

}  // namespace platform
