#include "services/AudioController.h"

#include <gtest/gtest.h>

#include "engine/base/AssetFolder.h"
#include "engine/scene/Resources.h"
#include "services/MuteFlags.h"

using namespace AudioClipDefines;

namespace {

struct Player : IMuteFlags {
    bool soundMute = false, musicMute = false;
    bool isSoundMute() const override { return soundMute; }
    bool isMusicMute() const override { return musicMute; }
};

struct Audio : testing::Test {
    Audio() {
        engine::Resources::Kind<engine::AudioClip>([](engine::World&, const engine::Asset& asset) {
            if (asset.path == late) return std::shared_ptr<const engine::AudioClip>();
            auto clip = std::make_shared<engine::AudioClip>();
            clip->name = asset.path;
            clip->size = engine::AudioClip::kRate / 2;
            return std::shared_ptr<const engine::AudioClip>(clip);
        });
        late.clear();
        IMuteFlags::Instance = &player;
    }
    // What sounds now, and how loud.
    std::map<std::string, float> heard() {
        std::map<std::string, float> all;
        for (auto& voice : world.system<engine::AudioSystem>().voices()) all[voice.clip->name] += voice.volume();
        return all;
    }
    using Heard = std::map<std::string, float>;
    // A blow and eight others at once: more than there are tracks.
    void fight() {
        audio.PlaySoldierAtkSound(SOLDIER_RACE::ORC, SOLDIER_CLASS::SPEARMAN);
        for (char blow = 'a'; blow < 'i'; ++blow) audio.PlaySound(std::string(1, blow));
    }

    static inline std::string late;  // has not been loaded yet

    engine::World world;
    engine::World::Use use{world};
    Player player;
    AudioController& audio = world.create("Audio").add<AudioController>();
};

}  // namespace

TEST_F(Audio, DropsWhatFindsNoFreeSource) {
    audio.PlayCastleBreakFireLoopSound(1);
    fight();
    audio.PlaySoldierDieSound(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SPEARMAN);  // no such unit
    audio.PlaySound(EFFECT_DESTROY_TOWER);                                    // heard over any fight
    EXPECT_EQ(heard(), (Heard{{"sounds/EFFECT_FIRE", 0},
                              {"sounds/ATK_AXE_THROWER", 0.5f},
                              {"sounds/a", 1},
                              {"sounds/b", 1},
                              {"sounds/c", 1},
                              {"sounds/d", 1},
                              {"sounds/e", 1},
                              {"sounds/EFFECT_DESTROY_TOWER", 1}}));
    world.run(1.2f);
    EXPECT_EQ(heard(), (Heard{{"sounds/EFFECT_FIRE", 0.5f}}));
    audio.PlayCastleBreakFireLoopSound(2);
    audio.PlayCastleBreakFireLoopSound(1);
    world.run(1.2f);
    EXPECT_EQ(heard(), (Heard{{"sounds/EFFECT_FIRE", 1}}));
    audio.StopCastleBreakFireSound();
    world.run(1.2f);
    EXPECT_TRUE(heard().empty());

    player.soundMute = true;
    audio.PlayButtonSound();
    EXPECT_TRUE(heard().empty());
}

TEST_F(Audio, LetsAWallBurnAsSoonAsATrackAndItsSoundAreThere) {
    engine::bakedFilesCome() = true;
    fight();
    late = "sounds/EFFECT_FIRE";
    audio.PlayCastleBreakFireLoopSound(1);
    world.run(1);
    EXPECT_TRUE(heard().empty());
    late.clear();
    world.run(1.2f);
    EXPECT_EQ(heard(), (Heard{{"sounds/EFFECT_FIRE", 0.5f}}));
    engine::bakedFilesCome() = false;
}

