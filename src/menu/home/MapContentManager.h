#pragma once
// The lands of the home tab, one a page. The player's own are shown, and the one that is in front is his choice.
#include "engine/controls/Image.h"
#include "engine/controls/SnapView.h"
#include "menu/shell/MapContentSlot.h"
#include "services/ScrollViewSnapPagingController.h"

class MapContentManager : public VornGameObject {
public:
    void Initialize();
    void update(float dt) override;

    void Refresh();                      // after a land was bought
    void ResetMapScrollViewPosition();   // to the player's choice
    MINI_MAP GetSeletedMiniMap() const;  // on the page in front
    void SetPlayEffects(bool isPlay);

    void TurnPage(int by) { ScrollSnap_GC->changePage(ScrollSnap_GC->currentPage() + by); }

    // Bound to the drag of the view.
    void FadeOutObjectsInBeginDrag() { fadeArrows(false); }
    void FadeInObjectsInEndDrag() { fadeArrows(true); }

    std::vector<MapContentSlot*> MapSlots;  // in the order of the pages
    engine::SnapView* ScrollSnap_GC = nullptr;
    engine::Rectangle* MaskAlphaRectTransform = nullptr;  // what the player sees of the row
    ScrollViewSnapPagingController* Page_GC = nullptr;
    std::array<engine::Image*, 2> FadeImgs{};  // arrows to the page before and to the next one
    float FadeDuration = 0.25f;                // seconds

private:
    std::vector<MapContentSlot*> shownSlots() const;
    engine::Routine goToSavedMap();
    void fadeArrows(bool isShown);

    engine::RoutineHandle going_;  // while it runs, what stands in front is no choice
    MINI_MAP choice_{};
    bool isReady_ = false, areArrowsShown_ = true;
};
