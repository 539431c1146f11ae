#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/NamedEnum.h"
#include "engine/base/Vec.h"
#include "engine/scene/Component.h"

namespace engine {

NAMED_ENUM(Layout, HORIZONTAL, VERTICAL, GRID)

// Places the active children one after the other, in their order: to the right, downwards, or in rows that fill its
// width with cells of the first child's size; there a child that is scaled, as when it is pressed, grows or shrinks in
// its cell and moves nobody. The world does it at the end of a frame in which something changed.
class LayoutGroup final : public Component {
public:
    Layout layout = Layout::HORIZONTAL;
    Vec2 spacing;
    Vec2 align{0.5f, 0.5f};     // where all of them lie in its rectangle: (0, 0) lower left, (1, 1) upper right
    bool fitsChildren = false;  // the rectangle takes their size along the layout: for lists that scroll

    void layoutNow();  // for whoever reads corners in the same frame

    void created() override;
    void destroyed() override;

private:
    friend class LayoutSystem;
    std::vector<SceneObject*> items() const;
    std::uint64_t signature() const;  // of all that the places depend on
    std::uint64_t laidOut_ = 0;
};

}  // namespace engine
