/*
 * Keeps a map from class names to their tables, entered by static Registration objects. A table is
 * filled in on the first find() of its class, and extend() in turn finds the base, so a chain of
 * bases is described from within.
 */
#include "engine/scene/ComponentTable.h"

#include <map>

namespace engine {

namespace {
struct Known {
    ComponentClass entries;
    void (*describe)(ComponentClass&);  // null once it has been called
};
// A local static exists from the first call on, in whatever order the .cpp files register their
// classes.
std::map<std::string_view, Known>& classes() {
    static std::map<std::string_view, Known> all;
    return all;
}
}  // namespace

ComponentClass::Registration::Registration(std::string_view name, Component& (*make)(SceneObject&),
                                           void (*describe)(ComponentClass&)) {
    ComponentClass entries;
    entries.name = name;
    entries.make = make;
    classes()[name] = {std::move(entries), describe};
}

const ComponentClass* ComponentClass::find(std::string_view name) {
    auto found = classes().find(name);
    if (found == classes().end()) return nullptr;
    Known& known = found->second;
    // Not before it is needed: the base of a class may be registered after it.
    if (auto describe = std::exchange(known.describe, nullptr)) describe(known.entries);
    return &known.entries;
}

void ComponentClass::extend(std::string_view base) {
    const ComponentClass* above = find(base);
    if (!above) throw std::runtime_error(join(name, " extends ", base, ", which has no table"));
    // findNamed returns the first match, so an entry made before EXTENDS wins over one of the same
    // name from the base.
    auto append = [](auto& to, const auto& from) { to.insert(to.end(), from.begin(), from.end()); };
    append(values, above->values);
    append(attributes, above->attributes);
    append(children, above->children);
    append(handlers, above->handlers);
    append(events, above->events);
}

}  // namespace engine
