/*
 * Moves values from a start to an end over time. The functions at the bottom describe a motion by
 * what reads and what applies its value; makeTween() hands it to the world's TweenSystem, which
 * owns it. There step() adds the frame's time and calls seek(), which applies eased values until
 * complete() sets the last one. A Sequence is driven by a tween of its own, the clock: its value
 * is the time on the line, and applying it seeks the steps, which have left the world's list.
 */
#include "engine/scene/Tween.h"

#include <cmath>
#include <limits>

#include "engine/base/Faults.h"
#include "engine/base/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/World.h"

namespace engine {

// ---- one motion ----

Tween& Tween::fixedStart(float x, float y, float z, float w) {
    start_ = {x, y, z, w};
    hasStart_ = true;
    return *this;
}

float Tween::length() const {
    if (loops_ == kForever) return std::numeric_limits<float>::infinity();
    // duration_ is one leg, and the delay comes once: a delay of 0.2 and 0.5 there and back make
    // 0.2 + 0.5 * 2 = 1.2 seconds.
    return delay_ + duration_ * static_cast<float>(loops_);
}

void Tween::seek(float time) {
    if (over_ || time < delay_) return;
    if (!begun_) {
        begun_ = true;
        // Read this late, the start includes whatever moved the object during the delay.
        if (!hasStart_ && read_) start_ = read_();
        if (onBegin_) onBegin_();
        if (over_) return;
    }
    constexpr float kAlmost = 1e-5f;  // a sum of steps may fall short of a whole by a rounding error
    if (time + kAlmost >= length()) return complete();
    float rounds = duration_ > 0 ? (time - delay_) / duration_ : 0;
    float round = std::floor(rounds), t = rounds - round;
    // Odd rounds run backwards: with 0.5 seconds a leg, 0.7 is 1.4 rounds, so t goes from 0.4 to
    // 0.6. Mirrored before easing, the way back follows the same curve.
    if (pingPong_ && static_cast<int>(round) % 2 == 1) t = 1 - t;
    t = engine::ease(ease_, t);
    auto at = [t](float a, float b) { return a + (b - a) * t; };
    apply_({at(start_.x, end_.x), at(start_.y, end_.y), at(start_.z, end_.z), at(start_.w, end_.w)});
}

void Tween::complete() {
    // Set first, so that a callback that asks finds the tween over and a finish() from inside does
    // nothing.
    over_ = true;
    apply_(pingPong_ && loops_ % 2 == 0 ? start_ : end_);
    if (onEnd_) {
        auto call = std::move(onEnd_);
        call();
    }
}

void Tween::finish() {
    if (isOver()) return;
    if (!begun_) {
        begun_ = true;
        if (!hasStart_ && read_) start_ = read_();
        if (onBegin_) onBegin_();
    }
    if (!over_) complete();
}

// ---- all motions of a world ----

Tween& TweenSystem::add(std::unique_ptr<Tween> tween) { return *tweens_.emplace_back(std::move(tween)); }

// Leaves a null in its place instead of erasing, since a callback may get here while step() walks
// the list.
std::unique_ptr<Tween> TweenSystem::take(Tween& tween) {
    for (auto& held : tweens_)
        if (held.get() == &tween) return std::move(held);
    return nullptr;
}

void TweenSystem::step(float scaled, float unscaled) {
    const std::size_t count = tweens_.size();  // those made from here on begin in the next frame
    // By index, as callbacks may add tweens and make the vector move its storage; the tweens
    // themselves stay where they are.
    for (std::size_t i = 0; i < count; ++i) {
        Tween* tween = tweens_[i].get();
        if (!tween) continue;
        if (tween->isOver()) {
            tween->over_ = true;
            continue;
        }
        // The first step adds no time, so without a delay it shows the start value however long
        // the frame was.
        if (!tween->fresh_) tween->time_ += tween->unscaled_ ? unscaled : scaled;
        tween->fresh_ = false;
        if (!guarded([&] { tween->seek(tween->time_); }, "tween")) tween->over_ = true;
    }
    std::erase_if(tweens_, [](const auto& tween) { return !tween || tween->over_; });
}

// Steps of a sequence are not in this list: the clock stands for them, under its own target. The
// same holds for has().
void TweenSystem::cancelAll(const SceneObject* target) {
    for (auto& tween : tweens_)
        if (tween && tween->target_ == target) tween->cancel();
}

bool TweenSystem::has(const SceneObject* target) const {
    for (const auto& tween : tweens_)
        if (tween && !tween->over_ && tween->target_ == target) return true;
    return false;
}

Tween& makeTween(SceneObject& object, float seconds, std::function<Vec4()> read, Vec4 end,
                 std::function<void(Vec4)> apply) {
    // The world deletes the tween once it is over, so keep a Ref instead of the reference for
    // later.
    auto tween = std::make_unique<Tween>();
    tween->target_ = object;
    tween->duration_ = seconds;
    tween->read_ = std::move(read);
    tween->end_ = end;
    tween->apply_ = std::move(apply);
    return object.world().tweens().add(std::move(tween));
}

// ---- several on one line ----

struct Sequence::Steps {
    struct Step {
        float at;
        std::unique_ptr<Tween> tween;
    };
    std::vector<Step> list;
    float reached = 0;

