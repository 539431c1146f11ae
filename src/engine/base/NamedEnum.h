/*
 * Builds an enumeration and the table of its names from one list, at compile time. The macro also
 * declares an enumMembers overload, by which the templates get from the enumeration's type to that
 * table. A member's value is its index there, so members must take no values of their own.
 */
#pragma once
// Enumerations that know the names of their members.
//
//   NAMED_ENUM(SOLDIER_TYPE, GROUND, AIR, TOWER)
//
// declares an int32 enumeration counted from 0. enumName(SOLDIER_TYPE::AIR) is "AIR"; enumFromText<SOLDIER_TYPE>
// reads a name or a number and refuses everything that is no member.
#include <array>
#include <charconv>
#include <cstdint>
#include <optional>
#include <string_view>
#include <type_traits>

namespace engine {

namespace detail {
constexpr std::string_view trimmed(std::string_view s) {
    while (!s.empty() && (s.front() == ' ' || s.front() == '\n' || s.front() == '\t')) s.remove_prefix(1);
    while (!s.empty() && (s.back() == ' ' || s.back() == '\n' || s.back() == '\t')) s.remove_suffix(1);
    return s;
}
// The views point into the given text, which must outlive them; the macro passes a string literal.
// "GROUND, AIR" gives "GROUND" and, once trimmed, "AIR".
template <std::size_t N>
constexpr std::array<std::string_view, N> splitNames(std::string_view list) {
    std::array<std::string_view, N> names;
    for (std::size_t i = 0; i < N; ++i) {
        std::size_t comma = list.find(',');
        names[i] = trimmed(list.substr(0, comma));
        // After the last name there is no comma, and npos + 1 would wrap to 0 and keep the old
        // list.
        list = comma == std::string_view::npos ? std::string_view() : list.substr(comma + 1);
    }
    return names;
}
}  // namespace detail

// enumMembers is found through the namespace of the enumeration, so NAMED_ENUM belongs at
// namespace scope, not inside a class.
template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E e) {
    enumMembers(e);
};

template <NamedEnum E>
inline constexpr auto& enumNames = decltype(enumMembers(E{}))::names;

template <NamedEnum E>
inline constexpr int enumCount = static_cast<int>(enumNames<E>.size());

template <NamedEnum E>
constexpr bool enumHas(int value) {
    return value >= 0 && value < enumCount<E>;
}

template <NamedEnum E>
constexpr std::string_view enumName(E e) {
    int value = static_cast<int>(e);
    // A value cast from outside the range gives an empty text instead of reading past the table.
    return enumHas<E>(value) ? enumNames<E>[value] : std::string_view();
}

template <NamedEnum E>
std::optional<E> enumFromText(std::string_view text) {
    // Names are compared first and exactly, so case and blanks count. With three members "1" then
    // reads as the second, while "3", "-1" and "1x" are refused.
    for (int i = 0; i < enumCount<E>; ++i)
        if (enumNames<E>[i] == text) return static_cast<E>(i);
    int value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size() || !enumHas<E>(value)) return std::nullopt;
    return static_cast<E>(value);
}

}  // namespace engine

// The inner enumeration repeats the list so that its last entry equals the number of members:
// after GROUND, AIR, TOWER it is 3. The struct keeps these second names out of the surrounding
// scope.
#define NAMED_ENUM(Name, ...)                                                                       \
    enum class Name : std::int32_t { __VA_ARGS__ };                                                 \
    struct Name##_MEMBERS {                                                                         \
        enum Counter { __VA_ARGS__, COUNT_OF_MEMBERS };                                             \
        static constexpr auto names = ::engine::detail::splitNames<COUNT_OF_MEMBERS>(#__VA_ARGS__); \
    };                                                                                              \
    constexpr Name##_MEMBERS enumMembers(Name) { return {}; }
