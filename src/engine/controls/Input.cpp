/*
 * Turns raw touches, keys and scrolling into pointer notices for controls. The public calls merely
 * queue; step() then gives each finger one phase for the frame and routes it through a Hold, which
 * remembers from the press on who gets the drag, the up and the click. Hits are sought from the
 * frontmost canvas backwards, and small buttons also catch near misses. Handlers run in the middle
 * of step(), so queues are emptied and holds taken out before the notices they cause. A back key
 * may wait many frames for its button.
 */
#include "engine/controls/Input.h"

#include <algorithm>
#include <utility>

#include "engine/base/Log.h"
#include "engine/controls/Button.h"
#include "engine/controls/Canvas.h"
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Graphic.h"
#include "engine/controls/Toggle.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Screen.h"

namespace engine {

namespace {
constexpr float kDragBegins = 10;  // logical pixels from the press
constexpr float kThumb = 76;       // and what a thumb covers
constexpr float kRests = 0.4f;     // seconds after which a finger means nothing by being there
constexpr int kBackWaits = 300;    // frames; a loading screen may still lie over the button
constexpr double kQuickTap = 0.5;  // seconds from click to click
constexpr double kManyTaps = 1;    // and from the first of them: who goes on tapping means it

using Phase = Touch::Phase;
bool isOver(const Touch& touch) { return touch.phase == Phase::ENDED || touch.phase == Phase::CANCELED; }

// The pointer leads into the list itself and is good only until the list grows or shrinks.
template <class List>
auto findFinger(List& list, int finger) -> decltype(list.data()) {
    for (auto& entry : list)
        if (entry.finger == finger) return &entry;
    return nullptr;
}

template <class Handler>
bool handles(const SceneObject& object) {
    // Handler interfaces are not components, so it takes a dynamic_cast to find them; disabled
    // components don't count.
    for (int i = 0; i < object.componentCount(); ++i)
        if (object.componentAt(i).isEnabled() && dynamic_cast<Handler*>(&object.componentAt(i))) return true;
    return false;
}

// The nearest object from here upwards that has such a component.
template <class Handler>
SceneObject* handlerAbove(SceneObject* object) {
    while (object && !handles<Handler>(*object)) object = object->parent();
    return object;
}

SceneObject* glidingListAbove(SceneObject* object) {
    for (; object; object = object->parent())
        for (int i = 0; i < object->componentCount(); ++i)
            if (auto* list = dynamic_cast<ScrollHandler*>(&object->componentAt(i)); list && list->isGliding())
                return object;
    return nullptr;
}

template <class Handler>
void send(const Ref<SceneObject>& to, void (Handler::*notice)(const PointerEvent&), const PointerEvent& event) {
    SceneObject* object = to.get();
    // Activity and count are asked anew on each turn, because a handler may hide its object or
    // change its components. An empty Ref sends nothing.
    for (int i = 0; object && object->isActive() && i < object->componentCount(); ++i) {
        Component& component = object->componentAt(i);
        auto* handler = component.isEnabled() ? dynamic_cast<Handler*>(&component) : nullptr;
        if (!handler) continue;
        guarded([&] { (handler->*notice)(event); }, "pointer event of ", object->name());
    }
}

SceneObject* hitBelow(SceneObject& object, Vec2 position) {
    const Rectangle* rectangle = object.rectangle();
    if (!object.isActive() || (rectangle && rectangle->isParked())) return nullptr;
    // Takes the whole subtree out of the search, not just this object.
    if (rectangle && rectangle->group && !rectangle->group->blocksTouches) return nullptr;
    bool inside = rectangle && rectangle->contains(position);
    if (rectangle && rectangle->clips && !inside) return nullptr;
    // Later children are painted on top, so they are asked first, and all of them before the
    // object itself. Without clipping, a child outside its parent can still be hit.
    for (int i = object.childCount() - 1; i >= 0; --i)
        if (SceneObject* found = hitBelow(*object.child(i), position)) return found;
    auto* graphic = inside ? dynamic_cast<Graphic*>(object.drawable()) : nullptr;
    return graphic && graphic->isEnabled() && graphic->catchesTouches ? &object : nullptr;
}

// The shorter side decides: 200 by 40 is small.
bool isSmall(Vec2 size) { return std::min(size.x, size.y) < kThumb; }

// Finds the button nearest to a thumb that did not quite hit it.
class Aim {
public:
    Aim(World& world, Vec2 position) : world_(world), position_(position) {}
    template <class Control>
    void consider() {
        for (const Control* control : world_.findAll<Control>()) {
            SceneObject& object = control->object();
            const Rectangle* rectangle = object.rectangle();
            if (!control->isInteractable || !control->isEnabled() || !rectangle || !takesInput(object)) continue;
            const Rect area = rectangle->worldBounds();
            // A small button is considered as if it were at least a thumb wide and high: one of 40
            // by 40 reaches 38 from its middle each way.
            const Vec2 size = area.size(), room{std::max(size.x, kThumb), std::max(size.y, kThumb)};
            if (!isSmall(size) || !Rect::around(area.center(), room).contains(position_)) continue;
            // A little within its edge, where nothing else may lie over it.
            const Vec2 edge = size * 0.45f, away = position_ - area.center();
            const Vec2 nearest =
                area.center() + Vec2{std::clamp(away.x, -edge.x, edge.x), std::clamp(away.y, -edge.y, edge.y)};
            // For a button 40 wide and a finger 30 to the right of its middle, the nearest point
            // is at 18 and the miss is 12.
            const float miss = distance(nearest, position_);
            // The hit test at the nearest point drops buttons that are covered or clipped there.
            // It comes last, so it runs only for a closer candidate.
            if (miss >= least_ || handlerAbove<PointerClickHandler>(Input::hit(world_, nearest)) != &object) continue;
            least_ = miss;
            found_ = &object;
        }
    }
    SceneObject* found() const { return found_; }

private:
    World& world_;
    const Vec2 position_;
    float least_ = kThumb;
    SceneObject* found_ = nullptr;
};

// What a touch means to press, where it hits `exact`: a small button also takes what lies close beside it, unless that
// is another small one.
SceneObject* aimedAt(World& world, Vec2 position, SceneObject* exact) {
    const SceneObject* own = handlerAbove<PointerClickHandler>(exact);
    // The hit is returned, not its click handler, since the caller looks upwards for each kind of
    // handler separately. A large button hit directly can still lose to a small one close by.
    if (own && own->rectangle() && isSmall(own->rectangle()->worldBounds().size())) return exact;
    Aim aim(world, position);
    aim.consider<Button>();
    aim.consider<Toggle>();
    return aim.found() ? aim.found() : exact;
}

// Where a finger finds the button although something lies over a part of it, as a dialog does over its backdrop.
bool canBeTouched(World& world, const SceneObject& button) {
    // Only the part on the screen counts. Its middle and four points just inside its corners are
    // tried, so a dialog over the middle leaves the corners to find.
    const Rect area = button.rectangle()->worldBounds().cut(screen().visible());
    for (const Vec2 part : {Vec2{0.5f, 0.5f}, {0.01f, 0.01f}, {0.99f, 0.01f}, {0.01f, 0.99f}, {0.99f, 0.99f}}) {
        SceneObject* found = area.empty() ? nullptr : Input::hit(world, area.min + area.size() * part);
        if (handlerAbove<PointerClickHandler>(found) == &button) return true;
    }
    return false;
}

// The buttons that close something which can be seen, the frontmost first.
void findClosers(SceneObject& object, std::vector<SceneObject*>& found) {
    if (!object.isActive()) return;
    // Children before their parent and last before first: the reverse of painting, so the
    // frontmost comes first. A closing button must have a rectangle.
    for (int i = object.childCount() - 1; i >= 0; --i) findClosers(*object.child(i), found);
    const Checked<Button> button = object.component<Button>();
    if (button && button->closes && button->isEnabled() &&
        !object.rectangle()->worldBounds().cut(screen().visible()).empty())
        found.push_back(&object);
}

std::vector<SceneObject*> closers(World& world) {
    std::vector<SceneObject*> found;
    std::vector<Canvas*> canvases = screenCanvases(world);
    for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) findClosers((*canvas)->object(), found);
    return found;
}
}  // namespace

