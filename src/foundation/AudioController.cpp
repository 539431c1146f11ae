/*
 * Plays music on one looping source and effects on a fixed set of sources, all made once in
 * created(). An effect takes the first idle source and is dropped when there is none, while the
 * castle fire holds one of them until its fade-out has ended. Volume changes run as routines over
 * several frames, and a running fade is stopped before another starts on the same source.
 */
#include "foundation/AudioController.h"

#include <algorithm>

#include "engine/ComponentTable.h"
#include "engine/Log.h"
#include "engine/Resources.h"
#include "foundation/MuteFlags.h"
#include "foundation/UnitClass.h"

namespace {
// As long as there is no IMuteFlags instance, sound and music both count as switched on.
bool isSoundMute() { return IMuteFlags::Instance && IMuteFlags::Instance->isSoundMute(); }
float musicVolume() {
    return IMuteFlags::Instance && IMuteFlags::Instance->isMusicMute() ? 0 : AudioController::MUSIC_VOLUME;
}
}  // namespace

void AudioController::created() {
    VornGameObject::created();
    CreateSingleton(Instance, true, true);
    music_ = &object().add<engine::AudioSource>();
    music_->loop = true;
    for (int i = 0; i < MaxAudioTracks; ++i) effects_.push_back(&object().add<engine::AudioSource>());
}

// Names that start with BG_ are looked up under music/, all others under sounds/. A missing name
// is logged once, since missing_ remembers it, but the result is null every time.
std::shared_ptr<const engine::AudioClip> AudioController::clip(std::string_view sound) {
    auto found = engine::share<engine::AudioClip>(engine::join(sound.starts_with("BG_") ? "music/" : "sounds/", sound));
    if (!found && missing_.emplace(sound).second) engine::log::error("There is no sound ", sound);
    return found;
}

engine::Routine AudioController::fade(engine::AudioSource* source, float volume, float duration,
                                      std::function<void()> then) {
    float from = source->volume, elapsed = 0;
    while (elapsed < duration) {
        co_await engine::nextFrame();
        elapsed += world().deltaTime();
        source->volume = from + std::min(elapsed / duration, 1.0f) * (volume - from);
    }
    source->volume = volume;
    // The end volume holds for one frame before the callback runs, which may stop the source.
    co_await engine::nextFrame();
    if (then) then();
}

// ---- effects ----

engine::AudioSource* AudioController::idleSource() const {
    // The fire's source is passed over even when it is not playing, or an effect would change its
    // volume.
    auto idle = std::find_if(effects_.begin(), effects_.end(),
                             [this](auto* source) { return source != fire_ && !source->isPlaying(); });
    return idle == effects_.end() ? nullptr : *idle;
}

void AudioController::PlaySound(std::string_view sound, float volume) {
    if (isSoundMute()) return;
    engine::AudioSource* source = idleSource();
    if (!source) return;
    source->volume = volume;
    source->playOnce(clip(sound));
}

void AudioController::playUnit(std::string_view kind, SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass) {
    const UnitClass& unit = unitClass(soldierClass);
    // A unit without a sound, or one asked for with a race that is not its own, stays silent.
    if (!unit.Sound.empty() && unit.Race == soldierRace)
        PlaySound(engine::join(kind, unit.Sound), ATK_DIE_SOUND_VOLUME);
}

void AudioController::PlaySoldierAtkSound(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass) {
    playUnit("ATK_", soldierRace, soldierClass);
}

void AudioController::PlaySoldierDieSound(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass) {
    playUnit("DIE_", soldierRace, soldierClass);
}

