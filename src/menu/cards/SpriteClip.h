#pragma once
// Plays pictures one after the other in an image, over and over.
#include <vector>

#include "engine/controls/Image.h"
#include "services/VornGameObject.h"

class SpriteClip : public VornGameObject {
public:
    enum class CLIP_STATE { INIT, STOP, PAUSE, PLAYING };

    void created() override;
    void SetClipData(std::vector<const engine::Sprite*> sprites);  // at least one; again after each stop
    void PlayClip();                                               // fades in, or goes on after a pause
    void PauseClip();
    void StopClip();  // gone, without pictures
    void update(float dt) override;

    engine::Image* Clip = nullptr;
    float ClipDuration = 1;  // seconds, of all pictures together
    CLIP_STATE State = CLIP_STATE::INIT;

private:
    std::vector<const engine::Sprite*> sprites_;
    std::size_t frame_ = 0;
    float time_ = 0;  // of the present picture
};