SceneObject* Input::wayBack(World& world) {
    // A frontmost button that is switched off or covered is passed over for the next one.
    for (SceneObject* button : closers(world))
        if (button->component<Button>()->isInteractable && takesInput(*button) && canBeTouched(world, *button))
            return button;
    return nullptr;
}

bool Input::pressBack(World& world) {
    press(Key::BACK);
    // Counts closers that can't be pressed yet as well, since the key will wait for them.
    return !closers(world).empty();
}

SceneObject* Input::hit(World& world, Vec2 position) {
    std::vector<Canvas*> canvases = screenCanvases(world);
    for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas)
        if (SceneObject* found = hitBelow((*canvas)->object(), position)) return found;
    return nullptr;
}

// ---- touches ----

void Input::press(int finger, Vec2 position) { waiting_.push_back({finger, Phase::BEGAN, position}); }
void Input::move(int finger, Vec2 position) { waiting_.push_back({finger, Phase::MOVED, position}); }
void Input::release(int finger, Vec2 position) { waiting_.push_back({finger, Phase::ENDED, position}); }
// Carries no position; takeEvents keeps the touch's last one.
void Input::cancel(int finger) { waiting_.push_back({finger, Phase::CANCELED, {}}); }

void Input::press(Key key) { waitingKeys_.push_back(key); }
void Input::scroll(Vec2 position, Vec2 way) { scrolls_.push_back({kMouse, position, way, position}); }
bool Input::wentDown(Key key) const { return std::find(keys_.begin(), keys_.end(), key) != keys_.end(); }

