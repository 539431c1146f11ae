/*
 * Moves a row of pages sideways under a finger or a wheel and lets it come to rest on one of them.
 * A drag moves the content directly and picks a target page at its end, while a wheel or a caller
 * only picks the target. The update in each frame then lays out the pages and brings the content
 * nearer to the target, unless a finger holds it. It also counts the frames by which wheel strokes
 * are told apart.
 */
#include "engine/controls/SnapView.h"

#include <cmath>

#include "engine/scene/ComponentTable.h"

namespace engine {

namespace {
constexpr float kGlide = 0.8f;    // part of the way that is left after a frame
constexpr float kRest = 0.7f;     // part of the speed that is left after a frame in which the finger rests
constexpr float kArrived = 0.5f;  // pixels
constexpr int kTurn = 10;         // frames that a page has before a wheel turns the next one
constexpr int kWheelRests = 8;    // frames without a word of it
}  // namespace

void SnapView::created() {
    Rectangle::of(object()).clips = true;
    // Starts with the page in view, so that adding the component again doesn't pull the content
    // back to page 0.
    target_ = currentPage();
}

void SnapView::destroyed() {
    if (object().rectangle()) object().rectangle()->clips = false;
}

Checked<Rectangle> SnapView::content() const {
    return object().childCount() ? object().child(0)->rectangle() : nullptr;
}

std::vector<SceneObject*> SnapView::pages() const {
    std::vector<SceneObject*> found;
    for (int i = 0; content() && i < content()->object().childCount(); ++i)
        if (SceneObject* page = content()->object().child(i); page->isActiveSelf() && !page->isDying())
            found.push_back(page);
    return found;
}

int SnapView::pageCount() const { return static_cast<int>(pages().size()); }

// A width below 1 counts as 1, because currentPage() divides by the step.
float SnapView::pageStep() const { return pageStep_ > 0 ? pageStep_ : std::max(object().rectangle()->size().x, 1.0f); }

Vec2 SnapView::contentPosition() const { return content() ? content()->object().localPosition().xy() : Vec2{}; }

// The content moves left to show later pages: with a step of 300, page 2 is at x = -600.
Vec2 SnapView::pagePosition(int page) const { return {-pageStep() * static_cast<float>(page), contentPosition().y}; }

int SnapView::currentPage() const {
    return std::clamp(roundToInt(-contentPosition().x / pageStep()), 0, std::max(pageCount() - 1, 0));
}

void SnapView::changePage(int page) {
    if (page >= 0 && page < pageCount()) target_ = page;
}

void SnapView::jumpToPage(int page) {
    if (page < 0 || page >= pageCount()) return;
    // Without a new target, glide() would bring the content back.
    target_ = page;
    moveTo(pagePosition(page).x);
}

void SnapView::moveTo(float x) {
    if (!content() || x == contentPosition().x) return;
    SceneObject& moved = content()->object();
    moved.setLocalPosition({x, moved.localPosition().y, moved.localPosition().z});
    scrolled.send();
}

void SnapView::OnBeginDrag(const PointerEvent&) {
    held_ = true;
    speed_ = 0;
    pageAtPress_ = currentPage();
    dragBegan.send();
}

void SnapView::OnDrag(const PointerEvent& event) {
    float way = object().transform().inverse().applyDirection(event.delta).x;
    speed_ = way / kStep;
    // It can be pulled one step past either end: three pages of 300 allow x from -900 to 300.
    moveTo(std::clamp(contentPosition().x + way, pagePosition(pageCount()).x, pagePosition(-1).x));
}

void SnapView::OnEndDrag(const PointerEvent&) {
    held_ = false;
    target_ = currentPage();
    // A fast swipe turns the page only if the nearest one is still that of the press; otherwise a
    // swipe past the middle would turn two.
    if (std::abs(speed_) > fastSwipe && target_ == pageAtPress_) changePage(target_ + (speed_ < 0 ? 1 : -1));
    dragEnded.send();
}

// One page for each step of a wheel, and for each stroke over a touchpad: what that still tells when the fingers have
// left grows less and less, and doesn't count.
void SnapView::OnScroll(const PointerEvent& event) {
    const float way = std::abs(event.delta.x) > std::abs(event.delta.y) ? event.delta.x : -event.delta.y;
    const bool isNew = sinceScroll_ > kWheelRests || way * lastScroll_ < 0;
    const bool runsOut = !isNew && std::abs(way) < std::abs(lastScroll_);
    if (isNew) scrolled_ = 0;
    lastScroll_ = way;
    sinceScroll_ = 0;
    if (held_ || runsOut || sinceTurn_ < kTurn) return;
    scrolled_ += way;
    if (std::abs(scrolled_) < Input::kNotch / 2) return;
    // Counts from the target, not from the nearest page, so that turns add up during a glide.
    changePage(target_ + (scrolled_ < 0 ? 1 : -1));
    scrolled_ = 0;
    sinceTurn_ = 0;
}

void SnapView::update(float) {
    ++sinceScroll_, ++sinceTurn_;
    glide();
    if (content()) follow(content()->object().position().xy());
}

void SnapView::glide() {
    std::vector<SceneObject*> all = pages();
    for (std::size_t i = 0; i < all.size(); ++i) {
        Vec3 at = all[i]->localPosition();
        // Places follow from the index, so the row closes up when a page is removed or switched
        // off.
        if (float x = pageStep() * static_cast<float>(i); at.x != x) all[i]->setLocalPosition({x, at.y, at.z});
    }
    // Fades while the finger rests, 600 to 420 to 294, so a swipe that halts before it ends
    // doesn't count as fast.
    if (held_) speed_ *= kRest;
    if (held_ || all.empty()) return;
    // Pages may have gone since the target was chosen. The check for an empty row must come first,
    // or this would give -1.
    target_ = std::min(target_, pageCount() - 1);
    float to = pagePosition(target_).x, left = contentPosition().x - to;
    // Of 100 pixels 80 are left, then 64; below half a pixel it lands exactly, and `scrolled`
    // falls silent.
    if (left != 0) moveTo(std::abs(left) < kArrived ? to : to + left * kGlide);
}

COMPONENT(SnapView) {
    table.attribute("pageStep", &SnapView::setPageStep);
    table.attribute("fastSwipe", &SnapView::fastSwipe);
    table.event("scroll", &SnapView::scrolled);
    table.event("begin-drag", &SnapView::dragBegan);
    table.event("end-drag", &SnapView::dragEnded);
}

}  // namespace engine
