/*
 * Builds the list of quads for one frame. paintWorld walks the object tree from the roots, gathers
 * what can be seen, sorts it from back to front and lets each entry add its quads through show.
 * Two painters share the list: one looks through the camera, the other takes its units as screen
 * pixels. The debug lines come last and so lie over everything.
 */
#include "engine/scene/Drawable.h"

#include <algorithm>
#include <optional>

#include "engine/base/Faults.h"
#include "engine/scene/Camera.h"
#include "engine/scene/DebugLines.h"
#include "engine/scene/Glyphs.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/TexturePages.h"
#include "engine/scene/World.h"

namespace engine {

namespace {
struct Entry {
    bool onScreen;
    int order;
    float z;
    const Drawable* drawable;
};

// What lies on the screen, and what the camera sees of the world; without a camera, nothing.
void collect(const SceneObject& object, const std::optional<Rect>& seen, std::vector<Entry>& found) {
    if (!object.isActiveSelf()) return;
    const Drawable* look = object.drawable();
    if (look && look->isEnabled()) {
        const bool onScreen = look->isOnScreen();
        if (onScreen || (seen && look->reaches(*seen)))
            found.push_back({onScreen, look->sortingOrder, object.position().z, look});
        // The walk ends here also when the canvas itself was left out; going on would paint its
        // children a second time.
        if (look->paintsChildren()) return;
    }
    for (int i = 0; i < object.childCount(); ++i) collect(*object.child(i), seen, found);
}
}  // namespace

Affine Painter::place(const SceneObject& object) const {
    // Applied from right to left: scale to the object's units, place in the world, then the view.
    // At 0.01 units a pixel, a picture 200 pixels wide measures 2 units.
    return view * object.transform() * Affine{unitsPerPixel, 0, 0, unitsPerPixel, 0, 0};
}

void Drawable::show(const Painter& painter) const {
    painter.list.setFill(fillColor, fillPhase);
    guarded([&] { paint(painter); }, "painting ", object().name());
    // The list keeps its blend, so a glowing drawable would pass it on to the next. The fill needs
    // no such reset, as each show sets its own.
    painter.list.setBlend(Blend::NORMAL);
}

void paintWorld(World& world, DrawList& list) {
    World::Use use(world);
    const Screen& display = screen();
    list.clear(display.visible());
    // May release pages, so it must run before the first quad of the frame refers to one.
    glyphs::trim();

    const Camera* camera = Camera::main();
    Painter field{list, camera ? camera->view() : Affine{}, 1 / kPixelsPerUnit, 1};
    Painter glass{list, Affine{}, 1, 1};
    std::optional<Rect> seen;
    if (camera) {
        Vec2 corner = camera->screenToWorld(display.visible().min).xy();
        seen = {corner, corner};
        seen->include(camera->screenToWorld(display.visible().max).xy());
    }

    std::vector<Entry> entries;
    for (const SceneObject* root : world.roots()) collect(*root, seen, entries);
    std::stable_sort(entries.begin(), entries.end(), [](const Entry& a, const Entry& b) {
        if (a.onScreen != b.onScreen) return b.onScreen;
        // With equal order, z 5 is painted before z 2, which then covers it. The stable sort
        // leaves full ties in tree order.
        return a.order != b.order ? a.order < b.order : a.z > b.z;
    });
    // A reference into the shared pages: it stays 0 unless the cover is among the entries, and
    // otherwise counts the vertices painted before it.
    std::size_t& covered = texturePages().coveredVertices = 0;
    for (const Entry& e : entries) {
        if (e.drawable == texturePages().cover) covered = list.vertices().size();
        e.drawable->show(e.onScreen ? glass : field);
    }
    // The last drawable's fill would still colour the lines. Their ends go through the view first,
    // so that the width of 2 is in screen pixels at any zoom.
    list.setFill({}, 0);
    for (const auto& line : world.system<DebugLines>().lines())
        list.line(field.view.apply(line.from), field.view.apply(line.to), 2, line.color);
}

}  // namespace engine
