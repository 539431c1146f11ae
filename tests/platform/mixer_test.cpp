#include "platform/desktop/Mixer.h"

#include <gtest/gtest.h>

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
    std::shared_ptr<AudioClip> clip(std::vector<std::int16_t> samples, int channels) {
        auto made = std::make_shared<AudioClip>();
        made->samples = std::move(samples);
        made->channels = channels;
        return made;
    }
};

TEST_F(MixerTest, keepsTheSidesApartAndLoopsWithoutAGap) {
    source.clip = clip({1000, 0, 2000, 0, 3000, 0}, 2);
    source.loop = true;
    source.play();
    auto heard = next(7);
    EXPECT_GT(heard[2], heard[0] * 1.8f);
    EXPECT_EQ(heard[6], heard[0]);
    EXPECT_EQ(heard[12], heard[0]);
    for (std::size_t i = 1; i < heard.size(); i += 2) EXPECT_EQ(heard[i], 0);

    source.stop();
    next(2000);  // fades
    heard = next(10);
    EXPECT_EQ(*std::max_element(heard.begin(), heard.end()), 0);
}

TEST_F(MixerTest, manyLoudSoundsNeverTurnOver) {
    auto loud = clip(std::vector<std::int16_t>(100, 32767), 1);
    for (int i = 0; i < 40; ++i) source.playOnce(loud);
    for (std::int16_t sample : next(100)) ASSERT_GT(sample, 30000);
    auto silence = next(100);
    EXPECT_EQ(silence[0], 0);
}
}  // namespace
