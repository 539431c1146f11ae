/*
 * Keeps the tree of objects with their place, activity and components. Local position, angles and
 * scale are stored; the world transform and depth are worked out when next read and cached until
 * moved_ is set, which reaches everything below. Activity also runs downwards: an object is active
 * when it and all above it are switched on. Removal is left to the world, and retire() ends
 * routines, tweens and references through the whole subtree.
 */
#include "engine/scene/SceneObject.h"

#include <algorithm>

#include "engine/scene/Tween.h"
#include "engine/scene/World.h"

namespace engine {

SceneObject::~SceneObject() = default;

int layerNamed(std::string_view name) {
    constexpr std::string_view kNames[] = {"Team0", "Team1", "Team2"};
    auto found = std::find(std::begin(kNames), std::end(kNames), name);
    constexpr int kFirst = 1;  // 0 is the layer of everything that was given none
    // "Team1" gives 2; an unknown name gives -1, which is no layer of this list.
    return found == std::end(kNames) ? -1 : kFirst + static_cast<int>(found - std::begin(kNames));
}

// ---- tree ----

std::vector<SceneObject*>& SceneObject::siblings() const { return parent_ ? parent_->children_ : world_.roots_; }

void SceneObject::setParent(SceneObject* parent, Keep keep) {
    for (SceneObject* p = parent; p; p = p->parent_)
        if (p == this) return;  // nobody is his own ancestor
    // Read while the old parent still holds, since all three depend on the chain above.
    Vec3 place = position(), angles = eulerAngles(), scale = worldScale();
    // siblings() follows parent_, so this is the old list and the call after the assignment gets
    // the new one. The object goes to the end, even when the parent stays the same.
    std::erase(siblings(), this);
    parent_ = parent;
    siblings().push_back(this);
    markMoved();
    if (keep == Keep::WORLD) {
        Vec3 above = parent ? parent->worldScale() : Vec3(1, 1, 1);
        // A scale of 3 under a parent of 2 becomes 1.5. Under a parent of 0 no factor could
        // restore it, so the value is taken as it is.
        auto part = [](float whole, float by) { return by == 0 ? whole : whole / by; };
        setLocalScale({part(scale.x, above.x), part(scale.y, above.y), part(scale.z, above.z)});
        setEulerAngles(angles);
        setPosition(place);
    }
    // Comes last, so that components told of a change already find the object in its new place.
    refreshActive(!parent || parent->active_);
}

SceneObject& SceneObject::topmost() {
    SceneObject* top = this;
    while (top->parent_) top = top->parent_;
    return *top;
}

Checked<SceneObject> SceneObject::child(int index) const {
    return {index >= 0 && index < childCount() ? children_[static_cast<std::size_t>(index)] : nullptr, &name_};
}

Checked<SceneObject> SceneObject::child(std::string_view name) const {
    for (SceneObject* c : children_)
        if (c->name_ == name) return c;
    return {nullptr, &name_};
}

int SceneObject::siblingIndex() const {
    auto& all = siblings();
    return static_cast<int>(std::find(all.begin(), all.end(), this) - all.begin());
}

void SceneObject::setSiblingIndex(int index) {
    auto& all = siblings();
    std::erase(all, this);
    // The index counts without the object itself: among four siblings, 9 is cut to 3, the last
    // place.
    all.insert(all.begin() + std::clamp(index, 0, static_cast<int>(all.size())), this);
}

void SceneObject::setActive(bool active) {
    if (activeSelf_ == active) return;
    activeSelf_ = active;
    refreshActive(!parent_ || parent_->active_);
}

void SceneObject::refreshActive(bool parentActive) {
    bool active = activeSelf_ && parentActive;
    // What lies below depends on this object only through active_, so when that stays the same the
    // walk can end here.
    if (active_ == active) return;
    active_ = active;
    if (!active) endRoutines();
    // By index, because a hook may add to the list while it is walked, and an iterator wouldn't
    // survive that.
    for (std::size_t i = 0; i < components_.size(); ++i) components_[i]->activated(active);
    for (std::size_t i = 0; i < children_.size(); ++i) children_[i]->refreshActive(active_);
}

// ---- components ----

void SceneObject::attach(std::unique_ptr<Component> component, unsigned hooks) {
    component->object_ = this;
    component->hooks_ = hooks;
    // Taken before the move, which leaves `component` empty. The owner and hooks are set by then,
    // so the world is told of a complete component.
    Component& added = *component;
    components_.push_back(std::move(component));
    world_.componentAdded(added);
}

void SceneObject::remove(Component& component) { world_.removeLater(component); }

// ---- place ----

void SceneObject::markMoved() {
    // An object marked as moved has everything below it marked too, because transform() clears a
    // parent before its child. That makes it right to stop here, and repeated moves cost little.
    if (moved_) return;
    moved_ = true;
    for (SceneObject* c : children_) c->markMoved();
}

const Affine& SceneObject::transform() const {
    if (moved_) {
        Affine own = Affine::of(localPosition_.xy(), localAngles_.z, localScale_.xy());
        // The parent's transform() also renews its depth_, so the next line must come after it.
        // Depths add up: 2 under a parent at 5 gives 7.
        transform_ = parent_ ? parent_->transform() * own : own;
        depth_ = parent_ ? parent_->depth_ + localPosition_.z : localPosition_.z;
        moved_ = false;
    }
    return transform_;
}

Vec3 SceneObject::position() const {
    const Affine& t = transform();
    return {t.tx, t.ty, depth_};
}

void SceneObject::setPosition(Vec3 position) { setLocalPosition(parent_ ? parent_->toLocal(position) : position); }

void SceneObject::setLocalPosition(Vec3 position) {
    localPosition_ = position;
    markMoved();
}

Vec3 SceneObject::eulerAngles() const { return parent_ ? parent_->eulerAngles() + localAngles_ : localAngles_; }

void SceneObject::setEulerAngles(Vec3 degrees) {
    setLocalEulerAngles(parent_ ? degrees - parent_->eulerAngles() : degrees);
}

void SceneObject::setLocalEulerAngles(Vec3 degrees) {
    localAngles_ = degrees;
    markMoved();
}

void SceneObject::setAngle(float degrees) {
    Vec3 angles = eulerAngles();
    setEulerAngles({angles.x, angles.y, degrees});
}

void SceneObject::setLocalScale(Vec3 scale) {
    localScale_ = scale;
    markMoved();
}

Vec3 SceneObject::worldScale() const {
    if (!parent_) return localScale_;
    Vec3 above = parent_->worldScale();
    // Multiplied axis by axis, without regard to any turn in between.
    return {above.x * localScale_.x, above.y * localScale_.y, above.z * localScale_.z};
}

Vec3 SceneObject::toWorld(Vec3 local) const {
    // transform() has to run before depth_ is read, as it may still be stale; toLocal() relies on
    // the same order.
    Vec2 p = transform().apply(local.xy());
    return {p.x, p.y, depth_ + local.z};
}

Vec3 SceneObject::toLocal(Vec3 world) const {
    Vec2 p = transform().inverse().apply(world.xy());
    return {p.x, p.y, world.z - depth_};
}

// ---- life ----

void SceneObject::destroy(float delay) { world_.destroyLater(*this, delay); }

void SceneObject::discard() {
    // Switched off first, so routines end and components hear of it while the object is still
    // under its parent. It then leaves the parent's children at once, without waiting for the
    // world to remove it.
    setActive(false);
    if (parent_) setParent(nullptr, Keep::WORLD);
    destroy();
}

bool SceneObject::isDying() const { return endsAt_ <= world_.time(); }

void SceneObject::keep() {
    // A kept object becomes a root, so that it doesn't go with its parent. Its place in the world
    // stays the same.
    if (parent_) setParent(nullptr, Keep::WORLD);
    kept_ = true;
}

void SceneObject::endRoutines() {
    for (std::size_t i = 0; i < components_.size(); ++i) world_.endRoutines(*components_[i]);
}

void SceneObject::retire() {
    // Routines end first, as the variables they destroy may still use references that are ended
    // below.
    endRoutines();
    world_.tweens().cancelAll(this);
    for (const auto& c : components_) c->endReferences();
    for (SceneObject* c : children_) c->retire();
    endReferences();
}

}  // namespace engine
