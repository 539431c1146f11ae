#include "services/AudioController.h"

#include <algorithm>

#include "engine/base/AssetFolder.h"
#include "engine/base/Log.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Resources.h"
#include "services/MuteFlags.h"

namespace {
constexpr float kBetweenTries = 0.1f;  // seconds
constexpr float kSway = 0.08f;         // of what is heard many times in a fight

bool isSoundMute() { return IMuteFlags::Instance && IMuteFlags::Instance->isSoundMute(); }
float musicVolume() {
    return IMuteFlags::Instance && IMuteFlags::Instance->isMusicMute() ? 0 : AudioController::MUSIC_VOLUME;
}

// The music steps back under them for a second, and no fight drowns them.
bool isGreat(std::string_view sound) {
    return sound == AudioClipDefines::EFFECT_DESTROY_TOWER || sound == AudioClipDefines::EFFECT_UPGRADE ||
           sound == AudioClipDefines::EFFECT_ENEMY_UPGRADE || sound == AudioClipDefines::EFFECT_TITAN_LANDS;
}

struct Silence final : AudioController {
    void PlaySound(std::string_view, float, float) override {}
    void PlayCastleBreakFireLoopSound(int) override {}
    void StopCastleBreakFireSound() override {}
    void PlayMusic(std::string_view, bool, float, float) override {}
    void PlayMusicFadeIn(std::string_view, float, std::function<void()> callback) override { end(callback); }
    void FadeOutMusic(float, std::function<void()> callback) override { end(callback); }
    void ChangeMusicVolume(float) override {}
    void PrepareInGameMusic() override {}
    void PrepareInGameSounds(const std::vector<SOLDIER_CLASS>&) override {}
    void PlayInGameLevelMusic(int) override {}
    void ResetAudioInGame() override {}

private:
    static void end(const std::function<void()>& callback) {
        if (callback) callback();
    }
};
}  // namespace

AudioController& AudioController::get() {
    static Silence silence;
    return Instance ? *Instance : silence;
}

void AudioController::created() {
    VornGameObject::created();
    CreateSingleton(Instance, true, true);
    MusicSource = &object().add<engine::AudioSource>();
    MusicSource->loop = true;
    for (int i = 0; i < MaxAudioTracks; ++i) AudioSources.push_back(&object().add<engine::AudioSource>());
}

std::shared_ptr<const engine::AudioClip> AudioController::clip(std::string_view sound) {
    auto found = engine::share<engine::AudioClip>(engine::join(sound.starts_with("BG_") ? "music/" : "sounds/", sound));
    if (!found && !engine::bakedFilesCome() && missing_.emplace(sound).second)
        engine::log::error("There is no sound ", sound);
    return found;
}

// The player may mute the music, or want it back, while it fades.
engine::Routine AudioController::fade(engine::AudioSource* source, float volume, float duration,
                                      std::function<void()> then) {
    const float from = source->volume;
    for (float part = duration > 0 ? 0 : 1, elapsed = 0;;) {
        const bool isSilent = source == MusicSource && musicVolume() == 0;
        source->volume = isSilent ? 0 : from + part * (volume - from);
        co_await engine::nextFrame();
        if (part == 1) break;
        elapsed += world().deltaTime();
        part = std::min(elapsed / duration, 1.0f);
    }
    if (then) then();
}

// ---- effects ----

engine::AudioSource* AudioController::idleSource(bool isForGreat) const {
    const auto end = AudioSources.end() - (isForGreat ? 0 : 1);
    auto idle = std::find_if(AudioSources.begin(), end,
                             [this](auto* source) { return source != FireLoopAudioSource && !source->isPlaying(); });
    return idle == end ? nullptr : *idle;
}

void AudioController::PlaySound(std::string_view sound, float volume, float sway) {
    if (isSoundMute()) return;
    engine::AudioSource* source = idleSource(isGreat(sound));
    if (!source) return;
    source->volume = volume;
    source->playOnce(clip(sound), 1, sway);
    if (!isGreat(sound) || musicVolume() == 0 || musicFade_.isRunning() || !MusicSource->isPlaying()) return;
    MusicSource->volume = musicVolume() / 2;
    musicFade_ = start(fade(MusicSource, MUSIC_VOLUME, 1, nullptr));
}

void AudioController::PlaySoldierAtkSound(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass) {
    PlayBasicSoundSoldier(soldierRace, soldierClass, [&](std::string_view attack, std::string_view) {
        PlaySound(attack, ATK_DIE_SOUND_VOLUME, kSway);
    });
}

void AudioController::PlaySoldierDieSound(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass) {
    PlayBasicSoundSoldier(soldierRace, soldierClass, [&](std::string_view, std::string_view death) {
        PlaySound(death, ATK_DIE_SOUND_VOLUME, kSway);
    });
}

void AudioController::PlayCastleBreakFireLoopSound(int level) {
    if (FireLoopLevel >= level) return;
    FireLoopLevel = level;
    fireFade_.stop();
    fireFade_ = start(burn(level == 2 ? FIRE_LEVEL_2 : FIRE_LEVEL_1));
}

