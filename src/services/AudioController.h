#pragma once
// Plays the music and all sounds of the game. It survives scene changes.
//
// Sounds are named like their file in sounds/ and music/. What the player has muted makes no sound; muted music runs on
// silently, so that ChangeMusicVolume makes it heard at once.
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Text.h"
#include "engine/sound/AudioSource.h"
#include "names/UnitClass.h"
#include "services/VornGameObject.h"

// The names of all sounds.
namespace AudioClipDefines {
// ATK_SWORDMAN, DIE_SWORDMAN and so on, by the sound word in UnitClasses.def.
#define SOUND_PAIR(word) inline constexpr std::string_view ATK_##word = "ATK_" #word, DIE_##word = "DIE_" #word;
#define SOUNDS(...) __VA_OPT__(SOUND_PAIR(__VA_ARGS__))
#define LOOK(class, folder, file, card, sound, ...) SOUNDS(sound)
#include "names/UnitClasses.def"
#undef SOUND_PAIR
#undef SOUNDS

inline constexpr std::string_view BG_INGAME_LEVEL_1 = "BG_INGAME_LEVEL_1", BG_INGAME_LEVEL_2 = "BG_INGAME_LEVEL_2",
                                  BG_INGAME_LEVEL_3 = "BG_INGAME_LEVEL_3", BG_INGAME_LOADING = "BG_INGAME_LOADING",
                                  BG_INGAME_MAIN_MENU = "BG_INGAME_MAIN_MENU";

inline constexpr std::string_view EFFECT_BOMB_BALLOON = "EFFECT_BOMB_BALLOON",
                                  EFFECT_WIDESPREAD_DAMAGE_PRIEST = "EFFECT_WIDESPREAD_DAMAGE_PRIEST",
                                  EFFECT_ROOT_DRUID = "EFFECT_ROOT_DRUID",
                                  EFFECT_SUMMON_BUSH_TREANT = "EFFECT_SUMMON_BUSH_TREANT",
                                  EFFECT_DAMAGE_REDUCTION_SHAMAN = "EFFECT_DAMAGE_REDUCTION_SHAMAN",
                                  EFFECT_SUMMON_SKELETON_SUMMONER = "EFFECT_SUMMON_SKELETON_SUMMONER",
                                  EFFECT_SLOW_ELECTRIC = "EFFECT_SLOW_ELECTRIC", EFFECT_UPGRADE = "EFFECT_UPGRADE",
                                  EFFECT_WIN_END_BATTLE = "EFFECT_WIN_END_BATTLE",
                                  EFFECT_LOSE_END_BATTLE = "EFFECT_LOSE_END_BATTLE",
                                  EFFECT_COLLECT_ACHIEVEMENT = "EFFECT_COLLECT_ACHIEVEMENT",
                                  EFFECT_COMPLETE_ACHIEVEMENT = "EFFECT_COMPLETE_ACHIEVEMENT",
                                  EFFECT_UNLOCK_NEW_UNIT = "EFFECT_UNLOCK_NEW_UNIT",
                                  EFFECT_CHEST_LANDS = "EFFECT_CHEST_LANDS",
                                  EFFECT_TAP_ON_BUTTON = "EFFECT_TAP_ON_BUTTON",
                                  EFFECT_START_BATTLE = "EFFECT_START_BATTLE",
                                  EFFECT_DESTROY_TOWER = "EFFECT_DESTROY_TOWER",
                                  EFFECT_END_BATTLE_CASTLE_MEDAL = "EFFECT_END_BATTLE_CASTLE_MEDAL",
                                  EFFECT_END_BATTLE_TOWER_MEDAL = "EFFECT_END_BATTLE_TOWER_MEDAL",
                                  EFFECT_ENEMY_UPGRADE = "EFFECT_ENEMY_UPGRADE",
                                  EFFECT_FIGHT_FIND_MATCH = "EFFECT_FIGHT_FIND_MATCH",
                                  EFFECT_FINDING_MATCH_ENTER_LOADING = "EFFECT_FINDING_MATCH_ENTER_LOADING",
                                  EFFECT_FIRE = "EFFECT_FIRE", EFFECT_TIME_COUTNING = "EFFECT_TIME_COUTNING",
                                  EFFECT_SPAWN_TREANT = "EFFECT_SPAWN_TREANT", EFFECT_TEAM_LANDS = "EFFECT_TEAM_LANDS",
                                  EFFECT_TITAN_LANDS = "EFFECT_TITAN_LANDS";
}  // namespace AudioClipDefines