    // A long frame may jump over whole steps; they still begin and complete here, in the order
    // they were inserted. From 0.1 to 0.7, a step of 0.2 at 0 and one of 0.3 at 0.2 both reach
    // their end.
    void seek(float time) {
        if (time < reached)  // the whole line begins again
            for (Step& step : list) step.tween->begun_ = step.tween->over_ = false;
        reached = time;
        for (std::size_t i = 0; i < list.size(); ++i)
            if (time >= list[i].at && list[i].tween->target()) list[i].tween->seek(time - list[i].at);
    }
};

Sequence::Sequence(Tween& clock) : clock_(&clock), steps_(std::make_shared<Steps>()) {
    // The clock shares the steps, so the line runs on when the Sequence itself is gone.
    clock.apply_ = [steps = steps_](Vec4 v) { steps->seek(v.x); };
    clock.fixedStart(0, 0, 0, 0);
}

// The step must still be in its world's list; one that is not, or whose target is gone, is passed
// over. Its delay and duration count as they are now, so set them before.
Sequence& Sequence::insert(float at, Tween& step) {
    SceneObject* target = step.target();
    auto tween = target ? target->world().tweens().take(step) : nullptr;
    if (!tween) return *this;
    float length = tween->length();
    if (!std::isfinite(length)) {
        log::error("a sequence can hold no endless motion");
        return *this;
    }
    end_ = std::max(end_, at + length);
    last_ = at;
    // Length and end value stay equal, so the clock's value is the seconds passed.
    clock_->duration_ = clock_->end_.x = end_;
    steps_->list.push_back({at, std::move(tween)});
    return *this;
}

Sequence& Sequence::append(Tween& step) { return insert(end_, step); }
Sequence& Sequence::join(Tween& step) { return insert(last_, step); }
Sequence& Sequence::wait(float seconds) { return append(tween::wait(*clock_->target(), seconds)); }
Sequence& Sequence::call(std::function<void()> call) {
    return append(tween::wait(*clock_->target(), 0).then(std::move(call)));
}
Sequence& Sequence::then(std::function<void()> call) { return clock_->then(std::move(call)), *this; }
Sequence& Sequence::unscaled() { return clock_->unscaled(), *this; }

// ---- what can move ----

namespace tween {

namespace {
Vec4 pack(Vec3 v) { return {v.x, v.y, v.z, 0}; }
Vec4 pack(Color c) { return {c.r, c.g, c.b, c.a}; }
Vec3 vec(Vec4 v) { return {v.x, v.y, v.z}; }
Color col(Vec4 v) { return {v.x, v.y, v.z, v.w}; }

// One axis of a vector that the object can read and write.
template <float Vec3::*Axis, Vec3 (SceneObject::*Get)() const, void (SceneObject::*Set)(Vec3)>
Tween& axis(SceneObject& object, float to, float seconds) {
    SceneObject* o = &object;  // the tween ends with its object, so this is never used too late
    return makeTween(
        object, seconds,
        [o] {
            return Vec4{(o->*Get)().*Axis, 0, 0, 0};
        },
        {to, 0, 0, 0},
        [o](Vec4 v) {
            // Read anew at each step, so tweens on the other axes can run at the same time.
            Vec3 now = (o->*Get)();
            now.*Axis = v.x;
            (o->*Set)(now);
        });
}

template <Vec3 (SceneObject::*Get)() const, void (SceneObject::*Set)(Vec3)>
Tween& whole(SceneObject& object, Vec3 to, float seconds) {
    SceneObject* o = &object;
    return makeTween(
        object, seconds, [o] { return pack((o->*Get)()); }, pack(to), [o](Vec4 v) { (o->*Set)(vec(v)); });
}
}  // namespace

using O = SceneObject;

Tween& move(O& o, Vec3 to, float s) { return whole<&O::position, &O::setPosition>(o, to, s); }
Tween& moveLocal(O& o, Vec3 to, float s) { return whole<&O::localPosition, &O::setLocalPosition>(o, to, s); }
Tween& moveLocalX(O& o, float to, float s) { return axis<&Vec3::x, &O::localPosition, &O::setLocalPosition>(o, to, s); }
Tween& moveLocalY(O& o, float to, float s) { return axis<&Vec3::y, &O::localPosition, &O::setLocalPosition>(o, to, s); }
Tween& moveX(O& o, float to, float s) { return axis<&Vec3::x, &O::position, &O::setPosition>(o, to, s); }
Tween& moveY(O& o, float to, float s) { return axis<&Vec3::y, &O::position, &O::setPosition>(o, to, s); }
Tween& scale(O& o, Vec3 to, float s) { return whole<&O::localScale, &O::setLocalScale>(o, to, s); }
Tween& scaleX(O& o, float to, float s) { return axis<&Vec3::x, &O::localScale, &O::setLocalScale>(o, to, s); }
Tween& scaleY(O& o, float to, float s) { return axis<&Vec3::y, &O::localScale, &O::setLocalScale>(o, to, s); }
Tween& turn(O& o, float to, float s) { return axis<&Vec3::z, &O::localEulerAngles, &O::setLocalEulerAngles>(o, to, s); }

Tween& moveAlong(SceneObject& object, std::vector<Vec3> points, float seconds) {
    // Neighbouring pieces share a point: 4 points make one piece, 7 make two; points left over are
    // not used.
    const int pieces = (static_cast<int>(points.size()) - 1) / 3;
    if (pieces < 1) return wait(object, seconds);
    SceneObject* o = &object;
    return value(object, 0, static_cast<float>(pieces), seconds, [o, pieces, points = std::move(points)](float at) {
        // At the very end the value equals pieces, so it is clamped to the last piece: with two, 2
        // gives piece 1 and t = 1.
        int piece = std::clamp(static_cast<int>(at), 0, pieces - 1);
        float t = at - static_cast<float>(piece), u = 1 - t;
        const Vec3* p = &points[static_cast<std::size_t>(piece) * 3];
        o->setPosition(p[0] * (u * u * u) + p[1] * (3 * u * u * t) + p[2] * (3 * u * t * t) + p[3] * (t * t * t));
    });
}

Tween& color(SceneObject& object, Tinted& look, Color to, float seconds) {
    // The look may go before its object; the tween then runs on without touching it and still
    // calls back.
    Ref<Tinted> ref(look);
    return makeTween(
        object, seconds, [ref] { return pack(ref ? ref->color() : Color()); }, pack(to),
        [ref](Vec4 v) {
            if (ref) ref->setColor(col(v));
        });
}

Tween& fade(SceneObject& object, Tinted& look, float alpha, float seconds) {
    Ref<Tinted> ref(look);
    return makeTween(
        object, seconds,
        [ref] {
            return Vec4{ref ? ref->color().a : 0, 0, 0, 0};
        },
        {alpha, 0, 0, 0},
        [ref](Vec4 v) {
            if (ref) ref->setColor(ref->color().withAlpha(v.x));
        });
}

Tween& value(SceneObject& object, float from, float to, float seconds, std::function<void(float)> step) {
    return makeTween(object, seconds, {}, {to, 0, 0, 0}, [step = std::move(step)](Vec4 v) { step(v.x); }).from(from);
}

Tween& value(SceneObject& object, Color from, Color to, float seconds, std::function<void(Color)> step) {
    return makeTween(object, seconds, {}, pack(to), [step = std::move(step)](Vec4 v) { step(col(v)); }).from(from);
}

Tween& wait(SceneObject& object, float seconds) {
    return makeTween(object, seconds, {}, {}, [](Vec4) {});
}

// The clock starts with no length; insert() stretches it.
Sequence sequence(SceneObject& object) { return Sequence(wait(object, 0)); }

void cancel(SceneObject& object) { object.world().tweens().cancelAll(&object); }
bool isTweening(const SceneObject& object) { return object.world().tweens().has(&object); }

}  // namespace tween

}  // namespace engine
