#pragma once
// Motions over time.
//
//   tween::moveLocalX(object, 3, 0.5f).delay(0.2f).ease(Ease::OUT_BACK).then([this] { landed(); });
//
// The first step comes in the next frame and shows the start value; the last one sets the exact end value and then
// calls back. Nothing calls back inside the call that makes the tween. Of two tweens on one value the later made wins.
// A tween goes on while its object is inactive and ends in silence when the object is destroyed.
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Ease.h"
#include "engine/base/Ref.h"
#include "engine/base/Vec.h"

namespace engine {

class SceneObject;
class World;

// Anything with a colour of its own: sprites, images, texts, skeletons.
class Tinted {
public:
    virtual ~Tinted() = default;
    virtual Color color() const = 0;
    virtual void setColor(Color color) = 0;
};

class Tween : public Referable {
public:
    static constexpr int kForever = -1;

    Tween& delay(float seconds) { return delay_ = seconds, *this; }
    Tween& ease(Ease kind) { return ease_ = kind, *this; }
    Tween& from(Vec3 start) { return fixedStart(start.x, start.y, start.z, 0); }  // else read when the motion begins
    Tween& from(float start) { return fixedStart(start, start, start, start); }
    Tween& from(Color start) { return fixedStart(start.r, start.g, start.b, start.a); }
    Tween& repeat(int times) { return loops_ = times, pingPong_ = false, *this; }  // each from the start
    Tween& thereAndBack(int times = 1) { return loops_ = times < 0 ? times : times * 2, pingPong_ = true, *this; }
    Tween& unscaled() { return unscaled_ = true, *this; }  // goes on while the game's time stands still
    Tween& onBegin(std::function<void()> call) { return onBegin_ = std::move(call), *this; }  // after the delay
    Tween& then(std::function<void()> call) { return onEnd_ = std::move(call), *this; }

    bool isOver() const { return over_ || !target_; }  // also when its object is gone
    void cancel() { over_ = true; }                    // no callback
    void finish();                                     // end value and callback at once
    SceneObject* target() const { return target_.get(); }

private:
    friend class TweenSystem;
    friend class Sequence;
    friend Tween& makeTween(SceneObject&, float, std::function<Vec4()>, Vec4, std::function<void(Vec4)>);

    Tween& fixedStart(float x, float y, float z, float w);
    void seek(float time);  // seconds since it was made
    float length() const;   // infinite when it never ends
    void complete();

    Ref<SceneObject> target_;
    std::function<Vec4()> read_;
    std::function<void(Vec4)> apply_;
    std::function<void()> onBegin_, onEnd_;
    Vec4 start_, end_;
    float duration_ = 0, delay_ = 0, time_ = 0;
    int loops_ = 1;
    Ease ease_ = Ease::LINEAR;
    bool pingPong_ = false, unscaled_ = false, hasStart_ = false, begun_ = false, over_ = false, fresh_ = true;
};

// Several tweens on one time line; what a step leaves over goes to the next one.
//
//   tween::sequence(object).append(tween::scale(a, {2, 2}, 0.1f)).wait(0.5f).append(…).then(…);
class Sequence {
public:
    explicit Sequence(Tween& clock);
    Sequence& append(Tween& step);            // after everything so far
    Sequence& join(Tween& step);              // together with the last one appended
    Sequence& insert(float at, Tween& step);  // at its own time
    Sequence& wait(float seconds);
    Sequence& call(std::function<void()> call);  // at this point of the line
    Sequence& then(std::function<void()> call);  // at the very end
    Sequence& unscaled();
    Tween& tween() const { return *clock_; }  // the whole, to cancel or to wait for

private:
    struct Steps;
    Tween* clock_;
    std::shared_ptr<Steps> steps_;
    float end_ = 0, last_ = 0;
};

namespace tween {

Tween& move(SceneObject& object, Vec3 to, float seconds);
Tween& moveLocal(SceneObject& object, Vec3 to, float seconds);
Tween& moveLocalX(SceneObject& object, float to, float seconds);
Tween& moveLocalY(SceneObject& object, float to, float seconds);
Tween& moveX(SceneObject& object, float to, float seconds);
Tween& moveY(SceneObject& object, float to, float seconds);
// Along cubic Bezier pieces in world space: start, two handles, end, two handles, end …
Tween& moveAlong(SceneObject& object, std::vector<Vec3> points, float seconds);
Tween& scale(SceneObject& object, Vec3 to, float seconds);
Tween& scaleX(SceneObject& object, float to, float seconds);
Tween& scaleY(SceneObject& object, float to, float seconds);
Tween& turn(SceneObject& object, float degrees, float seconds);  // about z, local
// The look is a component of the object; its colour with alpha, or the alpha alone.
Tween& color(SceneObject& object, Tinted& look, Color to, float seconds);
Tween& fade(SceneObject& object, Tinted& look, float alpha, float seconds);
// A free number or colour with a call for each step.
Tween& value(SceneObject& object, float from, float to, float seconds, std::function<void(float)> step);
Tween& value(SceneObject& object, Color from, Color to, float seconds, std::function<void(Color)> step);
Tween& wait(SceneObject& object, float seconds);
Sequence sequence(SceneObject& object);

void cancel(SceneObject& object);            // all of this object, without a callback; not those of its children
bool isTweening(const SceneObject& object);  // also while a delay runs

}  // namespace tween

class TweenSystem {
public:
    Tween& add(std::unique_ptr<Tween> tween);
    void step(float scaled, float unscaled);
    void cancelAll(const SceneObject* target);
    bool has(const SceneObject* target) const;
    std::unique_ptr<Tween> take(Tween& tween);  // out of the list, into a sequence

private:
    std::vector<std::unique_ptr<Tween>> tweens_;  // in the order they were made
};

}  // namespace engine
