#include "bake/Synth.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

#include "bake/Job.h"
#include "bake/Loudness.h"
#include "engine/base/Text.h"
#include "engine/sound/AudioClip.h"

using engine::join;

namespace {

constexpr float kRate = engine::AudioClip::kRate, kTurn = 2 * std::numbers::pi_v<float>;

struct Glide {
    float from = 0, to = 0;
    float at(float part) const { return from > 0 && to > 0 ? from * std::pow(to / from, part) : from; }
    float between(float part) const { return from + (to - from) * part; }
};

struct Layer {
    std::string kind;
    Glide at{0, 0}, length{0.2f, 0}, attack{0.002f, 0}, release{0, 0}, fade{4, 0}, gain{1, 0}, pitch{440, 440};
    Glide width{1, 0}, low{0, 0}, high{0, 0}, drive{0, 0}, times{1, 0}, every{0.1f, 0}, step{1, 0}, scatter{0, 0};
    Glide wobble{0, 0}, depth{0.05f, 0}, vowel{2, 2}, size{1, 0};
};

const std::map<std::string_view, Glide Layer::*> kWords = {
    {"at", &Layer::at},       {"for", &Layer::length},      {"attack", &Layer::attack}, {"release", &Layer::release},
    {"fade", &Layer::fade},   {"gain", &Layer::gain},       {"pitch", &Layer::pitch},   {"width", &Layer::width},
    {"low", &Layer::low},     {"high", &Layer::high},       {"drive", &Layer::drive},   {"times", &Layer::times},
    {"every", &Layer::every}, {"step", &Layer::step},       {"wobble", &Layer::wobble}, {"depth", &Layer::depth},
    {"vowel", &Layer::vowel}, {"scatter", &Layer::scatter}, {"size", &Layer::size}};

// Partials of struck bodies, as multiples of the pitch.
const std::map<std::string_view, std::vector<float>> kBodies = {{"metal", {1, 1.52f, 2.76f, 3.46f, 5.4f, 6.7f}},
                                                                {"wood", {1, 2.57f, 4.95f}},
                                                                {"skin", {1, 1.59f, 2.14f, 2.65f}},
                                                                {"bell", {1, 2, 2.41f, 3, 4.5f}}};
// The formants of u, o, a, e and i in Hz.
constexpr float kVowels[5][3] = {
    {320, 800, 2300}, {450, 850, 2500}, {750, 1250, 2600}, {480, 1850, 2550}, {300, 2250, 3000}};

struct Noise {
    std::uint32_t state;
    float next() {  // -1 to 1
        state = state * 1664525u + 1013904223u;
        return static_cast<float>(state >> 8) / 8388608.0f - 1;
    }
};

// A state variable filter; it stays stable while its frequency moves.
struct Filter {
    float a = 0, b = 0, low = 0, band = 0, high = 0;
    void run(float in, float frequency, float damping) {
        const float g = std::tan(std::numbers::pi_v<float> * std::clamp(frequency, 20.0f, 18000.0f) / kRate);
        band = (g * (in - b) + a) / (1 + g * (g + damping));
        low = b + g * band;
        high = in - damping * band - low;
        a = 2 * band - a;
        b = 2 * low - b;
    }
};

class Player {
public:
    Player(const Layer& layer, Noise& noise, float pitch) : layer_(layer), noise_(noise), pitch_(pitch) {
        if (layer.kind == "string") {
            string_.resize(static_cast<std::size_t>(std::max(2.0f, kRate / (layer.pitch.from * pitch))));
            for (float& s : string_) s = noise.next();
        }
        if (auto body = kBodies.find(layer.kind); body != kBodies.end()) partials_ = &body->second;
    }

