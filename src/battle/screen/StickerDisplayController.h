#pragma once
// The speech bubble beside a player's name: his sticker pops up, stays a second and shrinks away. A new one waits until
// the old one is gone.
#include "engine/controls/Image.h"
#include "engine/pictures/Skeleton.h"
#include "names/Sticker.h"
#include "services/VornGameObject.h"

class StickerDisplayController : public VornGameObject {
public:
    void created() override;

    void Show(const Sticker& sticker);
    void HideSticker();  // at once

    engine::SceneObject* StickerPnl = nullptr;
    engine::Skeleton* StickerSkeletonAnimation = nullptr;
    engine::Image* BackgroundImg = nullptr;

private:
    engine::Routine play(STICKER_SET set, std::string name);
    void layOut(STICKER_SET set, std::string_view name);

    engine::Vec2 _OriginStickerPosition;  // anchored
    engine::Vec3 _OriginStickerScale;
    STICKER_SET shownSet_ = STICKER_SET::USED_STICKERS;  // whose figure is loaded; none yet
    engine::RoutineHandle running_;
};
