#pragma once
// A behaviour or a look that belongs to a scene object.
//
// Hooks, each called by the world at its place in the frame (see World::step):
//   created    once, inside the call that made the object or added the component; fields and bindings are set
//   started    once, before the first update that finds the object active
//   update     every frame while the object is active and the component switched on, in the order of creation
//   activated  the object went active or inactive in its tree
//   paused     the application went to the background (true) or came back (false)
//   destroyed  the component is about to go; what it asks to destroy now still goes in the same frame
#include <utility>

#include "engine/base/Ref.h"
#include "engine/scene/Routine.h"

namespace engine {

class SceneObject;
class World;

class Component : public Referable {
public:
    SceneObject& object() const { return *object_; }
    World& world() const;

    bool isEnabled() const { return enabled_; }
    void setEnabled(bool enabled) { enabled_ = enabled; }

    virtual void created() {}
    virtual void started() {}
    virtual void update(float) {}
    virtual void activated(bool) {}
    virtual void paused(bool) {}
    virtual void destroyed() {}

    // Routines of this component run until they return, are stopped, or the object is destroyed or goes inactive.
    // On an inactive object nothing starts. The stretch to the first wait runs inside the call.
    RoutineHandle start(Routine routine);
    // Calls back once, after so many seconds of game time.
    template <class Call>
    RoutineHandle after(float seconds, Call call) {
        return startDelayed(seconds, std::function<void()>(std::move(call)));
    }

private:
    friend class SceneObject;
    friend class World;
    RoutineHandle startDelayed(float seconds, std::function<void()> call);

    SceneObject* object_ = nullptr;
    unsigned hooks_ = 0;
    bool enabled_ = true;
    bool started_ = false;
    bool dying_ = false;        // goes at the end of this frame
    bool gone_ = false;         // has had its destruction hook
    bool hasRoutines_ = false;  // some may run
};

namespace detail {
enum Hook : unsigned { kStarted = 1, kUpdate = 2, kPaused = 4 };

// Which hooks a class has of its own; the others cost nothing.
template <class T>
constexpr unsigned hooksOf() {
    unsigned hooks = 0;
    if (!std::is_same_v<decltype(&T::started), void (Component::*)()>) hooks |= kStarted;
    if (!std::is_same_v<decltype(&T::update), void (Component::*)(float)>) hooks |= kUpdate;
    if (!std::is_same_v<decltype(&T::paused), void (Component::*)(bool)>) hooks |= kPaused;
    return hooks;
}
}  // namespace detail

}  // namespace engine