    float next(float time) {
        const float part = time / layer_.length.from;
        float pitch = layer_.pitch.at(part) * pitch_;
        if (layer_.wobble.from > 0) pitch *= 1 + layer_.depth.from * std::sin(kTurn * layer_.wobble.from * time);
        phase_ += pitch / kRate;
        float out = source(part, pitch);
        if (layer_.drive.from > 0) out = std::tanh(out * layer_.drive.from);
        if (layer_.low.from > 0) low_.run(out, layer_.low.at(part), 1.4f), out = low_.low;
        if (layer_.high.from > 0) high_.run(out, layer_.high.at(part), 1.4f), out = high_.high;
        return out * envelope(time, part);
    }

private:
    float envelope(float time, float part) const {
        const float rise = std::min(1.0f, time / std::max(layer_.attack.from, 1e-4f));
        if (layer_.release.from > 0)  // two that overlap keep their power
            return std::sqrt(rise * std::clamp((layer_.length.from - time) / layer_.release.from, 0.0f, 1.0f));
        return rise * std::exp(-layer_.fade.from * part) * (1 - part);
    }

    float source(float part, float pitch) {
        const float turn = phase_ - std::floor(phase_);
        if (partials_) {
            float sum = 0;
            for (std::size_t i = 0; i < partials_->size(); ++i) {
                const float ratio = (*partials_)[i];
                if (pitch * ratio < 12000)
                    sum += std::sin(kTurn * phase_ * ratio) * std::exp(-2 * part * (ratio - 1)) /
                           (1 + 0.6f * static_cast<float>(i));
            }
            return sum * 0.5f;
        }
        if (layer_.kind == "string") {
            float& s = string_[place_];
            place_ = (place_ + 1) % string_.size();
            const float out = s;
            s = 0.498f * (s + string_[place_]);
            return out;
        }
        if (layer_.kind == "noise") {
            body_[0].run(noise_.next(), pitch, layer_.width.from);
            return body_[0].band * std::sqrt(layer_.width.from) * 1.5f;
        }
        if (layer_.kind == "voice") {
            const float throat = 1 - 2 * turn + 0.25f * noise_.next();
            const float vowel = std::clamp(layer_.vowel.between(part), 0.0f, 4.0f);
            const int first = std::min(static_cast<int>(vowel), 3);
            float sum = 0;
            for (int i = 0; i < 3; ++i) {
                const float formant =
                    std::lerp(kVowels[first][i], kVowels[first + 1][i], vowel - static_cast<float>(first));
                body_[i].run(throat, formant * layer_.size.from, 0.15f);
                sum += body_[i].band * (i == 0 ? 0.3f : 0.2f);
            }
            return sum;
        }
        if (layer_.kind == "triangle") return 4 * std::abs(turn - 0.5f) - 1;
        if (layer_.kind == "saw") return 1 - 2 * turn;
        if (layer_.kind == "square") return turn < 0.5f ? 0.7f : -0.7f;
        return std::sin(kTurn * turn);
    }

    const Layer& layer_;
    Noise& noise_;
    float pitch_, phase_ = 0;
    const std::vector<float>* partials_ = nullptr;
    std::vector<float> string_;
    std::size_t place_ = 0;
    Filter body_[3], low_, high_;
};

void addRoom(std::vector<float>& dry, float share) {
    std::vector<float> wet(dry.size());
    for (std::size_t delay : {1103u, 1291u, 1523u, 1753u}) {
        std::vector<float> line(delay);
        float damped = 0;
        for (std::size_t i = 0; i < dry.size(); ++i) {
            float& s = line[i % delay];
            wet[i] += s;
            damped += 0.45f * (s - damped);
            s = dry[i] + 0.72f * damped;
        }
    }
    for (std::size_t i = 0; i < dry.size(); ++i) dry[i] += share * wet[i];
}

std::vector<std::string> wordsOf(std::string_view line) {
    std::vector<std::string> words;
    for (std::string& word : engine::split(line.substr(0, line.find('#')), ' '))
        if (!word.empty()) words.push_back(std::move(word));
    return words;
}

}  // namespace

std::vector<Recipe> splitRecipes(const std::string& file, const std::string& content) {
    std::vector<Recipe> recipes;
    int number = 0;
    for (const std::string& line : engine::split(content, '\n')) {
        ++number;
        const auto words = wordsOf(line);
        if (!words.empty() && words[0] == "sound") {
            if (words.size() < 2) throw BakeError(join(file, ":", number, ": a sound needs a name"));
            const bool isLoop = std::find(words.begin() + 2, words.end(), "loop") != words.end();
            recipes.push_back({words[1], "", file, number, isLoop});
        } else if (recipes.empty() && !words.empty()) {
            throw BakeError(join(file, ":", number, ": this stands before the first sound"));
        }
        if (!recipes.empty()) recipes.back().text += line + "\n";
    }
    return recipes;
}

