/*
 * Runs the sticker picker and passes stickers on to the two bubbles. Initialize() builds the tabs
 * in pages from the player's profile and fills the row below; a touched tab finds the picker among
 * its parents and asks it for another set. Showing and hiding move the panel between its open
 * place and a parking place far away. The history tab appears once the list of used stickers is
 * full, which is checked at the start and whenever the picker closes.
 */
#include "battle/screen/StickerGUIController.h"

#include "battle/screen/StickerAvatarGroup.h"
#include "battle/screen/StickerDisplayController.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"
#include "names/GameSettings.h"
#include "profile/PlayerData.h"
#include "profile/StickerHelper.h"

using namespace engine;

namespace {
constexpr std::size_t kTabsOfAPage = 6;
constexpr float kMove = 0.3f, kWay = 1.5f;  // seconds, and times the picker's height
constexpr float kParked = 10000;

const SavedPlayerData& profile() { return PlayerData::Instance->PlayerDataFile; }
bool isHistoryFull() { return profile().UsedStickers.size() >= GAME_SETTING::MAX_SAVE_USED_STICKER; }
}  // namespace

// ---- a tab ----

void StickerSetFrameGUISlot::AssignData(STICKER_SET set) {
    StickerSetID = set;
    StickerImg->sprite = StickerHelper::GetDefaultAvatarStickerSprite(set);
    StickerImg->setNativeSize();
    const Vec3 scale = StickerImg->object().localScale();
    // Multiplies the scale the image has now, so this counts on a freshly spawned tab: a second
    // call with TEXT would make it four times as large. StickerGroupInitialize() calls it once for
    // each tab it spawns.
    if (set == STICKER_SET::TEXT) StickerImg->object().setLocalScale(scale * 2);
    if (set == STICKER_SET::USED_STICKERS) StickerImg->object().setLocalScale(1);
}

void StickerSetFrameGUISlot::OnTouchEvent() {
    // The tab sits on a page inside the scroll content, so the picker is some levels up and is
    // searched for by climbing.
    for (const SceneObject* above = object().parent(); above; above = above->parent())
        if (auto picker = above->component<StickerGUIController>()) picker->ShowStickerAvatarGroup(StickerSetID);
}

// ---- the picker ----

void StickerGUIController::created() {
    VornGameObject::created();
    // Must be read before the next line parks the panel, or the parking place would count as the
    // open one.
    openPlace_ = StickerGroupPnl->object().rectangle()->anchoredPosition();
    SetStickerGroupActive(false);
}

void StickerGUIController::Initialize() {
    if (!PlayerData::Instance) return;  // a battle of nobody
    // Comes first because it sets _IsShownStickerHistory, which decides the set shown below.
    StickerGroupInitialize();
    const std::vector<STICKER_SET>& sets = profile().UnlockableStickerSets;
    const STICKER_SET first = sets.empty() ? STICKER_SET::GUNNER : sets.front();
    StickerAvatarGroup_GC->AssignData(_IsShownStickerHistory ? STICKER_SET::USED_STICKERS : first);
}

void StickerGUIController::StickerGroupInitialize() {
    _IsShownStickerHistory = isHistoryFull();
    // A copy, since the history tab is put in front of it and must not get into the profile.
    std::vector<STICKER_SET> sets = profile().UnlockableStickerSets;
    if (_IsShownStickerHistory) sets.insert(sets.begin(), STICKER_SET::USED_STICKERS);
    while (StickerScrollContentParent->childCount() > 0) StickerScrollContentParent->child(0)->discard();
    SceneObject* page = nullptr;
    for (std::size_t i = 0; i < sets.size(); ++i) {
        // A new page begins at every sixth tab: eight sets make one page of six and one of two.
        if (i % kTabsOfAPage == 0) page = &StickerGroupPrefab->spawn(StickerScrollContentParent);
        StickerSlotPrefab->spawn(page).component<StickerSetFrameGUISlot>()->AssignData(sets[i]);
    }
    // Runs after the pages are spawned, so that paging starts from the finished content.
    PagingController->Initialize(*HorizontalScrollSnap_GC);
}

void StickerGUIController::ShowStickerAvatarGroup(STICKER_SET set) { StickerAvatarGroup_GC->ReloadNewSticker(set); }

void StickerGUIController::DisplayStickerDisplay(bool isPlayer, const Sticker& sticker) {
    (isPlayer ? PlayerStickyDisplay : EnemyStickyDisplay)->Show(sticker);
    // The player's own sticker closes the picker. The enemy's leaves it open.
    if (isPlayer && IsStickerGroupActive) HideStickerGroup(true);
}

void StickerGUIController::SetStickerGroupActive(bool isActive) {
    IsStickerGroupActive = isActive;
    // The panel is not switched off but put out of sight at kParked, with its x unchanged.
    StickerGroupPnl->object().rectangle()->setAnchoredPosition(isActive ? openPlace_ : Vec2{openPlace_.x, kParked});
}

void StickerGUIController::move(bool isIn) {
    SceneObject& panel = StickerGroupPnl->object();
    // Takes the present y as the open place, so the panel must stand there already; both callers
    // call SetStickerGroupActive(true) before this. A panel 200 high moves 300 between its two
    // ends.
    const float open = panel.localPosition().y, low = open - kWay * panel.rectangle()->size().y;
    tween::moveLocalY(panel, isIn ? open : low, kMove)
        .from(isIn ? low : open)
        .ease(isIn ? Ease::OUT_BACK : Ease::IN_BACK);
    tween::fade(panel, *StickerGroupPnl, isIn ? 1 : 0, kMove).from(isIn ? 0.0f : 1.0f);
}

void StickerGUIController::ShowStickerGroup(bool isAnim) {
    // Also drops the pending close of a hide still under way, which would otherwise park the panel
    // just opened.
    tween::cancel(StickerGroupPnl->object());
    SetStickerGroupActive(true);
    // An animated hide ends at alpha 0, so a show without animation would stay invisible without
    // this.
    StickerGroupPnl->setAlpha(1);
    if (isAnim) move(true);
}

void StickerGUIController::HideStickerGroup(bool isAnim) {
    tween::cancel(StickerGroupPnl->object());
    auto close = [this] {
        // The tabs are rebuilt as the picker closes, not while the player is choosing. The rebuild
        // sets the flag, so it does not repeat at each close.
        if (!_IsShownStickerHistory && isHistoryFull()) StickerGroupInitialize();
        SetStickerGroupActive(false);
    };
    if (!isAnim) return close();
    // Puts the panel back at its open place, from which move() measures, in case a slide was cut
    // short. IsDisplay() therefore stays true until close runs.
    SetStickerGroupActive(true);
    move(false);
    tween::wait(StickerGroupPnl->object(), kMove).then(close);
}

COMPONENT(StickerSetFrameGUISlot) {
    NEEDS(StickerImg);
    HANDLES(OnTouchEvent);
}
COMPONENT(StickerGUIController) {
    NEEDS(StickerGroupPnl, StickerScrollContentParent, HorizontalScrollSnap_GC, PagingController);
    NEEDS(StickerAvatarGroup_GC, PlayerStickyDisplay, EnemyStickyDisplay);
    TAKES(StickerGroupPrefab, StickerSlotPrefab);
    HANDLES(OnHideTouch);
}
