/*
 * Plays one sticker at a time in a bubble that grows from nothing, stays and shrinks. Show()
 * replaces the running routine with a new one, which first shrinks whatever is still visible,
 * loads another figure if the set has changed, lays it out and then pops it up. The scale of
 * StickerPnl is the shared state: above zero means that something is on view.
 */
#include "battle/screen/StickerDisplayController.h"

#include <cmath>

#include "engine/base/Log.h"
#include "engine/pictures/Figure.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Resources.h"
#include "names/VornUtil.h"
#include "profile/StickerHelper.h"

using namespace engine;

namespace {
constexpr float kPop = 0.25f, kStay = 1;  // seconds
constexpr float kTextSize = 0.5f, kQueenHeight = -50;

// Texts are wide: where their middle stands.
constexpr std::pair<std::string_view, float> kTextPlaces[] = {{STICKER_ANIM_NAME_ID::GOOD_GAME, 32},
                                                              {STICKER_ANIM_NAME_ID::LOL, 88},
                                                              {STICKER_ANIM_NAME_ID::OKAY, 74},
                                                              {STICKER_ANIM_NAME_ID::WELL_PLAYED, 32},
                                                              {STICKER_ANIM_NAME_ID::WHOOPS, 46}};
}  // namespace

void StickerDisplayController::created() {
    VornGameObject::created();
    SceneObject& figure = StickerSkeletonAnimation->object();
    // Kept as authored, because layOut() starts from these values for each sticker and overwrites
    // the live ones.
    _OriginStickerPosition = figure.rectangle()->anchoredPosition();
    _OriginStickerScale = figure.localScale();
    HideSticker();
}

void StickerDisplayController::HideSticker() {
    // The routine is stopped before its tween, or it could go on to its next step and show the
    // bubble again.
    running_.stop();
    tween::cancel(*StickerPnl);
    StickerPnl->setLocalScale(0);
}

void StickerDisplayController::Show(const Sticker& sticker) {
    running_.stop();
    // play() takes the name by value, so the routine holds its own copy through all its waits,
    // even if the caller's sticker is gone by then.
    running_ = start(play(sticker.SetID, sticker.AnimNameID));
}

Routine StickerDisplayController::play(STICKER_SET set, std::string name) {
    tween::cancel(*StickerPnl);
    const Vec3 hidden, whole{1, 1, 1};
    // A bubble cut short halfway shrinks from the scale it has reached. A hidden one skips this
    // and does not lose the quarter second.
    if (StickerPnl->localScale().x > 0) co_await tween::scale(*StickerPnl, hidden, kPop).ease(Ease::IN_BACK);
    // Stickers of the same set share a figure, so a repeat from that set needs no loading. While a
    // new one loads, the panel stays at scale zero.
    if (set != shownSet_) {
        const LoadRequest<Figure> request(StickerHelper::GetSpineDataAsset(set));
        while (!request.isDone()) co_await nextFrame();
        const std::shared_ptr<const Figure> figure = request.get();
        // shownSet_ is left as it was, so the next sticker of this set tries to load again.
        if (!figure) {
            log::error("There is no figure for the stickers ", set);
            co_return;
        }
        StickerSkeletonAnimation->swap(figure->data, figure->look);
        shownSet_ = set;
    }
    layOut(set, name);
    // Clears what the previous animation left on the bones before the new one starts.
    StickerSkeletonAnimation->setToSetupPose();
    StickerSkeletonAnimation->set(name, true);
    co_await tween::scale(*StickerPnl, whole, kPop).ease(Ease::OUT_BOUNCE);
    co_await seconds(kStay);
    co_await tween::scale(*StickerPnl, hidden, kPop).ease(Ease::IN_BACK);
}

void StickerDisplayController::layOut(STICKER_SET set, std::string_view name) {
    const bool isText = set == STICKER_SET::TEXT;
    Vec2 place = _OriginStickerPosition;
    Vec3 size = _OriginStickerScale;
    if (isText) {
        // Takes the sign of the bubble's world scale, so two negatives cancel: under a parent of x
        // -1, a width of 1 becomes -0.5 and the text still reads left to right.
        size = Vec3{std::copysign(size.x, object().worldScale().x), size.y, size.z} * kTextSize;  // never mirrored
        // A text that is not in the table keeps the authored x.
        for (const auto& [text, x] : kTextPlaces)
            if (text == name) place.x = x;
    }
    if (set == STICKER_SET::QUEEN) place.y = kQueenHeight;
    BackgroundImg->setColor(isText ? VornUtil::COLOR_ZERO_ALPHA : Color{});
    StickerSkeletonAnimation->object().setLocalScale(size);
    StickerSkeletonAnimation->object().rectangle()->setAnchoredPosition(place);
}

COMPONENT(StickerDisplayController) { NEEDS(StickerPnl, StickerSkeletonAnimation, BackgroundImg); }
