/*
 * Shows up to six stickers of one set in a row of reused slots. The group spawns its slots once
 * and later just refills or hides them; a touched slot records its sticker in the history and
 * hands it to the battle screen. Changing the set runs as a routine that sinks the row, refills it
 * while it is faint and raises it again.
 */
#include "battle/screen/StickerAvatarGroup.h"

#include "battle/screen/GUIController.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"
#include "names/VornUtil.h"
#include "profile/StickerHelper.h"

using namespace engine;

namespace {
constexpr float kTextSize = 1.65f, kTextY = -25;
constexpr float kMove = 0.15f, kWay = 20, kFaded = 0.1f;
}  // namespace

// ---- one sticker ----

void StickerAvatarGUISlot::created() {
    VornGameObject::created();
    // Place and scale are kept as the template has them, because AssignData changes both. Working
    // from these copies lets a slot go from a text sticker back to a picture without the changes
    // adding up.
    OriginImgPos = AvatarImg->object().rectangle()->anchoredPosition();
    OriginImgScale = AvatarImg->object().localScale();
}

void StickerAvatarGUISlot::AssignData(const Sticker& sticker) {
    StickerID = sticker;
    AvatarImg->sprite = StickerHelper::GetAvatarStickerSprite(sticker);
    // Has to follow the new sprite, whose size it takes.
    AvatarImg->setNativeSize();
    const bool isText = sticker.SetID == STICKER_SET::TEXT;
    Vec2 place = OriginImgPos;
    if (isText) place.y = kTextY;
    AvatarImg->object().rectangle()->setAnchoredPosition(place);
    AvatarImg->object().setLocalScale(OriginImgScale * (isText ? kTextSize : 1));
    BackgroundImg->setColor(isText ? VornUtil::COLOR_ZERO_ALPHA : Color{});
}

void StickerAvatarGUISlot::OnTouchEvent() {
    StickerHelper::AddStickerToHistories(StickerID);
    if (GUIController* screen = GUIController::Instance) screen->ShowPlayerSticker(StickerID);
}

// ---- the row ----

void StickerAvatarGroup::created() {
    VornGameObject::created();
    CanvasGroup_GC = object().component<CanvasGroup>();
    // The resting height is read before any move, since move() derives both ends of its path from
    // it.
    originY_ = object().localPosition().y;
    for (int i = 0; i < MAX_SLOTS; ++i)
        AvatarSlots.push_back(StickerAvatarGUISlotPrefab->spawn(&object()).component<StickerAvatarGUISlot>());
}

void StickerAvatarGroup::AssignData(STICKER_SET set) {
    CurrentStickerSetID = set;
    const std::vector<Sticker> stickers = StickerHelper::GetStickers(set);
    // A set of four fills slots 0 to 3 and hides 4 and 5. Stickers past the last slot are not
    // shown.
    for (std::size_t i = 0; i < AvatarSlots.size(); ++i) {
        AvatarSlots[i]->object().setActive(i < stickers.size());
        if (i < stickers.size()) AvatarSlots[i]->AssignData(stickers[i]);
    }
}

void StickerAvatarGroup::ReloadNewSticker(STICKER_SET set) {
    // The set is noted before the animation ends, so a second touch on the same tab does not start
    // it again. The old routine is stopped, or it could wake later and fill in the set chosen
    // before.
    if (set == CurrentStickerSetID) return;
    CurrentStickerSetID = set;
    _ReloadCoroutine.stop();
    _ReloadCoroutine = start(reload(set));
}

Routine StickerAvatarGroup::reload(STICKER_SET set) {
    move(false);
    // Waits as long as the sinking takes, so the stickers change at the lowest and faintest point.
    co_await seconds(kMove);
    AssignData(set);
    co_await nextFrame();
    move(true);
}

void StickerAvatarGroup::move(bool isIn) {
    const float low = originY_ - kWay;
    tween::cancel(object());
    // Both ends are given outright, so a move that was cut short leaves no offset behind. With
    // originY_ at 100 the row travels between 80 and 100.
    tween::moveLocalY(object(), isIn ? originY_ : low, kMove).from(isIn ? low : originY_);
    tween::fade(object(), *CanvasGroup_GC, isIn ? 1 : kFaded, kMove).from(isIn ? kFaded : 1);
}

COMPONENT(StickerAvatarGUISlot) {
    NEEDS(AvatarImg, BackgroundImg);
    HANDLES(OnTouchEvent);
}
COMPONENT(StickerAvatarGroup) { TAKES(StickerAvatarGUISlotPrefab); }
