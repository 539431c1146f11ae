#pragma once
// A node of the scene tree: name, place, children and components.
//
// Parts, children and parents that are not there are null, and throw when they are used all the same.
//
// Objects belong to their world. destroy() is a request that the world carries out at the end of the frame; until then
// the object is alive for everybody. Lists of children and components may grow and shrink while they are walked, so
// walk them by index and read the size again.
#include <limits>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/base/Vec.h"
#include "engine/scene/Component.h"

namespace engine {

class Drawable;
class Rectangle;
class World;

int layerNamed(std::string_view name);  // "Team0" to "Team2"; -1 for every other name

enum class Keep { LOCAL, WORLD };  // which place stays the same when the parent changes

class SceneObject final : public Referable {
public:
    ~SceneObject() override;

    World& world() const { return world_; }
    const std::string& name() const { return name_; }
    void setName(std::string name) { name_ = std::move(name); }
    const std::string& tag() const { return tag_; }
    void setTag(std::string tag) { tag_ = std::move(tag); }
    int layer() const { return layer_; }
    void setLayer(int layer) { layer_ = layer; }  // of this object alone

    // ---- tree ----
    Checked<SceneObject> parent() const { return {parent_, &name_}; }
    void setParent(SceneObject* parent, Keep keep);  // becomes the last child; null: a root of the scene
    SceneObject& topmost();
    int childCount() const { return static_cast<int>(children_.size()); }
    Checked<SceneObject> child(int index) const;
    Checked<SceneObject> child(std::string_view name) const;  // a direct child
    int siblingIndex() const;
    void setSiblingIndex(int index);
    void setFirstSibling() { setSiblingIndex(0); }
    void setLastSibling() { setSiblingIndex(std::numeric_limits<int>::max()); }

    bool isActiveSelf() const { return activeSelf_; }
    bool isActive() const { return active_; }  // with all its parents
    void setActive(bool active);

    // ---- components ----
    template <class T, class... Args>
    T& add(Args&&... args) {
        auto component = std::make_unique<T>(std::forward<Args>(args)...);
        T& added = *component;
        if constexpr (std::is_same_v<T, Rectangle>) rectangle_ = &added;
        if constexpr (std::is_base_of_v<Drawable, T>) drawable_ = &added;
        attach(std::move(component), detail::hooksOf<T>());
        return added;
    }
    void remove(Component& component);  // at the end of the frame, like destroy()
    int componentCount() const { return static_cast<int>(components_.size()); }
    Component& componentAt(int index) const { return *components_[static_cast<std::size_t>(index)]; }

    template <class T>
    Checked<T> component() const {  // also by an interface or a base
        for (const auto& c : components_)
            if (T* found = dynamic_cast<T*>(c.get())) return found;
        return {nullptr, &name_};
    }
    // In the subtree: this object first, then depth first, inactive ones included.
    template <class T>
    Checked<T> find() const {
        if (T* own = component<T>()) return own;
        for (SceneObject* c : children_)
            if (T* found = c->find<T>()) return found;
        return {nullptr, &name_};
    }
    template <class T>
    std::vector<T*> findAll() const {
        std::vector<T*> found;
        collect(found);
        return found;
    }

    // ---- place ----
    // Positions are in world units on the field and in logical pixels on the screen; a smaller z is nearer. Angles are
    // degrees. A negative x scale mirrors.
    Vec3 position() const;
    void setPosition(Vec3 position);
    void setX(float x) { setPosition({x, position().y, position().z}); }
    void setZ(float z) { setPosition({position().x, position().y, z}); }
    Vec3 localPosition() const { return localPosition_; }
    void setLocalPosition(Vec3 position);
    Vec3 eulerAngles() const;
    void setEulerAngles(Vec3 degrees);
    Vec3 localEulerAngles() const { return localAngles_; }
    void setLocalEulerAngles(Vec3 degrees);
    float angle() const { return eulerAngles().z; }
    void setAngle(float degrees);  // about z; x and y stay
    Vec3 localScale() const { return localScale_; }
    void setLocalScale(Vec3 scale);
    void setLocalScale(float scale) { setLocalScale({scale, scale, scale}); }
    Vec3 worldScale() const;  // with its signs
    Vec3 toWorld(Vec3 local) const;
    Vec3 toLocal(Vec3 world) const;
    const Affine& transform() const;  // local to world, flat

    // The screen rectangle and the component that paints (the last one added), for objects that have one.
    Checked<Rectangle> rectangle() const { return {rectangle_, &name_}; }
    Drawable* drawable() const { return drawable_; }

    // ---- life ----
    void destroy(float delay = 0);  // seconds of game time; the earliest request counts
    void discard();                 // the same at once: leaves its parent and goes inactive now
    bool isDying() const;           // goes at the end of this frame
    void keep();                    // survives scene changes, with its children
    bool isKept() const { return kept_; }
    // Before a pool gives it out again: references to it and all below, its routines and tweens end here.
    void retire();
    void endRoutines();  // of this object's components

private:
    friend class World;
    explicit SceneObject(World& world, std::string name) : world_(world), name_(std::move(name)) {}

    void attach(std::unique_ptr<Component> component, unsigned hooks);
    void refreshActive(bool parentActive);
    void markMoved();
    std::vector<SceneObject*>& siblings() const;
    template <class T>
    void collect(std::vector<T*>& found) const {
        for (const auto& c : components_)
            if (T* match = dynamic_cast<T*>(c.get())) found.push_back(match);
        for (SceneObject* c : children_) c->collect(found);
    }

    World& world_;
    std::string name_, tag_;
    SceneObject* parent_ = nullptr;
    std::vector<SceneObject*> children_;
    std::vector<std::unique_ptr<Component>> components_;
    Rectangle* rectangle_ = nullptr;
    Drawable* drawable_ = nullptr;

    Vec3 localPosition_, localAngles_, localScale_{1, 1, 1};
    mutable Affine transform_;
    mutable float depth_ = 0;    // world z
    mutable bool moved_ = true;  // transform_ and depth_ are out of date, here and in all below

    std::size_t slot_ = 0;  // in the world's store
    double endsAt_ = std::numeric_limits<double>::infinity();
    int layer_ = 0;
    bool activeSelf_ = true, active_ = true, kept_ = false;
};

}  // namespace engine
