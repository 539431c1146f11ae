#pragma once
// What templates and layouts (see Template.h) can do with a component class. Each class says it once, in its .cpp:
//
//   COMPONENT(SummonCard) {
//       EXTENDS(VornGameObject);     // takes over the table of a base class
//       NEEDS(EnergyTxt, CostTxt);   // children that must be there
//       TAKES(Glow, IsOnScrollView); // children that may be there, and values for set-IsOnScrollView="true"
//       HANDLES(OnTouch, OnSelect);  // functions for on-click="OnSelect(2)"
//   }
//
// The type of a field says what it takes: a plain pointer or Ref to an object or component is a child, a vector or
// array of them all children of that name, a pointer to something const comes from the resource store, all else is a
// value.
#include <functional>
#include <span>
#include <tuple>

#include "engine/base/Fields.h"
#include "engine/base/Notice.h"
#include "engine/scene/ReadValue.h"
#include "engine/scene/SceneObject.h"

namespace engine {

class ComponentClass {
public:
    struct Value {  // set-Field, or an attribute of the element
        std::string_view name;
        std::function<bool(Component&, std::string_view)> set;  // false: not a value of that kind
    };
    struct Child {
        std::string_view name;
        bool required, many;
        std::function<bool(Component&, std::span<SceneObject* const>)> bind;  // false: one lacks the component
    };
    struct Handler {
        std::string_view name;
        // The call with these arguments, or an empty one when they don't fit.
        std::function<std::function<void()>(Component&, const std::vector<std::string>&)> bind;
    };
    struct Event {
        std::string_view name;
        std::function<void(Component&, Component& owner, std::function<void()>)> subscribe;
    };

    std::string_view name;
    Component& (*make)(SceneObject&) = nullptr;  // null: a base that is never made itself
    std::vector<Value> values, attributes;
    std::vector<Child> children;
    std::vector<Handler> handlers;
    std::vector<Event> events;

    static const ComponentClass* find(std::string_view name);  // null when nobody registered it
    void extend(std::string_view base);

    struct Registration {
        Registration(std::string_view name, Component& (*make)(SceneObject&), void (*describe)(ComponentClass&));
    };
};

template <class Entries>
auto findNamed(const Entries& entries, std::string_view name) -> decltype(&entries[0]) {
    for (const auto& entry : entries)
        if (entry.name == name) return &entry;
    return nullptr;
}

namespace detail {

template <class T>
struct ChildField : std::false_type {};
template <class T>
requires(!std::is_const_v<T>) struct ChildField<T*> : std::true_type {
    static constexpr bool kMany = false;
    static bool bind(T*& field, std::span<SceneObject* const> found) {
        if constexpr (std::is_same_v<T, SceneObject>)
            field = found[0];
        else
            field = found[0]->component<T>();
        return field;
    }
};
template <class T>
struct ChildField<Ref<T>> : std::true_type {
    static constexpr bool kMany = false;
    static bool bind(Ref<T>& field, std::span<SceneObject* const> found) {
        T* target = nullptr;
        bool good = ChildField<T*>::bind(target, found);
        field = Ref<T>(target);
        return good;
    }
};
template <class T>
requires ChildField<T>::value struct ChildField<std::vector<T>> : std::true_type {
    static constexpr bool kMany = true;
    static bool bind(std::vector<T>& field, std::span<SceneObject* const> found) {
        field.assign(found.size(), T());
        bool good = true;
        for (std::size_t i = 0; i < found.size(); ++i) good &= ChildField<T>::bind(field[i], found.subspan(i, 1));
        return good;
    }
};
template <class T, std::size_t N>
requires ChildField<T>::value struct ChildField<std::array<T, N>> : std::true_type {
    static constexpr bool kMany = true;
    static bool bind(std::array<T, N>& field, std::span<SceneObject* const> found) {
        bool good = found.size() == N;
        for (std::size_t i = 0; i < found.size() && i < N; ++i)
            good &= ChildField<T>::bind(field[i], found.subspan(i, 1));
        return good;
    }
};

}  // namespace detail

template <class Class>
class ComponentTable {
public:
    explicit ComponentTable(ComponentClass& entries) : entries_(entries) {}