void AudioController::PlayCastleBreakFireLoopSound(int level) {
    // The fire only grows: a level equal to or below the last one changes nothing until
    // ResetAudioInGame.
    if (fireLevel_ >= level) return;
    fireLevel_ = level;
    if (!fire_) {
        fire_ = idleSource();
        if (!fire_) return;
        fire_->loop = true;
        fire_->clip = clip(AudioClipDefines::EFFECT_FIRE);
        // Starts silent, so that the fade below brings the fire in from 0; a higher level later
        // fades on from the present volume.
        fire_->volume = 0;
        fire_->play();
    }
    fireFade_.stop();
    if (isSoundMute())
        fire_->volume = 0;
    else
        fireFade_ = start(fade(fire_, level == 2 ? 1.0f : 0.5f, 1, nullptr));
}

void AudioController::StopCastleBreakFireSound() {
    fireFade_.stop();
    if (!fire_) return;
    // Runs after the fade-out. Only then does fire_ become null and its source free for other
    // effects; if the fire starts again earlier, stopping fireFade_ drops this step and the same
    // source goes on.
    std::function<void()> end = [this] {
        fire_->loop = false;
        fire_->stop();
        fire_ = nullptr;
    };
    fireFade_ = start(fade(fire_, 0, 1, end));
}

// ---- music ----

void AudioController::startMusic(std::string_view music, float volume) {
    musicName_ = music;
    music_->stop();
    music_->clip = clip(music);
    music_->volume = volume;
    music_->play();
}

void AudioController::endMusicFade() {
    musicFade_.stop();
    nextMusicName_.clear();
}

// nextMusicName_ is the track a switch is heading for, musicName_ the one on the source. Asking
// again for the track being faded to leaves that switch alone. When muted, the track starts at
// once at volume 0, without a fade.
void AudioController::PlayMusic(std::string_view music, bool isAnim, float fadeOutDuration, float fadeInDuration) {
    bool isMute = musicVolume() == 0;
    if (!isMute && nextMusicName_ == music) return;
    endMusicFade();
    if (!isMute && musicName_ == music) return;
    if (isMute || !isAnim) return startMusic(music, musicVolume());
    nextMusicName_ = music;
    musicFade_ = start(switchMusic(std::string(music), fadeOutDuration, fadeInDuration));
}

// Takes the name as its own string, because the routine outlives the call and a view could dangle.
// The source is shared, so the old track must be silent before startMusic puts in the new one.
engine::Routine AudioController::switchMusic(std::string music, float fadeOutDuration, float fadeInDuration) {
    engine::Routine out = fade(music_, 0, fadeOutDuration, nullptr);
    co_await std::move(out);
    startMusic(music, 0);
    engine::Routine in = fade(music_, musicVolume(), fadeInDuration, nullptr);
    co_await std::move(in);
    nextMusicName_.clear();
}

void AudioController::PlayMusicFadeIn(std::string_view music, float duration, std::function<void()> callback) {
    endMusicFade();
    startMusic(music, 0);
    musicFade_ = start(fade(music_, musicVolume(), duration, std::move(callback)));
}

void AudioController::FadeOutMusic(float duration, std::function<void()> callback) {
    endMusicFade();
    musicFade_ = start(fade(music_, 0, duration, std::move(callback)));
}

std::string_view AudioController::GetInGameLevelAudioClip(int castleLevel) {
    constexpr std::string_view kLevels[] = {AudioClipDefines::BG_INGAME_LEVEL_1, AudioClipDefines::BG_INGAME_LEVEL_2,
                                            AudioClipDefines::BG_INGAME_LEVEL_3};
    // Levels outside 1 to 3 take the nearest track: 0 gives index 0, 5 gives index 2.
    return kLevels[std::clamp(castleLevel, 1, 3) - 1];
}

void AudioController::PlayInGameLevelMusic(int castleLevel) {
    if (musicLevel_ >= castleLevel) return;
    musicLevel_ = castleLevel;
    if (!nextMusicName_.empty()) endMusicFade();
    startMusic(GetInGameLevelAudioClip(castleLevel), musicVolume());
}

// Without this a new battle would start with the old levels, and its level 1 music and fire would
// be ignored.
void AudioController::ResetAudioInGame() { musicLevel_ = fireLevel_ = 0; }

COMPONENT(AudioController) {}