std::vector<float> render(const Recipe& recipe) {
    int number = recipe.line - 1;
    const auto fail = [&](const auto&... what) { throw BakeError(join(recipe.file, ":", number, ": ", what...)); };
    const auto valueOf = [&](const std::string& word) {
        const auto parts = engine::split(word, '>');
        const auto from = engine::parseFloat(parts[0]), to = engine::parseFloat(parts.back());
        if (parts.size() > 2 || !from || !to) fail('"', word, "\" is no number");
        return Glide{*from, *to};
    };

    std::vector<float> sound;
    float room = 0, loop = 0, loud = 0;
    Noise noise{static_cast<std::uint32_t>(hashOf(recipe.name))};
    for (const std::string& line : engine::split(recipe.text, '\n')) {
        ++number;
        const auto words = wordsOf(line);
        if (words.empty()) continue;
        if (words.size() % 2 == (words[0] == "sound" ? 1 : 0)) fail("a word lacks its value");
        if (words[0] == "sound") {
            for (std::size_t i = 2; i < words.size(); i += 2) {
                float* value = words[i] == "room"   ? &room
                               : words[i] == "loop" ? &loop
                               : words[i] == "loud" ? &loud
                                                    : nullptr;
                if (!value) fail("a sound has no \"", words[i], '"');
                *value = valueOf(words[i + 1]).from;
            }
            continue;
        }
        Layer layer;
        layer.kind = words[0];
        constexpr std::string_view kPlain[] = {"sine", "triangle", "saw", "square", "noise", "string", "voice"};
        if (!kBodies.count(layer.kind) &&
            std::find(std::begin(kPlain), std::end(kPlain), layer.kind) == std::end(kPlain))
            fail("there is no \"", layer.kind, '"');
        for (std::size_t i = 1; i < words.size(); i += 2) {
            auto word = kWords.find(words[i]);
            if (word == kWords.end()) fail("a layer has no \"", words[i], '"');
            layer.*word->second = valueOf(words[i + 1]);
        }
        if (layer.length.from <= 0 || layer.length.from > 20 || layer.pitch.from <= 0 || layer.pitch.to <= 0 ||
            layer.at.from < 0 || layer.every.from < 0 || layer.times.from > 1000)
            fail("a time or pitch is out of range");

        float pitch = 1, gain = layer.gain.from;
        for (int i = 0; i < static_cast<int>(layer.times.from); ++i, pitch *= layer.step.from) {
            const float late = layer.every.from * (static_cast<float>(i) + layer.scatter.from * (noise.next() + 1) / 2);
            const float chance = 1 + layer.scatter.from * 0.4f * noise.next();
            const auto begin = static_cast<std::size_t>((layer.at.from + late) * kRate);
            const auto length = static_cast<std::size_t>(layer.length.from * kRate);
            sound.resize(std::max(sound.size(), begin + length));
            Player player(layer, noise, pitch * chance);
            for (std::size_t k = 0; k < length; ++k)
                sound[begin + k] += gain * chance * player.next(static_cast<float>(k) / kRate);
        }
    }
    number = recipe.line;
    if (sound.empty()) fail(recipe.name, " has no layers");

    if (room > 0) {
        sound.resize(sound.size() + static_cast<std::size_t>(0.3f * kRate));
        addRoom(sound, room);
    }
    Filter rumble;
    for (float& s : sound) rumble.run(s, 70, 1.4f), s = rumble.high;
    if (loop > 0) foldLoop(sound, static_cast<std::size_t>(loop * kRate));
    level(sound, -14 + loud, kBlow);  // stands out from the loudest music
    if (loop > 0) return sound;

    while (sound.size() > 1000 && std::abs(sound.back()) < 0.002f) sound.pop_back();
    const std::size_t end = std::min<std::size_t>(sound.size(), 600);
    for (std::size_t i = 0; i < end; ++i)
        sound[sound.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(end);
    return sound;
}

void foldLoop(std::vector<float>& samples, std::size_t length) {
    for (std::size_t i = length; i < samples.size(); ++i) samples[i % length] += samples[i];
    samples.resize(length);
}
