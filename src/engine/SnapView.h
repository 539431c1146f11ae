#pragma once
#include "engine/Input.h"
#include "engine/Notice.h"
#include "engine/Rectangle.h"

namespace engine {

// A row of pages that always comes to rest on one of them. The pages are the active children of its first child.
class SnapView final : public Component, public DragHandler {
public:
    Notice<> dragBegan, dragEnded, scrolled;

    int pageCount() const;
    int currentPage() const;    // the nearest one, also while it glides
    void changePage(int page);  // glides there; a page that does not exist is ignored
    void jumpToPage(int page);  // at once
    void nextPage() { changePage(currentPage() + 1); }
    void previousPage() { changePage(currentPage() - 1); }
    Vec2 pagePosition(int page) const;  // of the content when that page is in the middle
    Rectangle* content() const;
    Vec2 contentPosition() const;

    float pageStep() const { return pageStep_; }
    void setPageStep(float pixels);  // from one page to the next
    float fastSwipe() const { return fastSwipe_; }
    void setFastSwipe(float pixelsPerSecond) { fastSwipe_ = pixelsPerSecond; }  // this fast turns a page however short

    void created() override;
    void destroyed() override;
    void update(float dt) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;

private:
    void place(Vec2 contentPosition);
    void layPages();

    float pageStep_ = 0, fastSwipe_ = 600;
    int target_ = 0, pageAtPress_ = 0;
    bool held_ = false;
    float speed_ = 0;
};

}  // namespace engine
