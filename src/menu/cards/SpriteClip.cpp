/*
 * Steps through a list of sprites by frame time while the state is PLAYING. SetClipData has to
 * come before PlayClip, which ignores an empty list, and again after StopClip, which empties it. A
 * pause keeps the picture and its time, so playing goes on from there.
 */
#include "menu/cards/SpriteClip.h"

#include "engine/scene/ComponentTable.h"

using namespace engine;

namespace {
constexpr float kFade = 0.25f;  // seconds
}

void SpriteClip::created() {
    VornGameObject::created();
    Clip->setAlpha(0);
}

void SpriteClip::SetClipData(std::vector<const Sprite*> sprites) {
    sprites_ = std::move(sprites);
    frame_ = 0;
    time_ = 0;
    Clip->sprite = sprites_.at(0);
}

void SpriteClip::PlayClip() {
    if (State == CLIP_STATE::PLAYING || sprites_.empty()) return;
    State = CLIP_STATE::PLAYING;
    tween::fade(object(), *Clip, 1, kFade);
}

void SpriteClip::PauseClip() {
    if (State == CLIP_STATE::PLAYING) State = CLIP_STATE::PAUSE;
}

void SpriteClip::StopClip() {
    if (State != CLIP_STATE::PLAYING && State != CLIP_STATE::PAUSE) return;
    State = CLIP_STATE::STOP;
    tween::cancel(object());
    Clip->setAlpha(0);
    Clip->sprite = nullptr;
    sprites_.clear();
}

// One picture a frame at most; what is left of the time counts for the next one.
void SpriteClip::update(float dt) {
    if (State != CLIP_STATE::PLAYING) return;
    // With a ClipDuration of 1 and four pictures each gets 0.25 seconds. A first step of 0.3 then
    // shows the second picture and carries 0.05 over.
    const float each = ClipDuration / static_cast<float>(sprites_.size());
    time_ += dt;
    if (time_ < each) return;
    time_ -= each;
    frame_ = (frame_ + 1) % sprites_.size();
    Clip->sprite = sprites_[frame_];
}

COMPONENT(SpriteClip) {
    NEEDS(Clip);
    TAKES(ClipDuration);
}
