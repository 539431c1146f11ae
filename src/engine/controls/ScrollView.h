#pragma once
#include "engine/base/Notice.h"
#include "engine/controls/Input.h"
#include "engine/scene/Rectangle.h"

namespace engine {

// A window on a larger content, which is its first child. What lies outside is neither drawn nor touched.
class ScrollView final : public Component, public DragHandler, public ScrollHandler {
public:
    Notice<> scrolled;
    bool horizontal = false, vertical = true;  // which ways it moves

    Checked<Rectangle> content() const;
    Vec2 contentPosition() const;  // anchored
    void setContentPosition(Vec2 position);

    // 0 shows the left or bottom end, 1 the right or top end. Content that fits into the window reads 1.
    Vec2 normalizedPosition() const;
    void setNormalizedPosition(Vec2 position);  // only the ways that it moves

    void created() override;
    void destroyed() override;
    void update(float dt) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnScroll(const PointerEvent& event) override;
    bool isHeld() const { return held_; }

private:
    struct Ends {  // places of the content that show its ends
        Vec2 start, end;
    };
    Ends ends() const;
    void moveBy(Vec2 way);
    void glide();

    bool held_ = false;
    Vec2 speed_;  // pixels a second: it glides on when the finger has left
    Vec2 rest_;   // of the way that a wheel has asked for
};

}  // namespace engine
