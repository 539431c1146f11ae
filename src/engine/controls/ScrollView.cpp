/*
 * Moves its first child, the content, behind a clipping window. Drags move it at once and leave a
 * speed, while wheel turns collect in a way still to go; update() works off both, frame by frame.
 * These movements pass through moveBy(), which keeps the content between the ends(), and then
 * setContentPosition(), which sends `scrolled` when the place really changes.
 */
#include "engine/controls/ScrollView.h"

#include <cmath>

#include "engine/scene/ComponentTable.h"

namespace engine {

namespace {
constexpr float kGlide = 0.04f;  // part of the speed that is left after a second
constexpr float kRest = 0.7f;    // the same after a frame in which the finger rests
constexpr float kWheel = 0.35f;  // part of a wheel's way that is gone in a frame: it turns by steps, the list doesn't
}  // namespace

void ScrollView::created() { Rectangle::of(object()).clips = true; }

void ScrollView::destroyed() {
    if (object().rectangle()) object().rectangle()->clips = false;
}

Checked<Rectangle> ScrollView::content() const {
    return object().childCount() ? object().child(0)->rectangle() : nullptr;
}

Vec2 ScrollView::contentPosition() const { return content() ? content()->anchoredPosition() : Vec2{}; }

// Of the content's pivot in the window's own space.
ScrollView::Ends ScrollView::ends() const {
    // Needs a content, so callers check first. With a window from 0 to 100 and content from 0 to
    // 300, x runs from 0 at the start to -200 at the end.
    Rect window = object().rectangle()->area(), inner = content()->area();
    Vec2 scale = content()->object().localScale().xy();
    Ends ends{window.min - inner.min * scale, window.max - inner.max * scale};
    // Short content lies at the upper left.
    if (ends.end.x > ends.start.x) ends.end.x = ends.start.x;
    // Afterwards `end` is nowhere greater than `start`, which the clamps in moveBy() rely on.
    if (ends.end.y > ends.start.y) ends.start.y = ends.end.y;
    return ends;
}

void ScrollView::setContentPosition(Vec2 position) {
    if (!content() || position == contentPosition()) return;
    content()->setAnchoredPosition(position);
    scrolled.send();
}

Vec2 ScrollView::normalizedPosition() const {
    if (!content()) return {1, 1};
    Vec2 at = content()->object().localPosition().xy();
    auto [start, end] = ends();
    // Content that cannot move counts as 1, which also avoids a division by zero. From 0 to -200,
    // a place of -50 gives 0.25.
    auto part = [](float start, float end, float at) { return start == end ? 1 : inverseLerp(start, end, at); };
    return {part(start.x, end.x, at.x), part(start.y, end.y, at.y)};
}

void ScrollView::setNormalizedPosition(Vec2 position) {
    if (!content()) return;
    auto [start, end] = ends();
    const Vec2 at = content()->object().localPosition().xy();
    const Vec2 to{horizontal ? lerp(start.x, end.x, position.x) : at.x,
                  vertical ? lerp(start.y, end.y, position.y) : at.y};
    // The ends are local positions but the setter takes an anchored one, so only the difference is
    // carried over.
    setContentPosition(contentPosition() + to - at);
}

void ScrollView::moveBy(Vec2 way) {
    if (!content()) return;
    auto [start, end] = ends();
    Vec2 at = content()->object().localPosition().xy(), to = at + way;
    to.x = horizontal ? std::clamp(to.x, end.x, start.x) : at.x;
    to.y = vertical ? std::clamp(to.y, end.y, start.y) : at.y;
    setContentPosition(contentPosition() + to - at);
}

void ScrollView::OnBeginDrag(const PointerEvent&) {
    held_ = true;
    speed_ = rest_ = {};
}

void ScrollView::OnDrag(const PointerEvent& event) {
    Vec2 way = object().transform().inverse().applyDirection(event.delta);
    // Half old, half new, so that one uneven frame doesn't decide the glide: from rest, two frames
    // at 600 give 300, then 450.
    speed_ = lerp(speed_, way / kStep, 0.5f);
    moveBy(way);
}

void ScrollView::OnEndDrag(const PointerEvent&) { held_ = false; }

// A wheel that turns up and down also moves what goes sideways alone.
void ScrollView::OnScroll(const PointerEvent& event) {
    if (held_) return;
    const Vec2 way = event.delta;
    // A way of (0, 110) becomes (-110, 0): what would move the content up moves it left.
    const bool isTurned = horizontal && !vertical && way.x == 0;
    speed_ = {};
    rest_ += object().transform().inverse().applyDirection(isTurned ? Vec2{-way.y, 0} : way);
}

void ScrollView::update(float) {
    glide();
    // After glide(), so that the speed measured includes this frame's movement.
    if (content()) follow(content()->object().position().xy());
}

void ScrollView::glide() {
    if (rest_ != Vec2{}) {
        // The last bit goes at once, as a share of the rest would never reach zero. A way of 100
        // goes by 35, then by 22.75.
        const Vec2 way = rest_.length() < 1 ? rest_ : rest_ * kWheel;
        rest_ -= way;
        moveBy(way);
    }
    if (speed_ == Vec2{}) return;
    if (held_) {
        // A finger that rests before it lifts takes the glide away: after ten such frames a speed
        // of 1000 is down to about 28.
        speed_ *= kRest;
        return;
    }
    moveBy(speed_ * kStep);
    // The power spreads the loss over the frames of a second: 1000 becomes 40 after one second.
    speed_ *= std::pow(kGlide, kStep);
    if (speed_.length() < kStill) speed_ = {};
}

COMPONENT(ScrollView) {
    table.attribute("horizontal", &ScrollView::horizontal);
    table.attribute("vertical", &ScrollView::vertical);
    table.event("scroll", &ScrollView::scrolled);
}

}  // namespace engine
