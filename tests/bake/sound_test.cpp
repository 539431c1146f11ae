#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "bake/Job.h"
#include "bake/Loudness.h"
#include "bake/Synth.h"
#include "engine/base/Text.h"
#include "engine/sound/AudioClip.h"

using namespace engine;

namespace {

std::vector<float> renderText(const std::string& text) { return render(splitRecipes("horn.txt", text).back()); }

template <class Make>
std::string errorOf(Make make) {
    try {
        make();
        return "";
    } catch (const BakeError& e) {
        return e.what();
    }
}

}  // namespace

TEST(Sounds, ABrokenRecipeTellsItsLine) {
    const std::pair<const char*, const char*> kCases[] = {
        {"sine for 1\n", "horn.txt:1: "},
        {"sound\n", "horn.txt:1: "},
        {"sound A\nsine\nsound B room 0.1\n# a comment\nsine\ntrumpet\n", "horn.txt:6: there is no \"trumpet\""},
        {"sound A\nsine pitsch 3\n", "horn.txt:2: a layer has no \"pitsch\""},
        {"sound A\nsine pitch 3>x\n", "horn.txt:2: \"3>x\" is no number"},
        {"sound A\nsine pitch\n", "horn.txt:2: a word lacks its value"},
        {"sound A\nsine for -1\n", "horn.txt:2: a time or pitch is out of range"},
        {"sound A\n", "horn.txt:1: A has no layers"},
    };
    for (const auto& [text, error] : kCases)
        EXPECT_TRUE(errorOf([&] { renderText(text); }).starts_with(error))
            << text << errorOf([&] { renderText(text); });
}

TEST(Sounds, AreEquallyLoudAndEndInSilence) {
    for (const char* layer :
         {"metal pitch 900 for 0.1", "voice pitch 200>90 vowel 2>0 for 0.5", "noise for 0.3 gain 9"}) {
        const auto sound = renderText(join("sound A room 0.1\n", layer));
        EXPECT_NEAR(loudness(sound, kBlow), -14, 0.5) << layer;
        EXPECT_LT(std::abs(sound.back()), 0.001f) << layer;
        for (float s : sound) ASSERT_LT(std::abs(s), 0.96f) << layer;
    }
}

TEST(Sounds, LoudnessIsTheStandardOne) {
    const std::pair<float, float> kHeard[] = {{997, -3.01f}, {100, -4.83f}, {4000, 0.27f}};
    for (const auto& [pitch, decibels] : kHeard) {
        std::vector<float> sine(AudioClip::kRate);
        for (std::size_t i = 0; i < sine.size(); ++i)
            sine[i] = std::sin(2 * std::numbers::pi_v<float> * pitch * static_cast<float>(i) / AudioClip::kRate);
        EXPECT_NEAR(loudness(sine, kWhole), decibels, 0.1f) << pitch;
    }
}

TEST(Sounds, ALoopGoesOnWhereItEnds) {
    // A whole number of waves fits, so a seam would show as a leap.
    const auto loop = renderText("sound A loop 1\nsine pitch 100 for 1.5 attack 0.5 release 0.5\n");
    ASSERT_EQ(loop.size(), std::size_t{AudioClip::kRate});
    float steepest = 0;
    for (std::size_t i = 1; i < loop.size(); ++i) steepest = std::max(steepest, std::abs(loop[i] - loop[i - 1]));
    EXPECT_LE(std::abs(loop.front() - loop.back()), steepest);
}

TEST(Music, ABrokenScoreTellsItsLine) {
    files::TemporaryFolder folder;
    const std::pair<const char*, const char*> kCases[] = {
        {"tempo fast\n", ":1: tempo needs a number"},
        {"chords Dm Hm\n", ":1: there is no note \"Hm\""},
        {"chords Dm\n1 3\n", ":2: nobody plays this"},
        {"chords Dm\nplay 1\nD5 X5\n", ":3: there is no note \"X5\""},
        {"chords Dm\nplay drums\ngong\n", ":3: there is no drum \"gong\""},
        {"chords Dm Gm Dm\nplay 1\n1 | 3\n", ":3: 2 bars don't fill the 3 of the score"},
        {"\nwith nothing\n", ":2: there is no "},
    };
    const files::Path path = folder.path() / "song.txt";
    for (const auto& [text, error] : kCases) {
        files::write(path, text);
        const std::string found = errorOf([&] { renderMusic(path); });
        EXPECT_TRUE(found.starts_with(path.string() + error)) << text << found;
    }
}
