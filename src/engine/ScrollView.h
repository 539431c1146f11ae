#pragma once
#include "engine/Input.h"
#include "engine/Notice.h"
#include "engine/Rectangle.h"

namespace engine {

// A window on a larger content, which is its first child. Clips what is drawn and touched.
class ScrollView : public Component, public DragHandler {
public:
    Notice<> scrolled;

    Rectangle* content() const;
    Vec2 contentPosition() const;  // anchored
    void setContentPosition(Vec2 position);

    // 0 shows the bottom or left end, 1 the top or right end. A content shorter than the window reads 1.
    Vec2 normalizedPosition() const;
    void setNormalizedPosition(Vec2 position);

    void setDirections(bool horizontal, bool vertical) { horizontal_ = horizontal, vertical_ = vertical; }

    void created() override;
    void destroyed() override;
    void update(float dt) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;

private:
    Vec2 room() const;  // how far the content may move
    bool horizontal_ = false, vertical_ = true, held_ = false;
    Vec2 speed_;  // pixels a second, for the way after the finger has left
};

}  // namespace engine
