/*
 * Shows a page for each land the player owns and saves the one in front as his choice. Refresh
 * sets which slots are active, and the pages follow from that. The routine goToSavedMap then jumps
 * to the saved land, and update writes a new choice whenever another page is in front.
 */
#include "menu/home/MapContentManager.h"

#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"
#include "profile/PlayerData.h"

using namespace engine;

void MapContentManager::Initialize() {
    for (std::size_t i = 0; i < MapSlots.size(); ++i)
        MapSlots[i]->Initialize(MaskAlphaRectTransform, false, static_cast<int>(i));
    Refresh();
    isReady_ = true;
}

void MapContentManager::Refresh() {
    const std::vector<MINI_MAP>& owned = PlayerData::Instance->UnlockMap;
    // The active flags come first, because shownSlots reads them to match pages with slots.
    for (MapContentSlot* slot : MapSlots)
        slot->object().setActive(std::ranges::find(owned, slot->MapId) != owned.end());
    Page_GC->Initialize(*ScrollSnap_GC);
    ResetMapScrollViewPosition();
}

std::vector<MapContentSlot*> MapContentManager::shownSlots() const {
    std::vector<MapContentSlot*> shown;
    for (MapContentSlot* slot : MapSlots)
        if (slot->object().isActiveSelf()) shown.push_back(slot);
    return shown;
}

void MapContentManager::ResetMapScrollViewPosition() {
    going_.stop();
    going_ = start(goToSavedMap());
}

Routine MapContentManager::goToSavedMap() {
    const std::vector<MapContentSlot*> shown = shownSlots();
    const MINI_MAP saved = PlayerData::Instance->PlayerDataFile.SelectedMiniMap;
    const auto place = std::ranges::find(shown, saved, &MapContentSlot::MapId);
    // Pages count only the shown slots: if the second of three lands is not owned, the third is
    // page 1.
    ScrollSnap_GC->jumpToPage(static_cast<int>(place - shown.begin()));
    choice_ = saved;
    // One more frame keeps going_ running, so update does not take the jump for a choice of the
    // player's.
    co_await nextFrame();
}

MINI_MAP MapContentManager::GetSeletedMiniMap() const {
    const std::vector<MapContentSlot*> shown = shownSlots();
    const auto page = static_cast<std::size_t>(ScrollSnap_GC->currentPage());
    // Before any slot is shown, page 0 falls back to the first of all.
    return page < shown.size() ? shown[page]->MapId : MapSlots[page]->MapId;
}

void MapContentManager::update(float dt) {
    if (!isReady_) return;
    for (MapContentSlot* slot : MapSlots) slot->UpdateMapContent(dt);
    const int page = ScrollSnap_GC->currentPage();
    FadeImgs[0]->object().setActive(page > 0);
    FadeImgs[1]->object().setActive(page + 1 < ScrollSnap_GC->pageCount());

    if (going_.isRunning() || choice_ == GetSeletedMiniMap()) return;
    // The profile is saved only when the land changes, not every frame.
    PlayerData::Instance->PlayerDataFile.SelectedMiniMap = choice_ = GetSeletedMiniMap();
    PlayerData::Instance->SavePlayerFileData();
}

void MapContentManager::SetPlayEffects(bool isPlay) {
    for (MapContentSlot* slot : shownSlots()) slot->SetPlayEffects(isPlay);
}

void MapContentManager::fadeArrows(bool isShown) {
    // A repeated call with the same state ends here and does not restart the fade.
    if (std::exchange(areArrowsShown_, isShown) == isShown) return;
    for (Image* arrow : FadeImgs) {
        tween::cancel(arrow->object());
        tween::fade(arrow->object(), *arrow, isShown ? 1 : 0, FadeDuration)
            .ease(isShown ? Ease::OUT_CUBIC : Ease::IN_CUBIC);
    }
}

COMPONENT(MapContentManager) {
    NEEDS(MapSlots, ScrollSnap_GC, MaskAlphaRectTransform, Page_GC, FadeImgs);
    TAKES(FadeDuration);
    HANDLES(TurnPage, FadeOutObjectsInBeginDrag, FadeInObjectsInEndDrag);
}