    template <class Owner, class T>
    void field(std::string_view name, T Owner::*member, bool required) {
        if constexpr (detail::ChildField<T>::value) {
            entries_.children.push_back(
                {name, required, detail::ChildField<T>::kMany, [member](Component& c, auto found) {
                     return detail::ChildField<T>::bind(as<Class>(c).*member, found);
                 }});
        } else {
            entries_.values.push_back({name, [member](Component& c, std::string_view text) {
                                           return readValue(text, as<Class>(c).*member);
                                       }});
        }
    }

    template <class Result, class Owner, class... Args>
    void handler(std::string_view name, Result (Owner::*function)(Args...)) {
        entries_.handlers.push_back(
            {name, [function](Component& c, const std::vector<std::string>& texts) -> std::function<void()> {
                 std::tuple<std::decay_t<Args>...> values;
                 if (texts.size() != sizeof...(Args)) return {};
                 std::size_t i = 0;
                 bool good = std::apply([&](auto&... value) { return (readValue(texts[i++], value) && ...); }, values);
                 if (!good) return {};
                 return [function, values, target = &as<Class>(c)] {
                     std::apply([&](const auto&... value) { (target->*function)(value...); }, values);
                 };
             }});
    }

    // An attribute of the element that carries this component: sprite="plus".
    template <class Owner, class T>
    void attribute(std::string_view name, void (Owner::*set)(T)) {
        attributeFrom<std::decay_t<T>>(name, [set](Class& c, std::decay_t<T> value) { (c.*set)(std::move(value)); });
    }
    template <class Owner, class T>
    requires(!std::is_function_v<T>) void attribute(std::string_view name, T Owner::*member) {
        attributeFrom<T>(name, [member](Class& c, T value) { c.*member = std::move(value); });
    }
    template <class T>
    void attribute(std::string_view name, void (*set)(Class&, T)) {
        attributeFrom<std::decay_t<T>>(name, set);
    }
    // What on-name="…" subscribes to.
    template <class Owner, class... Args>
    void event(std::string_view name, Notice<Args...> Owner::*notice) {
        entries_.events.push_back(
            {name, [notice](Component& c, Component& owner, std::function<void()> call) {
                 (as<Class>(c).*notice).subscribe(owner, [call = std::move(call)](Args...) { call(); });
             }});
    }
    void extends(std::string_view base) { entries_.extend(base); }

private:
    template <class T>
    static T& as(Component& component) {
        return static_cast<T&>(component);
    }
    template <class T, class Set>
    void attributeFrom(std::string_view name, Set set) {
        entries_.attributes.push_back({name, [set](Component& c, std::string_view text) {
                                           T value{};
                                           return readValue(text, value) && (set(as<Class>(c), std::move(value)), true);
                                       }});
    }
    ComponentClass& entries_;
};

template <class Class>
constexpr auto componentMaker() -> Component& (*)(SceneObject&) {
    if constexpr (std::is_default_constructible_v<Class>)
        return [](SceneObject& object) -> Component& { return object.add<Class>(); };
    else
        return nullptr;
}

}  // namespace engine

#define COMPONENT(Class)                                                                   \
    static void describe##Class(::engine::ComponentTable<Class>& table);                   \
    static const ::engine::ComponentClass::Registration registered##Class(                 \
        #Class, ::engine::componentMaker<Class>(), [](::engine::ComponentClass& entries) { \
            ::engine::ComponentTable<Class> table(entries);                                \
            describe##Class(table);                                                        \
        });                                                                                \
    static void describe##Class([[maybe_unused]] ::engine::ComponentTable<Class>& table)

#define ENGINE_TABLE_CLASS ::engine::TableClass<decltype(table)>
#define ENGINE_NEEDS(name) table.field(#name, &ENGINE_TABLE_CLASS::name, true);
#define ENGINE_TAKES(name) table.field(#name, &ENGINE_TABLE_CLASS::name, false);
#define ENGINE_HANDLES(name) table.handler(#name, &ENGINE_TABLE_CLASS::name);
#define EXTENDS(Base) table.extends(#Base)
#define NEEDS(...) ENGINE_EACH(ENGINE_NEEDS, __VA_ARGS__)
#define TAKES(...) ENGINE_EACH(ENGINE_TAKES, __VA_ARGS__)
#define HANDLES(...) ENGINE_EACH(ENGINE_HANDLES, __VA_ARGS__)

namespace engine {
namespace detail {
template <class T>
struct TableClassOf;
template <class Class>
struct TableClassOf<ComponentTable<Class>&> {
    using Type = Class;
};
}  // namespace detail
template <class Table>
using TableClass = typename detail::TableClassOf<Table>::Type;
}  // namespace engine