TEST_F(Audio, PlaysTheMusicAskedForLast) {
    audio.PlayMusic(BG_INGAME_MAIN_MENU, false);
    EXPECT_EQ(heard(), (Heard{{"music/BG_INGAME_MAIN_MENU", 0.5f}}));
    audio.PlayMusic(BG_INGAME_LOADING, true, 2);
    world.run(1);
    EXPECT_NEAR(heard()["music/BG_INGAME_MAIN_MENU"], 0.25f, 0.02f);
    audio.PlayMusic(BG_INGAME_LOADING, true, 2);  // is on its way
    world.run(1.5f);
    EXPECT_EQ(heard(), (Heard{{"music/BG_INGAME_LOADING", 0.5f}}));

    audio.PlayMusic(BG_INGAME_LEVEL_1, true, 2);
    world.run(1);
    audio.PlayMusic(BG_INGAME_MAIN_MENU, false);  // the search was cancelled
    world.run(3);
    EXPECT_EQ(heard(), (Heard{{"music/BG_INGAME_MAIN_MENU", 0.5f}}));

    audio.PlayMusic(BG_INGAME_LEVEL_1, true, 2);
    world.run(1.9f);
    audio.PlayMusic(BG_INGAME_MAIN_MENU, true);  // cancelled when it was nearly silent
    world.run(1);
    EXPECT_EQ(heard(), (Heard{{"music/BG_INGAME_MAIN_MENU", 0.5f}}));

    int faded = 0;
    audio.FadeOutMusic(1, [&] { ++faded; });
    world.run(2);
    EXPECT_EQ(heard(), (Heard{{"music/BG_INGAME_MAIN_MENU", 0}}));
    EXPECT_EQ(faded, 1);
}

TEST_F(Audio, MutedMusicRunsOnSilently) {
    player.musicMute = true;
    audio.PlayMusicFadeIn(BG_INGAME_LOADING);
    world.run(2);
    EXPECT_EQ(heard(), (Heard{{"music/BG_INGAME_LOADING", 0}}));
    audio.PlayInGameLevelMusic(2);
    audio.PlayInGameLevelMusic(1);
    EXPECT_EQ(heard(), (Heard{{"music/BG_INGAME_LEVEL_2", 0}}));
    audio.ChangeMusicVolume(1);
    EXPECT_EQ(heard(), (Heard{{"music/BG_INGAME_LEVEL_2", 1}}));
}

TEST_F(Audio, MutingCountsWhileTheMusicChanges) {
    auto mute = [this](bool isMute) {  // as the settings do
        player.musicMute = isMute;
        audio.ChangeMusicVolume(isMute ? 0 : 1);
    };
    audio.PlayMusic(BG_INGAME_LOADING, false);
    audio.PlayMusic(BG_INGAME_MAIN_MENU, true, 1, 1);
    world.run(0.5f);
    mute(true);
    world.run(0.1f);
    EXPECT_EQ(heard(), (Heard{{"music/BG_INGAME_LOADING", 0}}));
    world.run(0.7f);
    EXPECT_EQ(heard(), (Heard{{"music/BG_INGAME_MAIN_MENU", 0}}));
    mute(false);
    world.run(1.5f);
    EXPECT_EQ(heard(), (Heard{{"music/BG_INGAME_MAIN_MENU", 0.5f}}));
}

TEST_F(Audio, MusicThatIsNotThereYetBeginsWhenItComes) {
    engine::bakedFilesCome() = true;
    late = "music/BG_INGAME_LOADING";
    audio.PlayMusic(BG_INGAME_LOADING, false);
    world.run(2);
    EXPECT_TRUE(heard().empty());
    late.clear();
    world.run(1);
    EXPECT_EQ(heard(), (Heard{{"music/BG_INGAME_LOADING", 0.5f}}));

    late = "music/BG_INGAME_LEVEL_1";
    audio.PlayMusic(BG_INGAME_LEVEL_1, false);
    audio.PlayMusic(BG_INGAME_MAIN_MENU, false);
    late.clear();
    world.run(2);
    EXPECT_EQ(heard(), (Heard{{"music/BG_INGAME_MAIN_MENU", 0.5f}})) << "nobody wants it any more";
    engine::bakedFilesCome() = false;
}
