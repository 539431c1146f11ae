/*
 * Places the children of a group in a row, a column or a grid, and does so again only when
 * something that matters has changed. In the LAYOUT stage LayoutSystem compares each active
 * group's signature() with the one kept from its last layout, and calls layoutNow() where they
 * differ. A child that is moved by hand changes no signature, so it stays there until the next
 * layout.
 */
#include "engine/controls/LayoutGroup.h"

#include <bit>

#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/World.h"

namespace engine {

// Holds plain pointers to the groups, which enter and leave the list in created() and destroyed().
// A group that is skipped keeps its old signature, so changes made meanwhile are noticed when its
// turn comes again.
class LayoutSystem final : public FrameSystem {
public:
    static constexpr Stage kStage = Stage::LAYOUT;
    std::vector<LayoutGroup*> groups;

    // What was made later hangs lower in the tree: it gives its size to the group above it.
    void step(World&, float) override {
        for (std::size_t i = groups.size(); i-- > 0;) {
            LayoutGroup& group = *groups[i];
            if (!group.isEnabled() || !group.object().isActive() || group.object().rectangle()->isParked()) continue;
            if (group.signature() != group.laidOut_) group.layoutNow();
        }
    }
};

void LayoutGroup::created() {
    Rectangle::of(object());
    world().system<LayoutSystem>().groups.push_back(this);
}

void LayoutGroup::destroyed() { std::erase(world().system<LayoutSystem>().groups, this); }

std::vector<SceneObject*> LayoutGroup::items() const {
    std::vector<SceneObject*> found;
    // Dying children are still in the tree but must not hold a place.
    for (int i = 0; i < object().childCount(); ++i)
        if (SceneObject* child = object().child(i); child->isActiveSelf() && child->rectangle() && !child->isDying())
            found.push_back(child);
    return found;
}

std::uint64_t LayoutGroup::signature() const {
    std::uint64_t hash = 14695981039346656037u;
    auto add = [&](auto... numbers) {
        ((hash = (hash ^ std::bit_cast<std::uint32_t>(numbers)) * 1099511628211u), ...);
    };
    Vec2 own = object().rectangle()->size(), pivot = object().rectangle()->pivot();
    add(static_cast<int>(layout), spacing.x, spacing.y, align.x, align.y, own.x, own.y, pivot.x, pivot.y);
    for (const SceneObject* item : items()) {
        Vec2 size = item->rectangle()->size(), at = item->rectangle()->pivot();
        Vec3 scale = item->localScale();
        add(size.x, size.y, at.x, at.y, scale.x, scale.y);
        // The address counts too, so that two children of equal size that swap places are noticed.
        hash = (hash ^ reinterpret_cast<std::uintptr_t>(item)) * 1099511628211u;
    }
    return hash;
}

void LayoutGroup::layoutNow() {
    std::vector<SceneObject*> all = items();
    Rectangle& own = Rectangle::of(object());
    const bool isGrid = layout == Layout::GRID;
    auto sizeOf = [isGrid](const SceneObject* item) {
        return item->rectangle()->size() * (isGrid ? Vec2{1, 1} : item->localScale().xy());
    };

    // First as if the upper left corner of the whole were the origin.
    std::vector<Vec2> corners;  // upper left ones
    Vec2 cell = all.empty() ? Vec2{} : sizeOf(all[0]), next, whole;
    for (const SceneObject* item : all) {
        Vec2 size = isGrid ? cell : sizeOf(item);
        // y falls from row to row. With a width of 100, cells of 40 and spacing 10, cells start at
        // 0 and 50; a third would end at 140 and opens a row at y -50. The test for next.x lets a
        // cell wider than the group still have a row of its own.
        if (isGrid && next.x > 0 && next.x + size.x > own.size().x) next = {0, next.y - size.y - spacing.y};
        corners.push_back(next);
        whole = {std::max(whole.x, next.x + size.x), std::max(whole.y, size.y - next.y)};
        if (layout == Layout::VERTICAL)
            next.y -= size.y + spacing.y;
        else
            next.x += size.x + spacing.x;
    }

    // A grid takes only the height, because its rows were broken by the present width.
    if (fitsChildren)
        own.setSize(layout == Layout::HORIZONTAL ? Vec2{whole.x, own.size().y} : Vec2{own.size().x, whole.y});
    Vec2 free = own.size() - whole;
    // The upper left corner of the whole. If the children need more than there is, `free` is
    // negative and they stick out according to `align`.
    Vec2 start = own.area().min + free * align + Vec2{0, whole.y};
    for (std::size_t i = 0; i < all.size(); ++i) {
        Vec2 size = sizeOf(all[i]), pivot = all[i]->rectangle()->pivot();
        // Evens out children of different size across the layout. In a row 60 high, a child of 40
        // hangs from the top at align.y 1, sinks by 10 at 0.5 and by 20 at 0.
        Vec2 across = layout == Layout::HORIZONTAL ? Vec2{0, (whole.y - size.y) * (align.y - 1)}
                      : layout == Layout::VERTICAL ? Vec2{(whole.x - size.x) * align.x, 0}
                                                   : Vec2{};
        Vec2 lowerLeft = start + corners[i] + across - Vec2{0, size.y};
        all[i]->setLocalPosition({lowerLeft + size * pivot, all[i]->localPosition().z});
    }
    // Taken last, since setSize() above changes the signature; an earlier one would cause another
    // layout in the next frame.
    laidOut_ = signature();
}

COMPONENT(LayoutGroup) {
    table.attribute("layout", &LayoutGroup::layout);
    table.attribute("spacing", &LayoutGroup::spacing);
    table.attribute("align", &LayoutGroup::align);
    table.attribute("fitsChildren", &LayoutGroup::fitsChildren);
}

}  // namespace engine