// A wall burns for long: its sound waits until a track is free, and until it has been loaded.
engine::Routine AudioController::burn(float volume) {
    while (!FireLoopAudioSource) {
        engine::AudioSource* idle = idleSource(false);
        const auto fire = idle ? clip(AudioClipDefines::EFFECT_FIRE) : nullptr;
        if (fire) {
            FireLoopAudioSource = idle;
            idle->loop = true;
            idle->clip = fire;
            idle->volume = 0;
            idle->play();
        } else {
            co_await engine::seconds(kBetweenTries);
        }
    }
    engine::Routine louder = fade(FireLoopAudioSource, isSoundMute() ? 0 : volume, isSoundMute() ? 0 : 1, nullptr);
    co_await std::move(louder);
}

void AudioController::StopCastleBreakFireSound() {
    fireFade_.stop();
    if (!FireLoopAudioSource) return;
    std::function<void()> end = [this] {
        FireLoopAudioSource->loop = false;
        FireLoopAudioSource->stop();
        FireLoopAudioSource = nullptr;
    };
    fireFade_ = start(fade(FireLoopAudioSource, 0, 1, end));
}

// ---- music ----

void AudioController::startMusic(std::string_view music, float volume) {
    musicName_ = music;
    MusicSource->stop();
    MusicSource->clip = clip(music);
    MusicSource->volume = volume;
    MusicSource->play();
    musicArrival_.stop();
    if (!MusicSource->clip && engine::bakedFilesCome()) musicArrival_ = start(awaitMusic());
}

engine::Routine AudioController::awaitMusic() {
    while (!MusicSource->clip) {
        co_await engine::seconds(0.5f);
        MusicSource->clip = clip(musicName_);
    }
    MusicSource->play();
}

void AudioController::endMusicFade() {
    musicFade_.stop();
    nextMusicName_.clear();
}

void AudioController::PlayMusic(std::string_view music, bool isAnim, float fadeOutDuration, float fadeInDuration) {
    bool isMute = musicVolume() == 0;
    if (!isMute && nextMusicName_ == music) return;
    endMusicFade();
    if (!isMute && musicName_ == music) {  // perhaps it was on its way out
        musicFade_ = start(fade(MusicSource, MUSIC_VOLUME, isAnim ? fadeInDuration : 0, nullptr));
        return;
    }
    if (isMute || !isAnim) return startMusic(music, musicVolume());
    nextMusicName_ = music;
    musicFade_ = start(switchMusic(std::string(music), fadeOutDuration, fadeInDuration));
}

engine::Routine AudioController::switchMusic(std::string music, float fadeOutDuration, float fadeInDuration) {
    engine::Routine out = fade(MusicSource, 0, fadeOutDuration, nullptr);
    co_await std::move(out);
    startMusic(music, 0);
    engine::Routine in = fade(MusicSource, MUSIC_VOLUME, fadeInDuration, nullptr);
    co_await std::move(in);
    nextMusicName_.clear();
}

void AudioController::PlayMusicFadeIn(std::string_view music, float duration, std::function<void()> callback) {
    endMusicFade();
    startMusic(music, 0);
    musicFade_ = start(fade(MusicSource, MUSIC_VOLUME, duration, std::move(callback)));
}

void AudioController::FadeOutMusic(float duration, std::function<void()> callback) {
    endMusicFade();
    musicFade_ = start(fade(MusicSource, 0, duration, std::move(callback)));
}

std::string_view AudioController::GetInGameLevelAudioClip(int castleLevel) {
    constexpr std::string_view kLevels[] = {AudioClipDefines::BG_INGAME_LEVEL_1, AudioClipDefines::BG_INGAME_LEVEL_2,
                                            AudioClipDefines::BG_INGAME_LEVEL_3};
    return kLevels[std::clamp(castleLevel, 1, 3) - 1];
}

void AudioController::PrepareInGameMusic() {
    for (int level = 1; level <= 3; ++level) clip(GetInGameLevelAudioClip(level));
}

// In a browser they may still be on their way when the first battle begins; then one is read in each frame.
static engine::Routine prepareSounds(std::vector<std::string> names) {
    auto& soon = engine::World::current().system<engine::AudioSystem>().soon;
    soon.clear();
    const bool isLate = engine::bakedFilesCome();
    while (engine::bakedFilesCome()) co_await engine::seconds(0.5f);
    for (const std::string& name : names) {
        soon.push_back(engine::share<engine::AudioClip>("sounds/" + name));
        if (isLate) co_await engine::nextFrame();
    }
}

void AudioController::PrepareInGameSounds(const std::vector<SOLDIER_CLASS>& units) {
    std::vector<std::string> names{std::string(AudioClipDefines::EFFECT_TEAM_LANDS)};
    for (const SOLDIER_CLASS unit : units)
        PlayBasicSoundSoldier(unitClass(unit).Race, unit, [&](std::string_view attack, std::string_view death) {
            names.emplace_back(attack);
            names.emplace_back(death);
        });
    for (const std::string_view sound : {AudioClipDefines::EFFECT_UPGRADE, AudioClipDefines::EFFECT_ENEMY_UPGRADE,
                                         AudioClipDefines::EFFECT_TITAN_LANDS, AudioClipDefines::EFFECT_DESTROY_TOWER})
        names.emplace_back(sound);
    start(prepareSounds(std::move(names)));
}

void AudioController::PlayInGameLevelMusic(int castleLevel) {
    if (AudioInGameLevel >= castleLevel) return;
    AudioInGameLevel = castleLevel;
    if (!nextMusicName_.empty()) endMusicFade();
    startMusic(GetInGameLevelAudioClip(castleLevel), musicVolume());
}

void AudioController::ResetAudioInGame() { AudioInGameLevel = FireLoopLevel = 0; }

COMPONENT(AudioController) {}
