/*
 * Paints a tree of controls depth first, parents beneath their children, and lists the screen's
 * canvases in painting order. Alpha travels down in a Painter passed by value, while clip windows
 * sit on a stack in the list all those copies share, so each push needs its pop. A canvas on the
 * screen follows the screen's size; one in the world keeps its own.
 */
#include "engine/controls/Canvas.h"

#include <algorithm>

#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Input.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Screen.h"
#include "engine/scene/World.h"

namespace engine {

void Canvas::created() {
    world().system<Input>();  // it also keeps canvases at the size of the screen
    fitScreen();
}

void Canvas::activated(bool active) {
    // An inactive canvas is left out of screenCanvases and so misses changes of size; it catches
    // up here.
    if (active) fitScreen();
}

void Canvas::fitScreen() {
    Rectangle& rectangle = Rectangle::of(object());
    if (inWorld) return;
    Vec2 size = screen().size();
    // Placed by its middle: a screen of 720 by 1280 puts it at (360, 640).
    object().setPosition({size * 0.5f, object().position().z});
    rectangle.setSize(size);
}

Rect Canvas::worldBounds() const { return object().rectangle() ? object().rectangle()->worldBounds() : Rect{}; }

namespace {
void paintTree(const SceneObject& object, Painter painter) {
    const Rectangle* rectangle = object.rectangle();
    if (!object.isActive() || (rectangle && rectangle->isParked())) return;
    // The painter is this call's own copy, so siblings keep their alpha. A group of 0.5 inside
    // another of 0.5 paints at 0.25.
    if (rectangle && rectangle->group) painter.alpha *= rectangle->group->alpha();
    if (painter.alpha <= 0) return;

    const Drawable* look = object.drawable();
    if (look && look->isEnabled()) {
        // Only the object's own look is skipped outside the clip window; its children may lie
        // elsewhere and are still visited.
        if (boundsOf(look->worldBounds(), painter.view).overlaps(painter.list.clip())) look->show(painter);
        if (look->paintsChildren()) return;
    }
    bool clips = rectangle && rectangle->clips;
    if (clips) {
        Rect window = boundsOf(rectangle->worldBounds(), painter.view);
        // A list that ends with the screen goes on below it, where a phone has its home bar.
        if (window.min.y <= 0) window.min.y = std::min(window.min.y, screen().visible().min.y);
        window = window.cut(painter.list.clip());
        // Leaves before the push, so no pop is due.
        if (window.empty()) return;
        painter.list.pushClip(window, rectangle->fadeBelow, rectangle->fadeAbove);
    }
    for (int i = 0; i < object.childCount(); ++i) paintTree(*object.child(i), painter);
    if (clips) painter.list.popClip();
}

void collect(const std::vector<SceneObject*>& roots, std::vector<Canvas*>& found) {
    // The search ends at a canvas, since that one paints what is below it. The unchecked cast
    // relies on isOnScreen() being true for canvases alone.
    auto search = [&](auto& self, SceneObject& object) -> void {
        if (!object.isActive()) return;
        if (object.drawable() && object.drawable()->isOnScreen()) {
            if (object.drawable()->isEnabled()) found.push_back(static_cast<Canvas*>(object.drawable()));
            return;
        }
        for (int i = 0; i < object.childCount(); ++i) self(self, *object.child(i));
    };
    for (SceneObject* root : roots) search(search, *root);
}
}  // namespace

void Canvas::paint(const Painter& painter) const {
    Painter inside = painter;
    inside.unitsPerPixel = 1;
    // The walk begins at the children, so the canvas's own group has to be counted here.
    if (const Rectangle* own = object().rectangle(); own && own->group) inside.alpha *= own->group->alpha();
    for (int i = 0; i < object().childCount(); ++i) paintTree(*object().child(i), inside);
}

std::vector<Canvas*> screenCanvases(World& world) {
    std::vector<Canvas*> found;
    collect(world.roots(), found);
    // Larger z is farther away and comes first; with equal order and depth, the order of the tree
    // stays.
    std::stable_sort(found.begin(), found.end(), [](const Canvas* a, const Canvas* b) {  // as paintWorld does
        if (a->sortingOrder != b->sortingOrder) return a->sortingOrder < b->sortingOrder;
        return a->object().position().z > b->object().position().z;
    });
    return found;
}

COMPONENT(Canvas) {
    table.attribute("order", &Canvas::sortingOrder);
    table.attribute("inWorld", &Canvas::inWorld);
}

}  // namespace engine