void Input::cancelAll() {
    // Releases still in the queue go too, so each living touch gets a cancel in their place. A
    // press not yet taken up disappears without a trace.
    waiting_.clear();
    for (const Touch& touch : touches_)
        if (!isOver(touch)) cancel(touch.finger);
}

void Input::turn() {
    cancelAll();
    isTurned_ = true;
}

// A finger has one phase a frame: what comes too early waits for the next one, so that no press is lost.
void Input::takeEvents() {
    // A finished touch stays in the list for one frame, so that its end can be seen, and goes
    // here.
    std::erase_if(touches_, isOver);
    for (Touch& touch : touches_) touch.phase = Phase::STATIONARY;

    std::vector<Touch> later;
    for (const Touch& event : waiting_) {
        Touch* touch = findFinger(touches_, event.finger);
        // Press, move and release queued together take two frames: BEGAN now, then the move, at
        // once overtaken by ENDED. A second press of a finger already down is dropped.
        bool tooEarly = touch && (isOver(*touch) || (touch->phase == Phase::BEGAN && event.phase != Phase::BEGAN));
        // Once one event of a finger is put off, its later ones must follow, or they would
        // overtake it.
        if (tooEarly || findFinger(later, event.finger))
            later.push_back(event);
        else if (touch && event.phase != Phase::BEGAN)
            *touch = {event.finger, event.phase, event.phase == Phase::CANCELED ? touch->position : event.position};
        else if (!touch && event.phase == Phase::BEGAN && (multiTouch_ || touches_.empty()))
            touches_.push_back(event);
        else if (!touch && event.phase == Phase::BEGAN && makeRoom())
            later.push_back(event);
    }
    waiting_ = std::move(later);

    wentDown_ = wentUp_ = false;
    for (const Touch& touch : touches_) {
        // The first finger leads the single pointer. When it lifts, a finger already down does not
        // inherit; the next press does.
        if (!primary_ && touch.phase == Phase::BEGAN) primary_ = touch.finger, wentDown_ = true;
        if (primary_ != touch.finger) continue;
        pointerPosition_ = touch.position;
        if (isOver(touch)) primary_.reset(), wentUp_ = true;
    }
}

