#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/sound/AudioSource.h"

using namespace engine;

namespace {
std::shared_ptr<AudioClip> sound(float seconds) {
    auto clip = std::make_shared<AudioClip>();
    clip->samples.assign(static_cast<std::size_t>(seconds * AudioClip::kRate), 1000);
    return clip;
}

TEST(AudioSource, playsForTheLengthOfItsClipWhateverTheTimeScale) {
    World world;
    auto& source = world.create("horn").add<AudioSource>();
    source.clip = sound(0.1f);
    world.setTimeScale(0);
    world.step();
    EXPECT_FALSE(source.isPlaying());
    source.play();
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
    source.playOnce(sound(0.1f), 0.5f);
    EXPECT_TRUE(source.isPlaying());
    EXPECT_EQ(source.clip, music);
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

TEST(AudioClip, refusesFilesThatAreNoSound) {
    files::TemporaryFolder folder;
    auto header = [](std::uint32_t length) {
        std::string bytes = "RIFF....WAVEfmt ";
        auto put = [&](std::uint32_t value, int size) { bytes.append(reinterpret_cast<const char*>(&value), size); };
        put(16, 4), put(1, 2), put(2, 2), put(AudioClip::kRate, 4), put(0, 4), put(4, 2), put(16, 2);
        bytes += "data";
        put(length, 4);
        return bytes;
    };
    files::Path path = folder.path() / "horn.wav";
    files::write(path, header(8) + std::string("\1\0\2\0\3\0\4\0", 8));
    auto clip = AudioClip::load(path);
    ASSERT_TRUE(clip);
    EXPECT_EQ(clip->name, "horn");
    EXPECT_EQ(clip->channels, 2);
    EXPECT_EQ(clip->samples, (std::vector<std::int16_t>{1, 2, 3, 4}));

    log::Capture log;
    for (const std::string& broken :
         {std::string("RIFF"), header(4000000000u), header(8).substr(0, 30), std::string()}) {
        files::write(path, broken);
        EXPECT_FALSE(AudioClip::load(path));
    }
    EXPECT_EQ(log.count("horn.wav"), 4);
}
}  // namespace
