/*
 * Holds the two tables by which templates are read: which components an element name stands for,
 * and which attributes those components take. Each Element enters itself in a map by name when it
 * is constructed, and find() looks it up there. The COMPONENT blocks tie attribute names to
 * members, setters or small functions.
 */
#include "engine/templates/Elements.h"

#include <map>

#include "engine/pictures/Figure.h"
#include "engine/pictures/Skeleton.h"
#include "engine/pictures/SpriteRenderer.h"
#include "engine/scene/Camera.h"
#include "engine/scene/ComponentTable.h"

namespace engine {

namespace {
std::map<std::string_view, const Element*>& elements() {
    // Made at the first call, so that an Element constructed in another source file before this
    // one's statics finds a map to enter.
    static std::map<std::string_view, const Element*> all;
    return all;
}

constexpr auto kCanvas = Element::Place::CANVAS;
// The order within a list counts: components are added in it, and an attribute goes to the first
// that understands it, so a button's Image is asked before its Button.
const Element kElements[] = {
    {"object", {}},
    {"scene", {}},
    {"sprite", {"SpriteRenderer"}},
    {"skeleton", {"Skeleton"}},
    {"particles", {"ParticleSystem"}},
    {"box", {"BoxArea"}},
    {"circle", {"CircleArea"}},
    {"camera", {"Camera"}},
    {"canvas", {"Canvas", "CanvasGroup"}, kCanvas},
    {"group", {"CanvasGroup"}, kCanvas},
    {"image", {"Image"}, kCanvas},
    {"text", {"TextControl"}, kCanvas},
    {"input", {"InputField", "TextControl"}, kCanvas},
    {"button", {"Image", "Button"}, kCanvas},
    {"toggle", {"Image", "Toggle"}, kCanvas},
    {"scroll", {"Image", "ScrollView"}, kCanvas},
    {"snap", {"Image", "SnapView"}, kCanvas},
    {"mask", {"Mask"}, kCanvas},
};
}  // namespace

Element::Element(std::string_view name, std::vector<std::string_view> components, Place place)
    : components(std::move(components)), place(place) {
    // The map keeps a view of the name and the address of the element, so both must last as long
    // as anyone looks them up. A later element of the same name replaces the earlier one.
    elements()[name] = this;
}

const Element* Element::find(std::string_view name) {
    auto found = elements().find(name);
    return found == elements().end() ? nullptr : found->second;
}

// ---- what the components of the world understand ----

COMPONENT(SpriteRenderer) {
    table.attribute("sprite", &SpriteRenderer::sprite);
    table.attribute("size", &SpriteRenderer::size);
    table.attribute("beyond", &SpriteRenderer::beyond);
    table.attribute("color", &SpriteRenderer::setColor);
    table.attribute("order", &SpriteRenderer::sortingOrder);
}

COMPONENT(Skeleton) {
    table.attribute(
        "data", +[](Skeleton& skeleton, std::shared_ptr<const Figure> figure) {
            // A figure that could not be had leaves the skeleton as it is.
            if (figure) skeleton.swap(figure->data, figure->look);
        });
    table.attribute("color", &Skeleton::setColor);
    table.attribute("order", &Skeleton::sortingOrder);
    table.attribute(
        "animation", +[](Skeleton& skeleton, std::string name) { skeleton.set(name, true); });
}

COMPONENT(SkeletonFront) { TAKES(from); }
COMPONENT(SkeletonShadow) {}

COMPONENT(BoneFollower) {
    NEEDS(skeleton);
    TAKES(bone, followsAngle);
}

COMPONENT(Camera) { table.attribute("orthographicSize", &Camera::orthographicSize); }

}  // namespace engine