// What a finger carries, such as a card, it keeps however long it stops.
bool Input::Hold::isBusy() const {
    if (dragging && drag && !handles<ScrollHandler>(*drag.get())) return true;
    // Someone scrolling a list or holding a button counts as busy for 0.4 seconds after the last
    // real movement.
    return (dragging || click) && rested < kRests;
}

// Whether another finger may begin in the next frame.
bool Input::makeRoom() {
    // All fingers are asked before one is cancelled, so a refusal changes nothing.
    for (const Touch& touch : touches_)
        if (const Hold* hold = findFinger(holds_, touch.finger); hold && hold->isBusy()) return false;
    // A touch that has just begun is left alone, so its press is seen before its cancel; the
    // waiting finger asks again next frame.
    for (Touch& touch : touches_)
        if (touch.phase != Phase::BEGAN && !isOver(touch)) touch.phase = Phase::CANCELED;
    return true;
}

void Input::step(World& world, float dt) {
    if (Vec2 size = screen().size(); size != screenSize_) {
        screenSize_ = size;
        for (Canvas* canvas : screenCanvases(world)) canvas->fitScreen();
    }
    // Taken over whole, so a key pressed from a handler belongs to the next frame.
    keys_ = std::exchange(waitingKeys_, {});
    wasTurned_ = std::exchange(isTurned_, false);
    takeEvents();
    // Works by index and on a copy, so that nothing a handler does can pull the touch away from
    // under route().
    for (std::size_t i = 0; i < touches_.size(); ++i) route(world, Touch(touches_[i]));
    for (Hold& hold : holds_) {
        hold.rested += dt;
        // Trembling is still rest: steps of 4 pixels one way reach 12 from the resting place on
        // the third, and only then does the time start again.
        if (distance(hold.position, hold.restPosition) < kDragBegins) continue;
        hold.restPosition = hold.position;
        hold.rested = 0;
    }
    for (const PointerEvent& event : std::exchange(scrolls_, {}))
        send(handlerAbove<ScrollHandler>(hit(world, event.position)), &ScrollHandler::OnScroll, event);
    // After the routing, because a press of a finger clears the count.
    if (wentDown(Key::BACK)) backWaits_ = kBackWaits;
    if (backWaits_ > 0) goBack(world);
}

// What is still on its way when the key is pressed closes as soon as it can.
void Input::goBack(World& world) {
    --backWaits_;
    // Kept as a Ref because the first notice may already destroy the button.
    const Ref<SceneObject> button = wayBack(world);
    if (!button) return;
    // Cleared before the notices, so one key press closes one thing.
    backWaits_ = 0;
    const Vec2 place = button->rectangle()->worldBounds().center();
    const PointerEvent event{kMouse, place, {}, place, button.get()};
    send(button, &PointerDownHandler::OnPointerDown, event);
    send(button, &PointerUpHandler::OnPointerUp, event);
    send(button, &PointerClickHandler::OnPointerClick, event);
}

// ---- from touches to controls ----

void Input::route(World& world, const Touch& touch) {
    if (touch.phase == Phase::BEGAN) return press(world, touch);
    Hold* hold = findFinger(holds_, touch.finger);
    // A resting finger sends nothing, nor does one without a hold.
    if (!hold || touch.phase == Phase::STATIONARY) return;

    // Must be built before the hold's position moves on, or the delta would be zero.
    PointerEvent event{touch.finger, touch.position, touch.position - hold->position, hold->pressPosition,
                       hold->pressed.get()};
    hold->position = touch.position;
    if (touch.phase != Phase::CANCELED) drag(*hold, event);
    if (isOver(touch)) {
        // The hold leaves the list before the last notices go out, and erasing it invalidates the
        // pointer, hence the copy.
        Hold last = *hold;
        std::erase_if(holds_, [&](const Hold& h) { return h.finger == touch.finger; });
        release(world, last, event, touch.phase == Phase::CANCELED);
    }
}

