/*
 * Runs coroutines piece by piece, one task for each chain of nested routines. innermost_ is the
 * routine to go on with: awaiting another moves it inwards, and the end of that one moves it back
 * to the caller. A wait is left in the task by sleep(), asked by isDue() and followed by resume().
 * A failure climbs from routine to caller until it is caught or reaches resume().
 */
#include "engine/scene/Routine.h"

#include "engine/base/Faults.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Tween.h"
#include "engine/scene/World.h"

namespace engine {

RoutineHandle::RoutineHandle(RoutineTask* task) : task_(task) {}

bool RoutineHandle::isRunning() const {
    RoutineTask* task = task_.get();
    return task && !task->isOver();
}

void RoutineHandle::stop() {
    if (RoutineTask* task = task_.get()) task->stop();
}

std::coroutine_handle<> Routine::Promise::ReturnToCaller::await_suspend(Handle ended) noexcept {
    Promise& promise = ended.promise();
    // The outermost routine has no caller, so this becomes null, by which resume() knows that all
    // is done.
    promise.task->innermost_ = promise.caller;
    if (promise.caller) return promise.caller;
    return std::noop_coroutine();
}

Routine::Handle Routine::Promise::Nested::await_suspend(Handle caller) {
    Handle inner = routine.handle_;
    inner.promise().task = caller.promise().task;
    inner.promise().caller = caller;
    inner.promise().task->innermost_ = inner;
    return inner;
}

void Routine::Promise::Nested::await_resume() {
    if (routine.handle_.promise().failure) std::rethrow_exception(routine.handle_.promise().failure);
}

void Routine::Promise::sleep(detail::Wait wait) {
    task->wait_ = wait;
    // isDue() compares this frame, so that an ordinary wait lasts at least until the next one.
    task->waitsSince_ = task->world().frame();
}

Routine::Promise::TweenEnd Routine::Promise::await_transform(Tween& tween) { return {Ref<Tween>(tween)}; }

bool Routine::Promise::TweenEnd::await_ready() const {
    Tween* t = tween.get();
    return !t || t->isOver();
}

void detail::SecondsWait::begin(RoutineTask& task) { end = task.world().time() + seconds; }
// The margin keeps rounding in the summed time from costing one more frame.
bool detail::SecondsWait::isOver(World& world) const { return world.time() >= end - 1e-5; }

RoutineTask::RoutineTask(Component& owner, World& world, Routine routine)
    : owner_(owner), world_(world), routine_(std::move(routine)), innermost_(routine_.handle_) {
    innermost_.promise().task = this;
}

void RoutineTask::resume() {
    executing_ = true;
    innermost_.resume();
    executing_ = false;
    if (!over_ && !innermost_) {
        if (std::exception_ptr failure = routine_.handle_.promise().failure) {
            guarded([&] { std::rethrow_exception(failure); }, "routine of ", owner_.object().name());
        }
        over_ = true;
    }
    if (over_) end();
}

void RoutineTask::stop() {
    // A routine that stops itself is still executing, and its frame can't be destroyed under it;
    // resume() calls end() once it has suspended.
    over_ = true;
    if (!executing_) end();
}

void RoutineTask::end() {
    // Emptying routine_ first means that a destructor which calls stop() again finds nothing to
    // destroy twice.
    Routine done = std::move(routine_);  // its variables go now
    innermost_ = nullptr;
}

bool RoutineTask::isDue(bool atEndOfFrame) const {
    if (over_ || executing_ || wait_.atEndOfFrame != atEndOfFrame) return false;
    if (!atEndOfFrame && waitsSince_ == world_.frame()) return false;
    return wait_.isOver(wait_.wait, world_);
}

}  // namespace engine
