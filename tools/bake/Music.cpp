// Plays the scores in assets/music; assets/README.md describes how they are written.
#include <fluidsynth.h>

#include <algorithm>
#include <map>
#include <memory>
#include <mutex>

#include "bake/Job.h"
#include "bake/Loudness.h"
#include "bake/Synth.h"
#include "engine/base/AssetFolder.h"
#include "engine/base/Text.h"
#include "engine/sound/AudioClip.h"

using namespace engine;

namespace {

constexpr const char* kInstruments = "/usr/share/sounds/sf3/MuseScore_General_Lite.sf3";
// Counted from 0, so this is the tenth channel, which General MIDI keeps for drums. Other voices
// step over it, both in Score and in perform.
constexpr int kDrumChannel = 9;
constexpr int kBitRate = 48000;  // one channel needs no more
const std::map<std::string_view, int> kDrums = {{"kick", 36}, {"snare", 38}, {"floor", 41}, {"tom", 45},
                                                {"hat", 42},  {"crash", 49}, {"jingle", 54}};

struct Line {
    std::string file;
    int number;
    std::string text;
    // Never returns, so callers may go on after a check as if it held, as `number` does when it
    // dereferences its value.
    template <class... What>
    [[noreturn]] void fail(const What&... what) const {
        throw BakeError(join(file, ":", number, ": ", what...));
    }
};

// The lines of a score, with those of the parts that it takes in.
void readLines(const files::Path& path, std::vector<Line>& lines) {
    int number = 0;
    for (std::string& text : split(files::read(path).value_or(""), '\n')) {
        // A remark is emptied but kept, so that the numbers of the lines below it stay right.
        if (text.starts_with('#')) text.clear();
        Line line{path.string(), ++number, std::move(text)};
        if (!line.text.starts_with("with ")) {
            lines.push_back(std::move(line));
            continue;
        }
        // "with intro" in a score stands for parts/intro.txt beside it; 5 is the length of "with
        // ". The lines of the part land where the "with" stood, and each keeps its own file and
        // number for messages.
        const files::Path part = path.parent_path() / "parts" / (line.text.substr(5) + ".txt");
        // Refusing this keeps the recursion one level deep, so parts can't take in each other for
        // ever.
        if (path.parent_path().filename() == "parts") line.fail("a part takes in no other");
        if (!files::exists(part)) line.fail("there is no ", part.string());
        readLines(part, lines);
    }
}

// Several blanks in a row leave empty words, which are dropped so that scores may be set in
// columns.
std::vector<std::string> wordsOf(const std::string& text) {
    std::vector<std::string> words = split(text, ' ');
    std::erase(words, "");
    return words;
}

// 0 is C; reads what stands in front and leaves the rest.
int readPitchClass(std::string_view& name, const Line& line) {
    // The place of a letter in this string is its distance from C in semitones: C is 0, E 4, F 5,
    // B 11. The gaps are the black keys, so a blank must be refused before the search or it would
    // be found as a note.
    constexpr std::string_view kNames = "C D EF G A B";
    const std::size_t place = name.empty() || name[0] == ' ' ? kNames.npos : kNames.find(name[0]);
    if (place == kNames.npos) line.fail("there is no note \"", name, '"');
    name.remove_prefix(1);
    int pitch = static_cast<int>(place);
    if (name.starts_with('#')) ++pitch, name.remove_prefix(1);
    if (name.starts_with('b')) --pitch, name.remove_prefix(1);
    // Brings back what a sign pushed out of the octave: "Cb" is -1 and becomes 11, "B#" is 12 and
    // becomes 0.
    return (pitch + 12) % 12;
}

int readNote(std::string_view name, const Line& line) {  // "Bb4" is 70
    // readPitchClass eats the front of the name, so the whole is kept for the message. For "Bb4"
    // it leaves "4" and answers 10, which gives 12 * 5 + 10. Octaves 0 to 8 keep keys between 12
    // and 119.
    const std::string_view whole = name;
    const int pitch = readPitchClass(name, line);
    const auto octave = parseInt(name);
    if (!octave || *octave < 0 || *octave > 8) line.fail("there is no note \"", whole, '"');
    return 12 * (*octave + 1) + pitch;
}

struct Event {
    double time;                 // bars
    int channel, key, strength;  // 0 ends the note
};

// A score read and checked, with its notes laid out as events in order of time. All lines are read
// before the first voice is played, because the bars need the full list of chords. Times stay in
// bars; perform turns them into samples with tempo and beats.
struct Score {
    // Beats a minute, beats in a bar, and decibels on top of the common loudness. These hold where
    // a score says nothing.
    float tempo = 100, beats = 4, loud = 0;
    std::vector<std::string> chords;
    std::vector<Event> events;
    struct Voice {
        int program = 0, volume = 90, lowest = 57, octave = 0;
        bool isDrums = false;
        // The line stays with each bar, since unknown notes and drums are noticed only in play.
        std::vector<std::pair<Line, std::vector<std::string>>> bars;
    };
    std::vector<Voice> voices;

