/*
 * Plays sounds in a world, reads clips back as streams and hands broken files to the decoder. The
 * source tests start sounds on an AudioSource, let the world's time run and then ask the source,
 * or the voices of the world's AudioSystem, what is still heard. The stream tests encode a
 * computed tone, decode it, read it in uneven pieces and compare it with the tone sample by
 * sample.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "engine/sound/AudioSource.h"
#include "engine/sound/AudioStream.h"

using namespace engine;

namespace {
// Sets only a length and fills in no samples, which is enough for tests that ask how long a sound
// lasts.
std::shared_ptr<AudioClip> sound(float seconds) {
    auto clip = std::make_shared<AudioClip>();
    clip->size = static_cast<std::size_t>(seconds * AudioClip::kRate);
    return clip;
}

TEST(AudioSource, playsForTheLengthOfItsClipWhateverTheTimeScale) {
    World world;
    auto& source = world.create("horn").add<AudioSource>();
    source.clip = sound(0.1f);
    // Scaled time stands still from here on, so a clip can run out only if its voice goes by
    // unscaled time.
    world.setTimeScale(0);
    world.step();
    EXPECT_FALSE(source.isPlaying());
    source.play();
    // 0.08 s lie within the clip's 0.1 s; the next 0.04 s bring the sum to 0.12 s, past its end.
    world.run(0.08f);
    EXPECT_TRUE(source.isPlaying());
    world.run(0.04f);
    EXPECT_FALSE(source.isPlaying());

    source.loop = true;
    source.play();
    world.run(1);
    EXPECT_TRUE(source.isPlaying());
    source.loop = false;  // plays out
    world.run(0.1f);
    EXPECT_FALSE(source.isPlaying());
}

TEST(AudioSource, aSingleSoundLeavesTheClipAlone) {
    World world;
    SceneObject& object = world.create("horn");
    auto& source = object.add<AudioSource>();
    auto music = sound(1);
    source.clip = music;
    source.loop = true;
    // Takes neither the clip nor the loop of the source: the sound is over after 0.2 s although
    // loop is set.
    source.playOnce(sound(0.1f), 0.5f);
    EXPECT_TRUE(source.isPlaying());
    EXPECT_EQ(source.clip, music);
    // Set after the sound has begun and still heard in it: 0.5 of the source times 0.5 of the call
    // is 0.25.
    source.volume = 0.5f;
    EXPECT_EQ(world.system<AudioSystem>().voices()[0].volume(), 0.25f);
    world.run(0.2f);
    EXPECT_FALSE(source.isPlaying());

    source.play();
    source.play();
    EXPECT_EQ(world.system<AudioSystem>().voices().size(), 1u);
    object.setActive(false);
    EXPECT_FALSE(source.isPlaying());
}

TEST(AudioSource, NoSoundBeginsTwiceInAMoment) {
    World world;
    auto &one = world.create("sword").add<AudioSource>(), &other = world.create("axe").add<AudioSource>();
    // Two clips of the same length, told apart as objects. At half a second they outlast the few
    // steps of the loop, so no voice ends while they are counted.
    const auto blow = sound(0.5f), fall = sound(0.5f);
    const auto count = [&] { return world.system<AudioSystem>().voices().size(); };
    // Each round asks four times, for two clips from two sources, and gets two voices at most. The
    // rule holds across sources, and a clip may begin again only three steps after its last
    // beginning.
    for (auto [step, expected] : {std::pair{0, 2u}, {1, 2u}, {2, 2u}, {3, 4u}}) {
        for (AudioSource* source : {&one, &other}) source->playOnce(blow), source->playOnce(fall);
        EXPECT_EQ(count(), expected) << "after steps: " << step;
        world.step();
    }
}

TEST(AudioSource, ABlowIsEachTimeALittleHigherOrLower) {
    World world;
    auto& source = world.create("sword").add<AudioSource>();
    float least = 2, most = 0;
    for (int i = 0; i < 30; ++i) {
        // A new clip each time, because the same one would not begin twice without a step between.
        // The last argument is how far the pitch may stray from 1.
        source.playOnce(sound(0.1f), 1, 0.1f);
        const float pitch = world.system<AudioSystem>().voices().back().pitch;
        least = std::min(least, pitch), most = std::max(most, pitch);
    }
    EXPECT_TRUE(least >= 0.9f && least < 0.95f && most > 1.05f && most <= 1.1f) << least << " to " << most;
}

// Two notes that fit a whole number of times, so it can go round without a seam.
std::vector<float> notes(std::size_t size) {
    std::vector<float> samples(size);
    for (std::size_t i = 0; i < size; ++i) {
        // Runs over one full turn along the clip, so the factors 50 and 211 are whole turns and
        // the end meets the beginning. With 24000 samples, half a second, they sound at 100 and
        // 422 Hz.
        const float part = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(size);
        samples[i] = 0.4f * std::sin(part * 50) + 0.3f * std::cos(part * 211);
    }
    return samples;
}

std::vector<float> readAll(AudioStream stream, std::size_t count) {
    std::vector<float> heard(count);
    std::size_t done = 0;
    // The pieces go 1, 7, 49, 343, 402, 815 and so on. 1999 is prime and no power of 7 is a
    // multiple of it, so a piece is never empty and the loop gets on.
    for (std::size_t part = 1; done < count; part = part * 7 % 1999) {  // pieces of all sizes
        const std::size_t wanted = std::min(part, count - done), got = stream.read(heard.data() + done, wanted);
        done += got;
        // Fewer samples than asked for mean the end of the stream; the rest of the buffer is cut
        // off below.
        if (got < wanted) break;
    }
    heard.resize(done);
    return heard;
}

// What was heard is nearly that, to the sample, and nothing clicks.
void expectHeard(const std::vector<float>& heard, const std::vector<float>& samples, std::size_t from) {
    const auto wanted = [&](std::size_t i) { return samples[(from + i) % samples.size()]; };
    double wrong[3] = {};  // a sample too early, right, too late
    float click = 0;
    for (std::size_t i = 1; i + 1 < heard.size(); ++i) {
        for (std::size_t k : {0u, 1u, 2u}) wrong[k] += std::pow(heard[i] - wanted(i + 1 - k), 2);
        // Compares the error of neighbouring samples: a small steady error passes, a jump, as at a
        // bad seam, does not.
        click = std::max(click, std::abs((heard[i + 1] - wanted(i + 1)) - (heard[i] - wanted(i))));
    }
    // The tone has a mean square of 0.4²/2 + 0.3²/2 = 0.125, so the error may reach less than a
    // tenth of it.
    EXPECT_LT(wrong[1], 0.01 * static_cast<double>(heard.size()));
    EXPECT_LT(wrong[1], std::min(wrong[0], wrong[2]));
    EXPECT_LT(click, 0.003f);
}

TEST(AudioStream, readsToTheSampleFromAnywhereAndRoundAndRound) {
    // 24000 is 25 times 960, 24001 is one more and 24959 is one less than 26 times 960, so clips
    // end on, just after and just before such a multiple.
    for (std::size_t size : {24000u, 24001u, 24959u}) {
        const std::vector<float> samples = notes(size);
        for (std::size_t from : {std::size_t{0}, std::size_t{960}, std::size_t{12345}, size - 1})
            for (bool isLoop : {false, true}) {
                SCOPED_TRACE(testing::Message() << size << " from " << from << (isLoop ? " in a loop" : ""));
                const auto clip = std::make_shared<AudioClip>(*AudioClip::decode(AudioClip::encode(samples, isLoop)));
                // The half sample puts the start in the middle of a sample, so rounding in the
                // division cannot move it to the one before.
                AudioStream stream(clip, (static_cast<double>(from) + 0.5) / AudioClip::kRate);
                stream.loops = isLoop;
                const std::vector<float> heard = readAll(std::move(stream), 3 * size);
                // A loop fills all three lengths; a single pass from 12345 of 24000 ends after
                // 11655 samples.
                ASSERT_EQ(heard.size(), isLoop ? 3 * size : size - from);
                if (isLoop) expectHeard(heard, samples, from);
            }
    }
}

TEST(AudioClip, refusesFilesThatAreNoSound) {
    const std::string whole = AudioClip::encode(notes(4800), false);
    EXPECT_FLOAT_EQ(AudioClip::decode(whole)->length(), 0.1f);
    std::string longer = whole;
    // Overwrites one byte and keeps the size, so this file must be refused for what it says, not
    // for missing bytes.
    longer[whole.find('\n') + 4] = 1;
    for (const std::string& broken :
         {std::string(), std::string("RIFF"), whole.substr(0, 19), whole.substr(0, whole.size() - 1), longer})
        EXPECT_FALSE(AudioClip::decode(broken));
}
}  // namespace
