/*
 * Makes baked sounds visible and measurable. showSounds decodes the wanted ones, prints a line of
 * figures for each, writes it as a WAV file and draws it as a tile of one common picture. Both the
 * figures and the tiles rest on powerAt, which measures a single pitch at a single moment, with
 * bandPitch choosing the pitches.
 */
#include "sheet/Sounds.h"

#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <numbers>

#include "bake/Loudness.h"
#include "engine/base/AssetFolder.h"
#include "engine/base/Text.h"
#include "engine/sound/AudioStream.h"

using namespace engine;

namespace {

constexpr int kWidth = 264, kHeight = 130, kColumns = 6, kBands = 60, kFrames = 130;
constexpr float kLowest = 60, kHighest = 12000;

float bandPitch(int band) {
    // The bands are spaced by ratio, as the ear hears: band 0 is 60 Hz, band 59 is 12000 Hz, and
    // each lies about 9% above the one before.
    return kLowest * std::pow(kHighest / kLowest, static_cast<float>(band) / static_cast<float>(kBands - 1));
}
// The small addend keeps silence finite, at -120 dB.
float decibels(double power) { return static_cast<float>(10 * std::log10(power + 1e-12)); }

// The power at one pitch around a moment.
float powerAt(const std::vector<float>& wave, std::size_t middle, float pitch) {
    const double turn = 2 * std::numbers::pi * static_cast<double>(pitch) / AudioClip::kRate;
    // Low pitches need a longer stretch to be told apart; high ones get a shorter one, which shows
    // better when they happen.
    const std::size_t half = pitch < 300 ? 1000 : 400;
    const std::size_t begin = middle > half ? middle - half : 0, end = std::min(wave.size(), middle + half);
    double now = 0, before = 0, last = 0;
    for (std::size_t i = begin; i < end; ++i) {
        // A Hann window: 1 in the middle and 0 at half samples away, so that the cut edges don't
        // smear into other pitches.
        const double window =
            0.5 + 0.5 * std::cos(std::numbers::pi * (static_cast<double>(i) - static_cast<double>(middle)) /
                                 static_cast<double>(half));
        now = static_cast<double>(wave[i]) * window + 2 * std::cos(turn) * before - last;
        last = before;
        before = now;
    }
    const double power = before * before + last * last - 2 * std::cos(turn) * before * last;
    // The window sums up to about half, so this division makes both lengths comparable: a full
    // sine of amplitude 1 gives about 0.25, or -6 dB, with either.
    return static_cast<float>(power / static_cast<double>(half * half));
}

struct Sound {
    std::string name;
    bool isMusic;
    std::vector<float> wave;
};

// What a phone's speaker leaves of it: little below 350 Hz, 24 dB an octave.
std::vector<float> onPhone(std::vector<float> wave) {
    // The dampings of a fourth-order Butterworth filter, split into two stages of 12 dB an octave
    // each. The second runs over the result of the first.
    for (double damping : {1.8478, 0.7654}) {
        const double turn = std::tan(std::numbers::pi * 350 / AudioClip::kRate);
        double a = 0, b = 0;
        for (float& s : wave) {
            // a and b are the stage's memory and start at zero for each stage. What remains of the
            // sample after the band and low parts are taken off is the high part.
            const double band = (turn * (static_cast<double>(s) - b) + a) / (1 + turn * (turn + damping));
            const double low = b + turn * band;
            a = 2 * band - a;
            b = 2 * low - b;
            s = static_cast<float>(static_cast<double>(s) - damping * band - low);
        }
    }
    return wave;
}

void print(const Sound& sound) {
    float peak = 0;
    for (float s : sound.wave) peak = std::max(peak, std::abs(s));
    const float seconds = sound.isMusic ? kWhole : kBlow;
    const float loud = loudness(sound.wave, seconds), left = loudness(onPhone(sound.wave), seconds);
    // The first sample above half the peak tells how long the sound takes to be heard after its
    // start.
    const auto start =
        std::find_if(sound.wave.begin(), sound.wave.end(), [&](float s) { return std::abs(s) > peak / 2; });
    double all = 0, within = 0;
    for (int band = 0; band < kBands; ++band)
        for (int frame = 0; frame < 40; ++frame) {
            const float pitch = bandPitch(band);
            // Weighted by pitch because the bands grow wider with it; otherwise the many narrow
            // low bands would count for too much in the share printed below.
            const double power =
                powerAt(sound.wave, sound.wave.size() * static_cast<std::size_t>(frame) / 40, pitch) * pitch;
            all += power;
            if (pitch >= 150 && pitch <= 5000) within += power;
        }
    std::printf(
        "%-38s %6.2f s  peak %5.1f dB  loudness %5.1f dB  on a phone %5.1f dB  half up after %4.0f ms  150-5000 Hz "
        "%3.0f%%  ends %.3f "
        "%.3f\n",
        sound.name.c_str(), static_cast<double>(sound.wave.size()) / AudioClip::kRate, decibels(peak * peak), loud,
        left, 1000.0 * static_cast<double>(start - sound.wave.begin()) / AudioClip::kRate, 100 * within / all,
        sound.wave.front(), sound.wave.back());
}

void draw(cairo_t* pen, const Sound& sound) {
    const std::size_t size = sound.wave.size();
    for (int frame = 0; frame < kFrames; ++frame)
        for (int band = 0; band < kBands; ++band) {
            const float pitch = bandPitch(band);
            const float power = powerAt(sound.wave, size * static_cast<std::size_t>(frame) / kFrames, pitch);
            // -70 dB and less is dark, -10 dB and more is full light: -40 dB gives 0.5. The colour
            // runs from dark blue to yellow.
            const double light = std::clamp((decibels(power) + 70) / 60, 0.0f, 1.0f);
            cairo_set_source_rgb(pen, light, light * light, 0.25 * (1 - light));
            // Low bands lie at the bottom: band 0 at y 125, band 59 at 66. The wave above is
            // centred on 40 and reaches from 16 to 64 at full amplitude, so the two don't overlap.
            cairo_rectangle(pen, 2 * frame, 126 - band - 1, 2, 1);
            cairo_fill(pen);
        }
    cairo_set_source_rgb(pen, 0.4, 0.8, 1);
    for (int x = 0; x < 2 * kFrames; ++x) {
        const auto at = [&](int column) {
            return sound.wave.begin() +
                   static_cast<std::ptrdiff_t>(size * static_cast<std::size_t>(column) / (2 * kFrames));
        };
        // Each column spans the lowest to the highest of its samples. A sound with fewer samples
        // than columns would give empty ranges, so at least one sample is taken. The added 0.5
        // keeps silence visible as a thin line.
        const auto [low, high] = std::minmax_element(at(x), std::max(at(x + 1), at(x) + 1));
        cairo_rectangle(pen, x, 40 - 24 * *high, 1, 24 * (*high - *low) + 0.5f);
    }
    cairo_fill(pen);
    cairo_set_source_rgb(pen, 1, 1, 1);
    cairo_move_to(pen, 2, 11);
    cairo_show_text(
        pen, join(sound.name, " ", std::round(static_cast<float>(size) * 100 / AudioClip::kRate) / 100, " s").c_str());
}

std::string waveFile(const std::vector<float>& samples) {  // one channel, 16 bits
    std::string out = "RIFF";
    const auto put = [&](std::uint32_t value, int bytes) {
        // Lowest byte first, as WAV demands, whatever the machine's own order.
        for (int i = 0; i < bytes; ++i) out += static_cast<char>(value >> 8 * i & 0xff);
    };
    const auto bytes = static_cast<std::uint32_t>(samples.size() * 2);
    // The first size counts what follows it: 36 bytes of head and then the samples. The format
    // block has 16 bytes and says plain PCM, one channel.
    put(36 + bytes, 4), out += "WAVEfmt ", put(16, 4), put(1, 2), put(1, 2);
    // Rate, bytes per second, bytes per sample and bits per sample; the second and third must
    // change with the sample width.
    put(AudioClip::kRate, 4), put(AudioClip::kRate * 2, 4), put(2, 2), put(16, 2), out += "data", put(bytes, 4);
    // Clamped first, as louder samples would wrap round. Negative values keep their low two bytes:
    // -1 becomes -32767, written as 01 80.
    for (float s : samples) put(static_cast<std::uint32_t>(std::lround(std::clamp(s, -1.0f, 1.0f) * 32767)), 2);
    return out;
}

}  // namespace

