#pragma once
// Touches, and how they reach the controls.
//
// A touch takes the frontmost control under it whose graphic catches touches. Each event then goes to the nearest
// component, from that control upwards, that handles its kind. A button smaller than a thumb is pressed from close
// beside it as well. A drag begins after 10 pixels and takes the click away, unless one object handles both. A drop
// goes to what lies under the finger and comes before the end of the drag. A finger on a list that glides holds that,
// and touches nothing on it.
#include <optional>
#include <vector>

#include "engine/base/Notice.h"
#include "engine/base/Ref.h"
#include "engine/base/Vec.h"
#include "engine/scene/World.h"

namespace engine {

class Button;

struct Touch {
    enum class Phase { BEGAN, MOVED, STATIONARY, ENDED, CANCELED };
    int finger = 0;
    Phase phase = Phase::BEGAN;
    Vec2 position;  // on the screen
};

enum class Key { LEFT, RIGHT, UP, DOWN, BACK };

struct PointerEvent {
    int finger = 0;
    Vec2 position, delta, pressPosition;
    SceneObject* pressed = nullptr;  // the control that was hit at the press
    SceneObject* dragged = nullptr;  // the object whose component handles the drag
    bool isRepeated = false;         // one of several quick taps on one place, and not the first
};

// A component takes part in what it derives from. The names are those that the game's classes have.
struct PointerDownHandler {
    virtual void OnPointerDown(const PointerEvent& event) = 0;
};
struct PointerUpHandler {  // on the object that had the press
    virtual void OnPointerUp(const PointerEvent& event) = 0;
};
struct PointerClickHandler {
    virtual void OnPointerClick(const PointerEvent& event) = 0;
};
struct DragHandler {
    virtual void OnBeginDrag(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent& event) = 0;
    virtual void OnEndDrag(const PointerEvent&) {}
};
struct DropHandler {
    virtual void OnDrop(const PointerEvent& event) = 0;
};
class ScrollHandler {  // a list; it handles drags too
public:
    virtual void OnScroll(const PointerEvent& event) = 0;  // `delta` is the way that the content shall go
    bool isGliding() const { return speed_ > kStill; }     // whoever moves it, or the panel on which it lies

protected:
    void follow(Vec2 content) {  // once a frame, its place on the screen
        speed_ = distance(content, content_) / kStep;
        content_ = content;
    }

    static constexpr float kStill = 30;  // pixels a second that nobody sees

private:
    Vec2 content_;
    float speed_ = 0;
};

// The input of a world: world.system<Input>().
class Input final : public FrameSystem {
public:
    static constexpr Stage kStage = Stage::POINTERS;
    static constexpr int kMouse = -1;  // the finger id of the mouse

    Notice<const Button&> buttonPressed;

    // From the platform or a test; it takes effect in the next frame.
    void press(int finger, Vec2 position);
    void move(int finger, Vec2 position);
    void release(int finger, Vec2 position);
    void cancel(int finger);  // the device has taken the touch away; it ends where it was
    void press(Key key);
    // The device's own button for Key::BACK. False when nothing is open: then it means to leave the game.
    bool pressBack(World& world);
    // A wheel or touchpad, over this place: it scrolls the nearest control there that can. The content goes so many
    // logical pixels.
    void scroll(Vec2 position, Vec2 way);
    static constexpr float kNotch = 110;  // that a wheel's smallest turn is worth
    void cancelAll();                     // the application goes to the background
    void turn();                          // the player turns the device; his touches are taken away too

    // The touches of this frame, the same all frame long.
    const std::vector<Touch>& touches() const { return touches_; }
    // The first finger or the mouse.
    Vec2 pointerPosition() const { return pointerPosition_; }
    bool pointerWentDown() const { return wentDown_; }
    bool pointerWentUp() const { return wentUp_; }

    bool wentDown(Key key) const;  // in this frame
    // The device was turned before this frame. It may have taken the touches away some moments earlier.
    bool wasTurned() const { return wasTurned_; }

    // Off: one finger acts at a time. One that only rests somewhere, as the thumb of who holds a phone, gives way to
    // the next; until it is lifted it counts no more.
    void setMultiTouch(bool on) { multiTouch_ = on; }

    // The control that a touch at this place would take, or null.
    static SceneObject* hit(World& world, Vec2 position);
    // The button that Key::BACK presses: the frontmost one that closes something and can be touched, or null.
    static SceneObject* wayBack(World& world);

    void step(World& world, float dt) override;

private:
    struct Hold {  // what a finger has taken
        int finger = 0;
        Vec2 pressPosition, position;
        Ref<SceneObject> pressed, up, click, drag;
        bool dragging = false;
        Vec2 restPosition;
        float rested = 0;  // seconds around that place
        bool isBusy() const;
    };

    void takeEvents();
    bool makeRoom();
    void goBack(World& world);
    void route(World& world, const Touch& touch);
    void press(World& world, const Touch& touch);
    void drag(Hold& hold, const PointerEvent& event);
    void release(World& world, Hold& hold, const PointerEvent& event, bool canceled);
    void click(World& world, const Hold& hold, PointerEvent event);

    std::vector<Touch> waiting_, touches_;
    std::vector<Hold> holds_;
    std::vector<Key> waitingKeys_, keys_;
    std::vector<PointerEvent> scrolls_;
    int backWaits_ = 0;           // frames in which Key::BACK still looks for its button
    std::optional<int> primary_;  // the finger that is the pointer
    Vec2 pointerPosition_, screenSize_;
    bool wentDown_ = false, wentUp_ = false, multiTouch_ = true;
    bool isTurned_ = false, wasTurned_ = false;
    Vec2 tapPlace_;                          // of the first of several quick taps
    double tappedAt_ = -1, lastTapAt_ = -1;  // the first and the last of them, seconds of unscaled time
};

}  // namespace engine
