#pragma once
// Resumable routines: functions that wait in the middle and go on in a later frame.
//
//   engine::Routine Gate::close() {
//       co_await engine::seconds(0.5f);
//       co_await engine::until([this] { return isEmpty(); });
//       shut();
//   }
//   ... start(close());
//
// House rule: a statement with co_await holds no temporary lambda or braced struct that owns memory; name it on the
// line before. g++ 12 would destroy it twice. What can be checked is refused below. A lambda that is a routine has no
// captures: its closure is gone before the first wait is over, so pass values as parameters.
#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <type_traits>
#include <utility>

#include "engine/base/Ref.h"

namespace engine {

class Component;
class RoutineTask;
class SceneObject;
class Tween;
class World;

// Stays readable after the routine has ended.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(RoutineTask* task);
    bool isRunning() const;
    void stop();  // a routine that stops itself runs on to its next wait
    void reset() { task_.reset(); }
    bool wasSet() const { return task_.wasSet(); }

private:
    Ref<RoutineTask> task_;
};

namespace detail {

// What a sleeping routine waits for: asked once a frame, but never in the frame in which the wait began.
struct Wait {
    bool (*isOver)(const void* wait, World& world) = nullptr;
    const void* wait = nullptr;
    bool atEndOfFrame = false;
};

struct WaitBase {};  // everything that co_await takes derives from it

template <class T>
concept Closure = std::is_class_v<T> && requires {
    &T::operator();
} && !std::is_constructible_v<T, std::nullptr_t>;

template <class T>
constexpr bool safeParameter() {
    using Value = std::remove_cvref_t<T>;
    if (std::is_reference_v<T>) return !Closure<Value> || std::is_empty_v<Value>;
    return std::is_trivially_copyable_v<Value> || (!Closure<Value> && !std::is_aggregate_v<Value>);
}

}  // namespace detail

class [[nodiscard]] Routine {
public:
    struct Promise;
    using Handle = std::coroutine_handle<Promise>;

    Routine(Routine&& o) noexcept : handle_(std::exchange(o.handle_, nullptr)) {}
    Routine& operator=(Routine&&) = delete;
    ~Routine() {
        if (handle_) handle_.destroy();
    }

private:
    friend class RoutineTask;
    explicit Routine(Handle handle) : handle_(handle) {}
    Handle handle_;
};

struct Routine::Promise {
    RoutineTask* task = nullptr;
    Handle caller;  // the routine that waits for this one
    std::exception_ptr failure;

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    struct ReturnToCaller {
        bool await_ready() noexcept { return false; }
        std::coroutine_handle<> await_suspend(Handle ended) noexcept;
        void await_resume() noexcept {}
    };
    ReturnToCaller final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { failure = std::current_exception(); }

    void sleep(detail::Wait wait);

    template <class W>
    requires std::is_base_of_v<detail::WaitBase, W> W && await_transform(W&& wait) { return std::forward<W>(wait); }
    // Another routine: it runs as a part of this one.
    struct Nested {
        explicit Nested(Routine routine) : routine(std::move(routine)) {}
        Routine routine;
        bool await_ready() { return false; }
        Handle await_suspend(Handle caller);
        void await_resume();
    };
    Nested await_transform(Routine&& routine) { return Nested(std::move(routine)); }

    struct RoutineEnd {
        RoutineHandle handle;
        bool await_ready() const { return !handle.isRunning(); }
        void await_suspend(Handle h) {
            h.promise().sleep(
                {[](const void* w, World&) { return static_cast<const RoutineEnd*>(w)->await_ready(); }, this});
        }
        void await_resume() {}
    };
    RoutineEnd await_transform(RoutineHandle handle) { return {handle}; }

    struct TweenEnd {
        Ref<Tween> tween;
        bool await_ready() const;
        void await_suspend(Handle h) {
            h.promise().sleep(
                {[](const void* w, World&) { return static_cast<const TweenEnd*>(w)->await_ready(); }, this});
        }
        void await_resume() {}
    };
    TweenEnd await_transform(Tween& tween);
    TweenEnd await_transform(Ref<Tween> tween) { return {tween}; }
};

namespace detail {

template <class Self>
struct WaitFor : WaitBase {
    bool await_ready() const { return false; }
    void await_suspend(Routine::Handle h) {
        static_cast<Self*>(this)->begin(*h.promise().task);
        h.promise().sleep({[](const void* w, World& world) { return static_cast<const Self*>(w)->isOver(world); }, this,
                           Self::kAtEndOfFrame});
    }
    void await_resume() const {}
    void begin(RoutineTask&) {}
    static constexpr bool kAtEndOfFrame = false;
};

struct FrameWait : WaitFor<FrameWait> {
    bool isOver(World&) const { return true; }
};

struct EndOfFrameWait : WaitFor<EndOfFrameWait> {
    static constexpr bool kAtEndOfFrame = true;
    bool isOver(World&) const { return true; }
};

struct SecondsWait : WaitFor<SecondsWait> {
    explicit SecondsWait(float seconds) : seconds(seconds) {}
    void begin(RoutineTask& task);
    bool isOver(World& world) const;
    float seconds;
    double end = 0;
};

template <class Condition>
struct ConditionWait : WaitFor<ConditionWait<Condition>> {
    explicit ConditionWait(Condition condition) : condition(condition) {}
    bool isOver(World&) const { return condition(); }
    Condition condition;
};

}  // namespace detail

inline detail::FrameWait nextFrame() { return {}; }
inline detail::EndOfFrameWait endOfFrame() { return {}; }  // after everything moved, before the dead are removed
inline detail::SecondsWait seconds(float t) { return detail::SecondsWait(t); }  // of game time
template <class Condition>
requires std::is_trivially_copyable_v<Condition> detail::ConditionWait<Condition> until(
    Condition condition) {  // asked once a frame
    return detail::ConditionWait<Condition>(condition);
}

// One running routine with all the routines it waits for.
class RoutineTask : public Referable {
public:
    RoutineTask(Component& owner, World& world, Routine routine);

    World& world() const { return world_; }
    Component& owner() const { return owner_; }
    bool isOver() const { return over_; }
    void resume();
    void stop();
    bool isDue(bool atEndOfFrame) const;

private:
    friend struct Routine::Promise;
    void end();

    Component& owner_;
    World& world_;
    Routine routine_;
    Routine::Handle innermost_;
    detail::Wait wait_;
    std::uint64_t waitsSince_ = 0;  // frame
    bool executing_ = false;
    bool over_ = false;
};

}  // namespace engine

template <class... Args>
struct std::coroutine_traits<engine::Routine, Args...> {
    static_assert((engine::detail::safeParameter<Args>() && ...),
                  "a routine takes no closure with captures and no plain struct that owns memory: pass its values");
    using promise_type = engine::Routine::Promise;
};