class AudioController : public VornGameObject {
public:
    static inline engine::Singleton<AudioController> Instance;
    static AudioController& get();  // one that is silent where there is none
    // Effects at a time; one more is dropped. The last track is kept for the great moments of a battle.
    static constexpr int MaxAudioTracks = 8;
    static constexpr float MUSIC_VOLUME = 0.5f, ATK_DIE_SOUND_VOLUME = 0.5f;
    static constexpr float FIRE_LEVEL_1 = 0.5f, FIRE_LEVEL_2 = 1;  // volumes

    void created() override;

    // ---- effects ----

    // With `sway` each time a little higher or lower, up to that part of its pitch.
    virtual void PlaySound(std::string_view sound, float volume = 1, float sway = 0);
    // Calls back with the names of the unit's attack and death sounds; not at all for a class without sounds or of
    // another race.
    template <class Call>
    static void PlayBasicSoundSoldier(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass, Call playSoldierSound) {
        const UnitClass& unit = unitClass(soldierClass);
        if (!unit.Sound.empty() && unit.Race == soldierRace)
            playSoldierSound(engine::join("ATK_", unit.Sound), engine::join("DIE_", unit.Sound));
    }
    void PlaySoldierAtkSound(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass);
    void PlaySoldierDieSound(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass);
    void PlayButtonSound() { PlaySound(AudioClipDefines::EFFECT_TAP_ON_BUTTON); }

    // The fire of the own damaged wall: level 1 smokes, 2 burns. It only grows until ResetAudioInGame.
    virtual void PlayCastleBreakFireLoopSound(int level);
    virtual void StopCastleBreakFireSound();  // within a second

    // ---- music; of two calls the later one counts ----

    // Nothing changes when that music is already there. With isAnim the old one fades out first and the new one in.
    virtual void PlayMusic(std::string_view music, bool isAnim, float fadeOutDuration = 0.2f,
                           float fadeInDuration = 0.25f);
    virtual void PlayMusicFadeIn(std::string_view music, float duration = 1, std::function<void()> callback = nullptr);
    virtual void FadeOutMusic(float duration = 1, std::function<void()> callback = nullptr);
    virtual void ChangeMusicVolume(float volume) { MusicSource->volume = volume; }

    static std::string_view GetInGameLevelAudioClip(int castleLevel);
    // Before the battle, so that none of its frames has to wait for them.
    virtual void PrepareInGameMusic();
    virtual void PrepareInGameSounds(const std::vector<SOLDIER_CLASS>& units);
    virtual void PlayInGameLevelMusic(int castleLevel);  // the battle's music rises with the castle, never falls
    virtual void ResetAudioInGame();                     // before the next battle

    // What plays now; others only look.
    engine::AudioSource* MusicSource = nullptr;
    std::vector<engine::AudioSource*> AudioSources;      // for effects
    engine::AudioSource* FireLoopAudioSource = nullptr;  // one of them while the fire burns
    int AudioInGameLevel = 0, FireLoopLevel = 0;

private:
    engine::Routine burn(float volume);
    engine::Routine fade(engine::AudioSource* source, float volume, float duration, std::function<void()> then);
    engine::Routine switchMusic(std::string music, float fadeOutDuration, float fadeInDuration);
    void startMusic(std::string_view music, float volume);
    engine::Routine awaitMusic();  // in a browser its file may still be on the way
    void endMusicFade();
    engine::AudioSource* idleSource(bool isForGreat) const;
    std::shared_ptr<const engine::AudioClip> clip(std::string_view sound);

    std::string musicName_, nextMusicName_;  // what the music source holds, and what a running switch leads to
    engine::RoutineHandle musicFade_, fireFade_, musicArrival_;
    std::set<std::string, std::less<>> missing_;  // sounds without a file so far, each logged once
};
