#pragma once
#include "engine/Component.h"
#include "engine/NamedEnum.h"
#include "engine/Vec.h"

namespace engine {

NAMED_ENUM(Layout, HORIZONTAL, VERTICAL, GRID)

// Places the active children one after the other, in their order, as a block in the middle of its rectangle or at one
// of its edges. The world does it at the end of a frame in which something changed.
class LayoutGroup final : public Component {
public:
    void setLayout(Layout layout) { layout_ = layout; }
    void setSpacing(Vec2 spacing) { spacing_ = spacing; }
    Vec2 spacing() const { return spacing_; }
    // Where the block of children lies: (0, 0) lower left, (0.5, 0.5) middle, (1, 1) upper right.
    void setAlign(Vec2 align) { align_ = align; }
    // The rectangle grows and shrinks with its children along the layout: for lists that scroll.
    void setFitsChildren(bool on) { fitsChildren_ = on; }

    void layoutNow();  // for whoever reads corners in the same frame

    void created() override;
    void destroyed() override;

private:
    friend class LayoutSystem;
    std::uint64_t signature() const;  // of all that the places depend on

    Layout layout_ = Layout::HORIZONTAL;
    Vec2 spacing_, align_{0.5f, 0.5f};
    bool fitsChildren_ = false;
    std::uint64_t laidOut_ = 0;
};

}  // namespace engine