void Input::press(World& world, const Touch& touch) {
    backWaits_ = 0;  // he has gone on meanwhile
    SceneObject* object = hit(world, touch.position);
    // Touching a gliding list grabs it at once: the hold starts as a drag without the usual
    // distance, and no button beneath gets an up or a click.
    if (SceneObject* list = glidingListAbove(object)) {
        // Setting both times makes a quick tap that follows in the same place count as repeated,
        // and a button with once ignores those.
        tappedAt_ = lastTapAt_ = world.unscaledTime();  // who taps twice stops it, and buys nothing
        tapPlace_ = touch.position;
        holds_.push_back({touch.finger, touch.position, touch.position, object, {}, {}, list, true, touch.position});
        return send(list, &DragHandler::OnBeginDrag, {touch.finger, touch.position, {}, touch.position, object, list});
    }
    SceneObject* aimed = aimedAt(world, touch.position, object);
    SceneObject* down = handlerAbove<PointerDownHandler>(aimed);
    // Up and click belong to the aimed button, but the drag to what really lies under the finger,
    // so a near miss does not take scrolling away from a list.
    holds_.push_back({touch.finger, touch.position, touch.position, object, handlerAbove<PointerUpHandler>(aimed),
                      handlerAbove<PointerClickHandler>(aimed), handlerAbove<DragHandler>(object), false,
                      touch.position});
    send(down, &PointerDownHandler::OnPointerDown, {touch.finger, touch.position, {}, touch.position, object});
}

void Input::drag(Hold& hold, const PointerEvent& event) {
    if (!hold.drag) return;
    PointerEvent dragging = event;
    dragging.dragged = hold.drag.get();
    if (!hold.dragging) {
        // Measured from the press, so a slow pull adds up over several frames.
        if (distance(event.position, event.pressPosition) < kDragBegins) return;
        hold.dragging = true;
        // A drag takes the click away, unless the same object wants both.
        if (!(hold.click == hold.drag)) hold.click.reset();
        if (!(hold.up == hold.drag)) {
            // The button is let go now, since the finger may stay down long after; clearing the
            // Ref keeps release() from sending a second up.
            send(hold.up, &PointerUpHandler::OnPointerUp, event);
            hold.up.reset();
        }
        send(hold.drag, &DragHandler::OnBeginDrag, dragging);
    }
    // Follows OnBeginDrag within the same frame, with that frame's movement alone: after two moves
    // of 6 pixels the drag begins at 12 and reports 6.
    if (event.delta != Vec2{}) send(hold.drag, &DragHandler::OnDrag, dragging);
}

void Input::release(World& world, Hold& hold, const PointerEvent& event, bool canceled) {
    // With nothing under a cancelled touch there is no drop, but the end of the drag and the up
    // still go out.
    SceneObject* under = canceled ? nullptr : hit(world, event.position);
    if (hold.dragging) {
        PointerEvent dragging = event;
        dragging.dragged = hold.drag.get();
        // The target hears of the drop before the dragged object hears that the drag is over.
        send(handlerAbove<DropHandler>(under), &DropHandler::OnDrop, dragging);
        send(hold.drag, &DragHandler::OnEndDrag, dragging);
    }
    send(hold.up, &PointerUpHandler::OnPointerUp, event);
    if (canceled || !hold.click) return;
    // Aims again where the finger lifts, with the same allowance for small buttons; the click
    // counts only if it leads to the object chosen at the press.
    if (handlerAbove<PointerClickHandler>(aimedAt(world, event.position, under)) == hold.click.get())
        click(world, hold, event);
}

void Input::click(World& world, const Hold& hold, PointerEvent event) {
    const double now = world.unscaledTime();
    // Taps in one place at 0, 0.4, 0.8 and 1.2 seconds: the second and third are repeated, while
    // the fourth is over a second from the first and counts afresh.
    event.isRepeated =
        now - lastTapAt_ < kQuickTap && now - tappedAt_ < kManyTaps && distance(event.position, tapPlace_) < kThumb;
    lastTapAt_ = now;
    // Only a fresh tap moves the start of the series and its place; lastTapAt_ moves with each
    // one.
    if (!event.isRepeated) tappedAt_ = now, tapPlace_ = event.position;
    send(hold.click, &PointerClickHandler::OnPointerClick, event);
}

}  // namespace engine