bool showSounds(const std::vector<std::string>& wanted, const std::string& file) {
    auto isWanted = [&](const std::string& name) {
        // The words are beginnings of names, and with no words each sound is wanted.
        return wanted.empty() ||
               std::ranges::any_of(wanted, [&](const auto& begin) { return name.starts_with(begin); });
    };
    std::vector<Sound> sounds;
    for (const char* folder : {"sounds", "music"})
        for (const std::string& name : files::list(bakedFolder() / folder)) {
            if (!isWanted(name)) continue;
            const auto decoded = AudioClip::decode(files::read(bakedFolder() / folder / name).value_or(""));
            // One sound that can't be decoded ends the whole run before anything is printed or
            // written.
            if (!decoded) return false;
            const auto clip = std::make_shared<const AudioClip>(*decoded);
            // The reference holds only until the next emplace_back, which may move the elements.
            Sound& sound =
                sounds.emplace_back(Sound{name.substr(0, name.find('.')), folder == std::string_view("music"), {}});
            sound.wave.resize(clip->size);
            AudioStream(clip).read(sound.wave.data(), clip->size);
        }
    if (sounds.empty()) return false;
    // Rounded up, so a last row that isn't full has room: 7 sounds take 2 rows.
    const int rows = (static_cast<int>(sounds.size()) + kColumns - 1) / kColumns;
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_RGB24, kWidth * kColumns, kHeight * rows);
    cairo_t* pen = cairo_create(surface);
    for (std::size_t i = 0; i < sounds.size(); ++i) {
        print(sounds[i]);
        // The WAV files go beside the picture, under the names of the sounds.
        files::write(files::Path(file).parent_path() / (sounds[i].name + ".wav"), waveFile(sounds[i].wave));
        // Each tile is drawn from its own origin; restoring keeps the shifts from adding up.
        cairo_save(pen);
        cairo_translate(pen, static_cast<double>(i % kColumns) * kWidth, static_cast<double>(i / kColumns) * kHeight);
        draw(pen, sounds[i]);
        cairo_restore(pen);
    }
    const bool isSaved = cairo_surface_write_to_png(surface, file.c_str()) == CAIRO_STATUS_SUCCESS;
    cairo_destroy(pen);
    cairo_surface_destroy(surface);
    return isSaved;
}