    explicit Score(const std::vector<Line>& lines) {
        for (const Line& line : lines) read(line);
        if (chords.empty()) lines.back().fail("a score needs chords");
        // perform counts channels again in the same way to set instruments and volumes. Change
        // both together, or voices sound with the wrong instrument. Drum voices share one channel
        // and use up no other.
        int channel = 0;
        for (const Voice& voice : voices) {
            if (voice.bars.empty()) lines.back().fail("an instrument has nothing to play");
            if (channel == kDrumChannel) ++channel;
            play(voice, voice.isDrums ? kDrumChannel : channel++);
        }
        // At equal times the ends of notes come before the beginnings. Otherwise a key struck
        // again at the moment it is let go would fall silent at once.
        std::stable_sort(events.begin(), events.end(), [](const Event& a, const Event& b) {
            return std::pair(a.time, a.strength > 0) < std::pair(b.time, b.strength > 0);
        });
    }

private:
    void read(const Line& line) {
        auto words = wordsOf(line.text);
        if (words.empty()) return;
        // Takes the word before as the name of the setting in its message, so i must be at least
        // 1. A missing word fails like one that is no number.
        const auto number = [&](std::size_t i, float lowest, float highest) {
            const auto value = i < words.size() ? parseFloat(words[i]) : std::nullopt;
            if (!value || *value < lowest || *value > highest)
                line.fail(words[i - 1], " needs a number from ", lowest, " to ", highest);
            return *value;
        };
        if (words[0] == "tempo") {
            tempo = number(1, 30, 300);
        } else if (words[0] == "beats") {
            beats = number(1, 1, 12);
        } else if (words[0] == "loud") {
            loud = number(1, -20, 6);
        } else if (words[0] == "chords") {
            // Chords of several lines add up, one for each bar.
            chords.insert(chords.end(), words.begin() + 1, words.end());
            // The tone itself is thrown away; this only makes a misspelt chord fail here, with the
            // line it stands in.
            for (const std::string& chord : chords) chordTone(chord, 1, 0, line);
        } else if (words[0] == "play") {
            Voice& voice = voices.emplace_back();
            // Sixteen MIDI channels without the one for drums leave 15, enough even if no voice is
            // drums.
            if (voices.size() > 15) line.fail("too many instruments");
            voice.isDrums = words.size() > 1 && words[1] == "drums";
            if (!voice.isDrums) voice.program = static_cast<int>(number(1, 0, 127));
            // Options come in pairs of name and value after the instrument, as in "play 40 volume
            // 80 from C3".
            for (std::size_t i = 2; i < words.size(); i += 2) {
                if (words[i] == "volume")
                    voice.volume = static_cast<int>(number(i + 1, 0, 127));
                else if (words[i] == "octave")
                    voice.octave = static_cast<int>(number(i + 1, -2, 2));
                else if (words[i] == "from" && i + 1 < words.size())
                    voice.lowest = readNote(words[i + 1], line);
                else
                    line.fail("an instrument has no \"", words[i], '"');
            }
        } else {
            // What begins with no known word is bars for the latest "play".
            if (voices.empty()) line.fail("nobody plays this");
            for (const std::string& bar : split(line.text, '|')) {
                auto steps = wordsOf(bar);
                int times = 1;
                // "4x 1 3 5 3" stands for four bars that are alike.
                if (!steps.empty() && steps[0].ends_with('x')) {
                    // What can't be read becomes 0 and fails the check of the range.
                    times = parseInt(steps[0].substr(0, steps[0].size() - 1)).value_or(0);
                    if (times < 1 || times > 100) line.fail("\"", steps[0], "\" is no number of times");
                    steps.erase(steps.begin());
                }
                // Thus each bar has at least one step, and play can divide by their number.
                if (steps.empty()) line.fail("an empty bar");
                while (times--) voices.back().bars.emplace_back(line, steps);
            }
        }
    }

