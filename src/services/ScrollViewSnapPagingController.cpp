/*
 * Builds one picture per page of the bound view and repaints them when the view's current page
 * differs from the one last painted. Until Initialize has bound a view, update does nothing.
 */
#include "services/ScrollViewSnapPagingController.h"

#include "engine/scene/ComponentTable.h"

void ScrollViewSnapPagingController::Initialize(const engine::SnapView& view) {
    view_ = view;
    // Dots of an earlier call go first, or a second call would add to them.
    for (engine::Image* page : pages_) page->object().discard();
    pages_.clear();
    const int count = view.pageCount();
    // With a count of 1 the loop ends at once and pages_ stays empty.
    for (int i = 0; count > 1 && i < count; ++i) {
        auto& page = world().create("Page", &object()).add<engine::Image>();
        page.sprite = InActiveSprite;
        page.catchesTouches = false;
        page.setNativeSize();
        pages_.push_back(&page);
    }
    currentPage_ = view.currentPage();
    SetPageColor();
}

void ScrollViewSnapPagingController::SetPageColor() {
    for (std::size_t i = 0; i < pages_.size(); ++i)
        pages_[i]->sprite = static_cast<int>(i) == currentPage_ ? ActiveSprite : InActiveSprite;
}

void ScrollViewSnapPagingController::update(float) {
    if (!view_ || view_->currentPage() == currentPage_) return;
    currentPage_ = view_->currentPage();
    SetPageColor();
}

COMPONENT(ScrollViewSnapPagingController) { TAKES(ActiveSprite, InActiveSprite); }
