#pragma once
// The picker of the battle screen, with a tab for every set that the player has and the chosen set's stickers below,
// and both speech bubbles. Once he has used enough stickers, they get a tab of their own.
#include "battle/screen/ScreenPanels.h"
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "engine/controls/SnapView.h"
#include "engine/templates/Template.h"
#include "services/ScrollViewSnapPagingController.h"

class StickerAvatarGroup;
class StickerDisplayController;

class StickerSetFrameGUISlot : public VornGameObject {
public:
    void AssignData(STICKER_SET set);
    void OnTouchEvent();

    engine::Image* StickerImg = nullptr;
    STICKER_SET StickerSetID = STICKER_SET::USED_STICKERS;
};

class StickerGUIController : public VornGameObject, public IStickerGUI {
public:
    void created() override;

    void Initialize() override;
    bool IsDisplay() const override { return IsStickerGroupActive; }
    void ShowStickerGroup(bool isAnim) override;
    void HideStickerGroup(bool isAnim) override;
    void OnHideTouch() { HideStickerGroup(true); }
    void ShowStickerAvatarGroup(STICKER_SET set);
    void DisplayStickerDisplay(bool isPlayer, const Sticker& sticker) override;

    engine::Checked<const engine::Template> StickerGroupPrefab, StickerSlotPrefab;  // a page, and a tab on it
    engine::CanvasGroup* StickerGroupPnl = nullptr;
    engine::SceneObject* StickerScrollContentParent = nullptr;
    engine::SnapView* HorizontalScrollSnap_GC = nullptr;
    ScrollViewSnapPagingController* PagingController = nullptr;
    StickerAvatarGroup* StickerAvatarGroup_GC = nullptr;
    StickerDisplayController *PlayerStickyDisplay = nullptr, *EnemyStickyDisplay = nullptr;

private:
    void StickerGroupInitialize();
    void SetStickerGroupActive(bool isActive);
    void move(bool isIn);

    bool IsStickerGroupActive = false;
    bool _IsShownStickerHistory = false;
    engine::Vec2 openPlace_;  // anchored
};