    // 1, 3 and 5 lie within the octave above `lowest`, so neighbouring chords lead into each other; 8, 10 and 12 are
    // an octave higher.
    static int chordTone(std::string_view chord, int step, int lowest, const Line& line) {
        const int root = readPitchClass(chord, line);
        // The root has been taken off the front, so only the "m" of a minor chord may be left.
        if (!chord.empty() && chord != "m") line.fail("there is no chord with \"", chord, '"');
        // The third lies 3 semitones above the root in minor and 4 in major. Steps 8, 10 and 12
        // are looked up as 1, 3 and 5.
        const int third = chord == "m" ? 3 : 4, place = step > 7 ? step - 7 : step;
        if (place != 1 && place != 3 && place != 5) line.fail("a chord has no ", step);
        const int pitch = root + (place == 1 ? 0 : place == 3 ? third : 7);
        // The remainder of a negative number is negative in C++, hence the second round. With "Am"
        // and a lowest key of 57, step 3 has pitch 12: -45 % 12 is -9, then 3, which gives key 60.
        // Step 10 gives 72.
        return lowest + ((pitch - lowest) % 12 + 12) % 12 + (step > 7 ? 12 : 0);
    }

    // Writes the events of one voice. Its bars start again until the chords run out: two bars
    // under eight chords are played four times. The constructor has made sure that there is at
    // least one bar.
    void play(const Voice& voice, int channel) {
        // The keys that sound now. They ring until the next step that is not "-".
        std::vector<int> held;
        const auto release = [&](double time) {
            for (int key : held) events.push_back({time, channel, key, 0});
            held.clear();
        };
        if (chords.size() % voice.bars.size() != 0)
            voice.bars.back().first.fail(voice.bars.size(), " bars don't fill the ", chords.size(), " of the score");
        for (std::size_t bar = 0; bar < chords.size(); ++bar) {
            const auto& [line, steps] = voice.bars[bar % voice.bars.size()];
            for (std::size_t i = 0; i < steps.size(); ++i) {
                // "-" lets the held notes ring on, while "." below ends them and leaves silence.
                if (steps[i] == "-") continue;
                // The steps share the bar evenly: the last of four in the third bar begins at
                // 2.75.
                const double time =
                    static_cast<double>(bar) + static_cast<double>(i) / static_cast<double>(steps.size());
                release(time);
                if (steps[i] == ".") continue;
                for (std::string name : split(steps[i], '+')) {
                    // The first step of a bar is a little stronger. "!" and "?" replace that
                    // strength and are cut off, so that the name can be looked up.
                    int strength = i == 0 ? 92 : 84;
                    if (name.ends_with('!')) strength = 112, name.pop_back();
                    if (name.ends_with('?')) strength = 58, name.pop_back();
                    int key = 0;
                    if (voice.isDrums) {
                        const auto drum = kDrums.find(name);
                        if (drum == kDrums.end()) line.fail("there is no drum \"", name, '"');
                        key = drum->second;
                    } else if (const auto step = parseInt(name)) {
                        // A number is a tone of this bar's chord and follows "from"; a named note
                        // stays the same under any chord and follows "octave".
                        key = chordTone(chords[bar], *step, voice.lowest, line);
                    } else {
                        key = readNote(name, line) + 12 * voice.octave;
                    }
                    events.push_back({time, channel, key, strength});
                    held.push_back(key);
                }
            }
        }
        // Nothing may sound on past the last bar but the fading of the notes.
        release(static_cast<double>(chords.size()));
    }
};

std::vector<float> perform(const Score& score) {
    fluid_set_log_function(FLUID_WARN, nullptr, nullptr);
    // Declared before the synthesizer and so destroyed after it, which the library needs.
    std::unique_ptr<fluid_settings_t, decltype(&delete_fluid_settings)> settings(new_fluid_settings(),
                                                                                 delete_fluid_settings);
    fluid_settings_setnum(settings.get(), "synth.sample-rate", AudioClip::kRate);
    fluid_settings_setnum(settings.get(), "synth.gain", 0.4);
    fluid_settings_setint(settings.get(), "synth.chorus.active", 0);
    fluid_settings_setint(settings.get(), "synth.dynamic-sample-loading", 1);  // only what is played
    // The first synthesizer makes tables for all of them. Others that begin meanwhile play without.
    static std::mutex beginning;
    std::unique_lock lock(beginning);
    std::unique_ptr<fluid_synth_t, decltype(&delete_fluid_synth)> synth(new_fluid_synth(settings.get()),
                                                                        delete_fluid_synth);
    lock.unlock();
    if (fluid_synth_sfload(synth.get(), kInstruments, 1) == FLUID_FAILED)
        throw BakeError(join("cannot read ", kInstruments, "; tools/install-packages brings it"));
    // The same count as in the constructor of Score. The sound font must be loaded by now for the
    // programs to be found in it.
    int channel = 0;
    for (const Score::Voice& voice : score.voices) {
        if (channel == kDrumChannel) ++channel;
        const int own = voice.isDrums ? kDrumChannel : channel++;
        if (!voice.isDrums) fluid_synth_program_change(synth.get(), own, voice.program);
        // Controller 7 is the volume of a channel.
        fluid_synth_cc(synth.get(), own, 7, voice.volume);
    }

    // Samples in a bar: at 48000 a second, tempo 100 and 4 beats it is 115200.
    const double bar = AudioClip::kRate * 60.0 * static_cast<double>(score.beats) / static_cast<double>(score.tempo);
    const auto length = static_cast<std::size_t>(bar * static_cast<double>(score.chords.size()));
    std::vector<float> left, right;
    // The length of `left` is the clock. Each call plays on from there to `end`; where nothing is
    // to be added it returns, so the notes of a chord begin on the same sample. This relies on the
    // events being sorted.
    const auto playUntil = [&](std::size_t end) {
        const std::size_t begin = left.size();
        if (end <= begin) return;
        left.resize(end), right.resize(end);
        fluid_synth_write_float(synth.get(), static_cast<int>(end - begin), left.data(), static_cast<int>(begin), 1,
                                right.data(), static_cast<int>(begin), 1);
    };
    for (const Event& event : score.events) {
        playUntil(static_cast<std::size_t>(event.time * bar));
        if (event.strength > 0)
            fluid_synth_noteon(synth.get(), event.channel, event.key, event.strength);
        else
            fluid_synth_noteoff(synth.get(), event.channel, event.key);
    }
    // Three seconds more let the last notes fade; foldLoop gets them along with the length of the
    // loop.
    playUntil(length + 3 * AudioClip::kRate);
    for (std::size_t i = 0; i < left.size(); ++i) left[i] = (left[i] + right[i]) / 2;
    foldLoop(left, length);
    // Comes last, so that the loudness is measured on the folded loop. "loud" moves it between -37
    // and -11 decibels.
    level(left, -17 + score.loud, kWhole);
    return left;
}

}  // namespace

std::vector<float> renderMusic(const files::Path& path) {
    std::vector<Line> lines;
    readLines(path, lines);
    return perform(Score(lines));
}

void addMusic(Jobs& jobs) {
    const files::Path folder = assetFolder() / "music";
    // All parts go into the hash of every score, so a change in one part makes all music anew,
    // also where it isn't used.
    std::uint64_t parts = hashOf(AudioClip::kForm);
    for (const std::string& name : files::list(folder / "parts"))
        parts = hashOf(files::read(folder / "parts" / name).value_or(""), parts);
    for (const std::string& name : files::list(folder))
        jobs.push_back({join("music/", files::Path(name).stem().string(), AudioClip::kEnding),
                        hashOf(files::read(folder / name).value_or(""), parts),
                        [path = folder / name] { return AudioClip::encode(renderMusic(path), true, kBitRate); }});
}
