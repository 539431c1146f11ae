#pragma once
// The stickers of one set, to be sent with a touch.
#include <vector>

#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "engine/templates/Template.h"
#include "names/Sticker.h"
#include "services/VornGameObject.h"

class StickerAvatarGUISlot : public VornGameObject {
public:
    void created() override;
    void AssignData(const Sticker& sticker);
    void OnTouchEvent();

    engine::Image *AvatarImg = nullptr, *BackgroundImg = nullptr;
    Sticker StickerID;

private:
    engine::Vec2 OriginImgPos;  // anchored
    engine::Vec3 OriginImgScale;
};

class StickerAvatarGroup : public VornGameObject {
public:
    static constexpr int MAX_SLOTS = 6;

    void created() override;
    void AssignData(STICKER_SET set);
    void ReloadNewSticker(STICKER_SET set);  // the old row sinks and fades, then the new one comes up

    engine::Checked<const engine::Template> StickerAvatarGUISlotPrefab;
    std::vector<engine::Checked<StickerAvatarGUISlot>> AvatarSlots;
    STICKER_SET CurrentStickerSetID = STICKER_SET::USED_STICKERS;

private:
    engine::Routine reload(STICKER_SET set);
    void move(bool isIn);

    engine::Checked<engine::CanvasGroup> CanvasGroup_GC;
    float originY_ = 0;
    engine::RoutineHandle _ReloadCoroutine;
};
