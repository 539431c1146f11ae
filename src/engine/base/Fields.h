#pragma once
// A record lists its fields once:
//
//   struct Sticker {
//       int SetID = 0;
//       std::string AnimNameID;
//       FIELDS(SetID, AnimNameID)
//   };
//
// Saved files, JSON, comparison and hashes are visitors of that list. A record that extends another one names it
// first: FIELDS_AFTER(SaveGame, PlayerName, Level).
#include <cstdint>
#include <string_view>
#include <type_traits>

#define ENGINE_PARENS ()
// Enough rounds for 100 fields.
#define ENGINE_EXPAND(...) \
    ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(__VA_ARGS__))))))
#define ENGINE_EXPAND3(...) ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(__VA_ARGS__))))
#define ENGINE_EXPAND2(...) ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(__VA_ARGS__))))
#define ENGINE_EXPAND1(...) __VA_ARGS__
#define ENGINE_EACH(macro, ...) __VA_OPT__(ENGINE_EXPAND(ENGINE_EACH_STEP(macro, __VA_ARGS__)))
#define ENGINE_EACH_STEP(macro, a, ...) macro(a) __VA_OPT__(ENGINE_EACH_AGAIN ENGINE_PARENS(macro, __VA_ARGS__))
#define ENGINE_EACH_AGAIN() ENGINE_EACH_STEP
#define ENGINE_VISIT(field) visit(std::string_view(#field), self.field);

#define FIELDS(...)                                               \
    template <class Self, class Visit>                            \
    static constexpr void visitFields(Self& self, Visit& visit) { \
        ENGINE_EACH(ENGINE_VISIT, __VA_ARGS__)                    \
    }
#define FIELDS_AFTER(Base, ...)                                                   \
    template <class Self, class Visit>                                            \
    static constexpr void visitFields(Self& self, Visit& visit) {                 \
        using Part = std::conditional_t<std::is_const_v<Self>, const Base, Base>; \
        Base::visitFields(static_cast<Part&>(self), visit);                       \
        ENGINE_EACH(ENGINE_VISIT, __VA_ARGS__)                                    \
    }

namespace engine {

namespace detail {
struct AnyVisit {
    template <class T>
    void operator()(std::string_view, T&) {}
};
}  // namespace detail

template <class T>
concept Record = requires(T& record, detail::AnyVisit& visit) {
    T::visitFields(record, visit);
};

// The name of a class as it is written in the code, without its namespaces. Saved files carry it.
template <class T>
constexpr std::string_view className() {
    std::string_view name = __PRETTY_FUNCTION__;
    name.remove_prefix(name.find("T = ") + 4);
    name = name.substr(0, name.find_first_of(";]"));
    std::size_t at = name.rfind("::");
    return at == std::string_view::npos ? name : name.substr(at + 2);
}

}  // namespace engine
