/*
 * Builds scene objects from XML in two passes. element() repeats an element and passes each copy
 * to use(), which goes on in another file, or to make(), which creates the object, its components
 * and its attributes and then its children. bind() comes after that and ties fields and events to
 * objects. Both passes share nodes_, in tree order: the descendants of node n are those from n + 1
 * up to its `end`. Problems are collected, not thrown, so one run can report several.
 */
#include "engine/templates/TreeBuilder.h"

#include <algorithm>

#include "engine/controls/Image.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/World.h"
#include "engine/templates/Elements.h"

namespace engine {

namespace {
constexpr int kMostUses = 16;  // files inside files: more is a file that uses itself

template <class Attributes>
auto findAttribute(Attributes& attributes, std::string_view name) -> decltype(attributes.data()) {
    for (auto& a : attributes)
        if (a.name == name) return &a;
    return nullptr;
}
}  // namespace

// The value of an attribute, which is then done with.
template <class T>
T TreeBuilder::read(Attributes& attributes, std::string_view name, T otherwise) {
    Attribute* found = findAttribute(attributes, name);
    if (!found || found->used) return otherwise;
    // Marked even if the value can't be read, or make() would report the same attribute a second
    // time as not understood.
    found->used = true;
    T value{};
    if (readValue(found->value, value)) return value;
    problem(found->source, found->offset, "cannot read ", name, "=\"", found->value, "\"");
    return otherwise;
}

// -1 stands for no node above. The parent object isn't in nodes_, so "..", and the search for
// handlers, end at the root of what is built here.
SceneObject* TreeBuilder::build(const TemplateSource& source, pugi::xml_node xml, SceneObject* parent) {
    return element(source, xml, parent, -1, {}, {});
}

// One element with all it holds, as often as it is repeated; answers the first copy.
SceneObject* TreeBuilder::element(const TemplateSource& source, pugi::xml_node xml, SceneObject* parent, int above,
                                  const Attributes& overrides, Copy copy) {
    Attributes own;
    for (pugi::xml_attribute a : xml.attributes()) own.push_back({a.name(), a.value(), &source, xml.offset_debug()});
    // Without repeat it is -1: one copy, which keeps the number and shift it was given, so {i}
    // also works deep inside a repeated element. With repeat="5" step="140 0" the copies are moved
    // by 0, 140, 280, 420 and 560.
    int times = read(own, "repeat", -1);
    Vec3 step = read(own, "step", Vec3());
    // Repeat and step belong to this element alone. Left in, they would be passed on by use() to
    // the root of the other file.
    std::erase_if(own, [](const Attribute& a) { return a.used; });

    SceneObject* first = nullptr;
    for (int i = 0; i < std::abs(times); ++i) {
        Copy which = times < 0 ? copy : Copy{i, copy.shift + step * static_cast<float>(i)};
        Attributes attributes = own;
        for (Attribute& a : attributes)
            if (which.number >= 0) a.value = replaceAll(a.value, "{i}", text(which.number));
        // The attributes of a use element win over those of the root it brings in. They keep their
        // own source and offset, so a problem is reported where they were written, and {i} in them
        // has been replaced already.
        for (const Attribute& o : overrides) {
            if (Attribute* replaced = findAttribute(attributes, o.name))
                *replaced = o;
            else
                attributes.push_back(o);
        }
        auto build = std::string_view(xml.name()) == "use" ? &TreeBuilder::use : &TreeBuilder::make;
        SceneObject* made = (this->*build)(xml, source, parent, above, std::move(attributes), which);
        if (!first) first = made;
    }
    return first;
}

SceneObject* TreeBuilder::use(pugi::xml_node xml, const TemplateSource& source, SceneObject* parent, int above,
                              Attributes attributes, Copy copy) {
    std::string file = read(attributes, "file", std::string());
    // The file name has done its work and must not reach the inner root as an attribute.
    std::erase_if(attributes, [](const Attribute& a) { return a.used; });
    auto inner = TemplateSource::of(world_, "layouts/" + file);
    if (!inner || uses_ >= kMostUses) {
        problem(&source, xml.offset_debug(), inner ? "uses itself: " : "there is no ", "layouts/", file);
        return nullptr;
    }
    // Counts files that are open inside each other, not all uses: any number may follow one
    // another, but the seventeenth level is refused.
    ++uses_;
    SceneObject* made = element(*inner, inner->root(), parent, above, attributes, copy);
    --uses_;
    return made;
}

SceneObject* TreeBuilder::make(pugi::xml_node xml, const TemplateSource& source, SceneObject* parent, int above,
                               Attributes attributes, Copy copy) {
    const Element* kind = Element::find(xml.name());
    if (!kind) {
        problem(&source, xml.offset_debug(), "there is no element <", xml.name(), ">");
        return nullptr;
    }
    // The name falls back to the id and then to the element's own name.
    std::string id = read(attributes, "id", std::string());
    SceneObject& object = world_.create(read(attributes, "name", id.empty() ? std::string(xml.name()) : id), parent);
    object.setTag(read(attributes, "tag", std::string()));
    if (std::string layer = read(attributes, "layer", std::string()); !layer.empty())
        object.setLayer(layerNamed(layer));
    object.setActive(read(attributes, "active", true));  // before there are components that would be told
    // Below an object with a rectangle even a plain element gets one. This comes before the
    // components and before setPlace(), which asks for it.
    if (kind->place == Element::Place::CANVAS || (parent && parent->rectangle())) Rectangle::of(object);

    Node node{&object, id, above, 0, &source, xml.offset_debug(), 0, {}, 0, {}};
    if (above >= 0) node.depth = nodes_[static_cast<std::size_t>(above)].depth + 1;
    for (std::string_view component : kind->components) addPart(node, component);
    if (findAttribute(attributes, "layout")) addPart(node, "LayoutGroup");
    // Parts up to here come from the element itself, later ones from class. The set- attributes
    // only look at the later ones.
    node.ownParts = node.parts.size();
    for (const std::string& component : split(read(attributes, "class", std::string()), ' '))
        if (!component.empty()) addPart(node, component);

    // A control without a picture of its own is a clear area that takes touches.
    if (auto area = object.component<Image>(); area && std::string_view(xml.name()) != "image")
        if (!findAttribute(attributes, "sprite") && !findAttribute(attributes, "color")) area->setAlpha(0);

    // Components are asked before setPlace(), so a name both know goes to the component: the size
    // of a sprite element is taken by its SpriteRenderer. References and events wait for bind(),
    // when their targets exist.
    for (Attribute& a : attributes) {
        if (a.used) continue;
        if (a.name.starts_with("ref-") || a.name.starts_with("on-"))
            node.later.push_back(a), a.used = true;
        else
            a.used = setAttribute(node, a);
        // Taken after each attribute, so that a missing file is reported at the place that asked
        // for it.
        for (const std::string& path : takeMissingAssets())
            missingAssets_.push_back(join(a.source->place(a.offset), ": there is no ", path));
    }
    // After the attributes, because the natural size of an image needs its sprite.
    setPlace(object, attributes, copy.shift);
    for (const Attribute& a : attributes)
        if (!a.used)
            problem(a.source, a.offset, "<", xml.name(), "> does not understand ", a.name, "=\"", a.value, "\"");

    // The children add to nodes_ and may move it in memory, so this node is reached by number from
    // here on. It goes in before them, which keeps a parent ahead of all it holds.
    std::size_t number = nodes_.size();
    nodes_.push_back(std::move(node));
    for (pugi::xml_node inner : xml.children()) {
        if (inner.type() != pugi::node_element) continue;
        // The children get the number for {i} but no shift, as they already move with their
        // parent.
        element(source, inner, &object, static_cast<int>(number), {}, {copy.number, {}});
    }
    nodes_[number].end = nodes_.size();
    return &object;
}

void TreeBuilder::addPart(Node& node, std::string_view className) {
    const ComponentClass* table = ComponentClass::find(className);
    if (table && table->make)
        node.parts.push_back({&table->make(*node.object), table});
    else
        problem(node.source, node.offset, "there is no class ", className);
}

void TreeBuilder::setPlace(SceneObject& object, Attributes& attributes, Vec3 shift) {
    object.setLocalEulerAngles({0, 0, read(attributes, "angle", 0.0f)});
    if (Attribute* scale = findAttribute(attributes, "scale"); scale && !scale->used) {
        float all = 1;  // one number holds for all axes
        if (readValue(scale->value, all))
            object.setLocalScale(all), scale->used = true;
        else
            object.setLocalScale(read(attributes, "scale", Vec3(1, 1, 1)));
        // Two numbers leave z at 0, which becomes 1: "2 3" ends as (2, 3, 1).
        if (object.localScale().z == 0) object.setLocalScale({object.localScale().x, object.localScale().y, 1});
    }
    Vec3 at = read(attributes, "at", Vec3()) + shift;
    object.setLocalPosition(at);
    if (Rectangle* rectangle = object.rectangle()) {
        rectangle->setAnchor(read(attributes, "anchor", rectangle->anchor()));
        rectangle->setPivot(read(attributes, "pivot", rectangle->pivot()));
        // The natural size goes first, so it is what remains without a size attribute; fillsHeight
        // then replaces only the height. The parent's height is known by now, because a parent is
        // placed before its children are made.
        if (auto image = object.component<Image>(); image && image->sprite) image->setNativeSize();
        Vec2 size = read(attributes, "size", rectangle->size());
        rectangle->fillsHeight = read(attributes, "fillsHeight", false);
        if (const SceneObject* above = object.parent(); rectangle->fillsHeight && above && above->rectangle())
            size.y = above->rectangle()->size().y;
        rectangle->setSize(size);
        rectangle->setAnchoredPosition(at.xy());
    }
}

// An attribute goes to the first component that understands it, a field to all that have it.
bool TreeBuilder::setAttribute(Node& node, const Attribute& attribute) {
    if (attribute.name.starts_with("set-")) {
        bool set = false;
        // All classes with the field get the value, and one that accepts it is enough for the
        // attribute to count as understood.
        for (std::size_t i = node.ownParts; i < node.parts.size(); ++i)
            if (const auto* field = findNamed(node.parts[i].table->values, attribute.name.substr(4)))
                set |= field->set(*node.parts[i].component, attribute.value);
        return set;
    }
    // The first component that knows the name decides. If it refuses the value, no other is asked
    // and the attribute is reported.
    for (const Part& part : node.parts)
        if (const auto* known = findNamed(part.table->attributes, attribute.name))
            return known->set(*part.component, attribute.value);
    return false;
}

// ---- fields and events ----

void TreeBuilder::bind() {
    // A ref- attribute is used up by the field it names, in bindChild(). One that names no field
    // of any component here would go unnoticed, so it is reported below.
    for (std::size_t n = 0; n < nodes_.size(); ++n) {
        for (Part& part : nodes_[n].parts)
            for (const ComponentClass::Child& child : part.table->children) bindChild(n, part, child);
        for (const Attribute& a : nodes_[n].later) {
            if (a.name.starts_with("on-"))
                bindEvent(n, a);
            else if (std::ranges::none_of(nodes_[n].parts, [&](const Part& part) {
                         return findNamed(part.table->children, a.name.substr(4));
                     }))
                problem(a.source, a.offset, "no class here has a field ", a.name.substr(4), " for an object");
        }
    }
}

void TreeBuilder::bindChild(std::size_t n, Part& part, const ComponentClass::Child& child) {
    const Node& node = nodes_[n];
    std::vector<SceneObject*> found;
    // A ref- attribute replaces the search by name altogether. It may hold several paths with
    // spaces between, for a list.
    auto reference = std::ranges::find(node.later, "ref-" + std::string(child.name), &Attribute::name);
    if (reference == node.later.end()) {
        found = nearest(n, child.name, child.many);
    } else {
        for (const std::string& path : split(reference->value, ' '))
            if (SceneObject* object = follow(n, path)) found.push_back(object);
    }
    if (found.empty()) {
        // An optional field that finds nothing stays as it is, unless a reference was written for
        // it.
        if (child.required || reference != node.later.end())
            problem(node.source, node.offset, part.table->name, " needs ", child.name);
    } else if (!child.bind(*part.component, found)) {
        problem(node.source, node.offset, part.table->name, "::", child.name, " finds ", found.size(),
                found.size() == 1 ? " object" : " objects", " of that name, not with what it takes");
    }
}

std::vector<SceneObject*> TreeBuilder::nearest(std::size_t n, std::string_view id, bool all) const {
    std::vector<SceneObject*> found;
    int depth = 0;
    for (std::size_t i = n + 1; i < nodes_[n].end; ++i) {
        if (nodes_[i].id != id) continue;
        // A match on a higher level throws away what was found so far. With matches at depths 3,
        // 2, 2 and 3 the first is dropped, the second taken, the third added only for a list, and
        // the last ignored.
        if (found.empty() || nodes_[i].depth < depth) {
            found = {nodes_[i].object};
            depth = nodes_[i].depth;
        } else if (all && nodes_[i].depth == depth) {
            found.push_back(nodes_[i].object);
        }
    }
    return found;
}

SceneObject* TreeBuilder::follow(std::size_t n, std::string_view path) const {
    for (const std::string& step : split(path, '/')) {
        if (step == ".") continue;
        if (step == "..") {
            if (nodes_[n].parent < 0) return nullptr;
            n = static_cast<std::size_t>(nodes_[n].parent);
            continue;
        }
        // Each step looks only at direct children, unlike nearest(). A child's `end` is the index
        // of the next child, or the node's own `end` after the last: "../Icon" goes to the node
        // above and then to its child Icon.
        std::size_t i = n + 1;
        while (i < nodes_[n].end && nodes_[i].id != step) i = nodes_[i].end;  // from one child to the next
        if (i >= nodes_[n].end) return nullptr;
        n = i;
    }
    return nodes_[n].object;
}

// on-click="OnSelect(2)"
void TreeBuilder::bindEvent(std::size_t n, const Attribute& event) {
    std::string_view call = event.value, name = trim(call.substr(0, call.find('(')));
    std::vector<std::string> arguments;
    // "OnSelect(2, 3)" gives the arguments "2" and "3"; "OnSelect" and "OnSelect()" give none.
    if (std::size_t open = call.find('('), close = call.rfind(')');
        open != call.npos && close > open + 1 && close != call.npos)
        for (const std::string& argument : split(call.substr(open + 1, close - open - 1), ','))
            arguments.emplace_back(trim(argument));

    const Part* source = nullptr;
    const ComponentClass::Event* notice = nullptr;
    // The loop runs to the end, so if several components have the event the last one is used, and
    // a class of the game comes after the element's own.
    for (const Part& part : nodes_[n].parts)
        if (const auto* known = findNamed(part.table->events, event.name.substr(3))) source = &part, notice = known;
    if (!notice) return problem(event.source, event.offset, "there is no event ", event.name);

    // From the node itself upwards until the parent is -1, which is why the index is signed. The
    // first handler of that name settles it: with other parameters it is a problem, and the search
    // doesn't go on above.
    for (int i = static_cast<int>(n); i >= 0; i = nodes_[static_cast<std::size_t>(i)].parent) {
        for (const Part& part : nodes_[static_cast<std::size_t>(i)].parts) {
            const auto* handler = findNamed(part.table->handlers, name);
            if (!handler) continue;
            auto bound = handler->bind(*part.component, arguments);
            if (!bound)
                return problem(event.source, event.offset, part.table->name, "::", call, " has other parameters");
            return notice->subscribe(*source->component, *part.component, std::move(bound));
        }
    }
    problem(event.source, event.offset, "nobody here or above has the handler ", name);
}

}  // namespace engine
