#pragma once
#include "engine/base/Notice.h"
#include "engine/controls/Input.h"
#include "engine/scene/Rectangle.h"

namespace engine {

// A row of pages that always comes to rest on one of them. The pages are the active children of its first child. May be
// removed and added again when pages have changed.
class SnapView final : public Component, public DragHandler, public ScrollHandler {
public:
    Notice<> dragBegan, dragEnded, scrolled;
    float fastSwipe = 600;  // pixels a second that turn the page, however short the way

    int pageCount() const;
    int currentPage() const;    // the nearest one, also while it glides
    void changePage(int page);  // glides there; a page that does not exist is ignored
    void jumpToPage(int page);  // at once
    void nextPage() { changePage(currentPage() + 1); }
    void previousPage() { changePage(currentPage() - 1); }

    Checked<Rectangle> content() const;
    Vec2 contentPosition() const;       // local
    Vec2 pagePosition(int page) const;  // the same when that page is shown

    float pageStep() const;  // from one page to the next; the width of the view unless it was set
    void setPageStep(float pixels) { pageStep_ = pixels; }

    void created() override;
    void destroyed() override;
    void update(float dt) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnScroll(const PointerEvent& event) override;

private:
    std::vector<SceneObject*> pages() const;
    void moveTo(float x);
    void glide();

    float pageStep_ = 0, speed_ = 0;
    float scrolled_ = 0, lastScroll_ = 0;  // pixels that a wheel has turned since the last page, and at last
    int sinceScroll_ = 0, sinceTurn_ = 0;  // frames
    int target_ = 0, pageAtPress_ = 0;
    bool held_ = false;
};

}  // namespace engine
