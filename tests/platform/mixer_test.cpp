#include "platform/desktop/Mixer.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "engine/scene/SceneObject.h"

using namespace engine;

namespace {
struct MixerTest : testing::Test {
    World world;
    AudioSource& source = world.create("source").add<AudioSource>();
    platform::Mixer mixer;

    std::vector<std::int16_t> next(std::size_t pairs) {
        mixer.follow(world.system<AudioSystem>());
        std::vector<std::int16_t> out(pairs * 2);
        mixer.mix(out.data(), pairs);
        return out;
    }
    // A wave of 100 samples, over and over.
    std::shared_ptr<const AudioClip> wave(std::size_t size, float strength) {
        std::vector<float> samples(size);
        for (std::size_t i = 0; i < size; ++i) samples[i] = strength * sine(i);
        return std::make_shared<AudioClip>(*AudioClip::decode(AudioClip::encode(samples, true)));
    }
    static float sine(std::size_t i) { return std::sin(2 * std::numbers::pi_v<float> * static_cast<float>(i) / 100); }
};

TEST_F(MixerTest, playsOnBothSidesAndLoopsWithoutAGap) {
    source.clip = wave(5000, 0.1f);
    source.loop = true;
    source.play();
    auto heard = next(12000);
    for (std::size_t i = 0; i < 12000; ++i) {
        ASSERT_NEAR(heard[2 * i], 0.1f * 0.9f * 32767 * sine(i), 200) << i;
        ASSERT_EQ(heard[2 * i], heard[2 * i + 1]);
    }

    source.stop();
    next(2000);  // fades
    heard = next(10);
    EXPECT_EQ(*std::max_element(heard.begin(), heard.end()), 0);
}

TEST_F(MixerTest, goesOnUnheardWhileItIsSilent) {
    source.clip = wave(20000, 0.5f);
    source.play();
    next(5000);
    mixer.setSilent(true);
    next(1000);
    EXPECT_EQ(next(5000)[500], 0);
    mixer.setSilent(false);
    next(4000);  // 15000 by now
    const auto heard = next(8000);
    EXPECT_NE(heard[2 * 4925], 0);
    EXPECT_EQ(heard[2 * 5025], 0) << "it ends when it would have";
}

TEST_F(MixerTest, comesBackWhenItsDeviceHasGone) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    constexpr SDL_AudioDeviceID kFirst = 2;  // that a program opens
    {
        platform::Mixer own;
        ASSERT_TRUE(own.start());
        SDL_Event gone{};
        gone.type = SDL_AUDIODEVICEREMOVED;
        gone.adevice.which = kFirst;
        own.take(gone);
        EXPECT_EQ(SDL_GetAudioDeviceStatus(kFirst), SDL_AUDIO_STOPPED);
        own.follow(world.system<AudioSystem>());
        EXPECT_EQ(SDL_GetAudioDeviceStatus(kFirst), SDL_AUDIO_PLAYING);
    }
    unsetenv("SDL_AUDIODRIVER");
}

TEST_F(MixerTest, playsHigherAndLower) {
    source.playOnce(wave(5000, 0.1f), 1, 0.2f);
    const float pitch = world.system<AudioSystem>().voices()[0].pitch;
    ASSERT_GT(std::abs(pitch - 1), 0.001f);
    const auto heard = next(6500);
    const auto length = static_cast<std::size_t>(4900 / pitch);
    for (std::size_t i = 0; i < length; ++i) {
        const float place = 2 * std::numbers::pi_v<float> * pitch * static_cast<float>(i) / 100;
        ASSERT_NEAR(heard[2 * i], 0.1f * 0.9f * 32767 * std::sin(place), 200) << i;
    }
    EXPECT_EQ(heard[2 * static_cast<std::size_t>(5010 / pitch)], 0) << "over";
}

TEST_F(MixerTest, manyLoudSoundsNeverTurnOver) {
    for (int i = 0; i < 40; ++i) source.playOnce(wave(1000, 0.9f));
    const auto heard = next(1000);
    for (std::size_t i = 0; i < 1000; ++i)
        if (std::abs(sine(i)) > 0.3f) {
            ASSERT_GT(heard[2 * i] * sine(i), 9000) << i;
        }
    EXPECT_EQ(next(100)[0], 0);
}
}  // namespace
