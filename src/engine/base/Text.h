#pragma once
// Numbers as text and back, always the same whatever the machine's language.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/NamedEnum.h"

namespace engine {

// Whole numbers in decimal; real ones with at most 7 significant digits, "." and no trailing zeros; "True", "False".
void appendText(std::string& out, std::int64_t value);
void appendText(std::string& out, std::uint64_t value);
void appendText(std::string& out, float value);
inline void appendText(std::string& out, double value) { appendText(out, static_cast<float>(value)); }
inline void appendText(std::string& out, bool value) { out += value ? "True" : "False"; }
inline void appendText(std::string& out, std::string_view value) { out += value; }
inline void appendText(std::string& out, const std::string& value) { out += value; }
inline void appendText(std::string& out, const char* value) { out += value; }
inline void appendText(std::string& out, char value) { out += value; }
template <class T>
requires(std::is_integral_v<T> && !std::is_same_v<T, bool> &&
         !std::is_same_v<T, char>) void appendText(std::string& out, T value) {
    if constexpr (std::is_signed_v<T>)
        appendText(out, static_cast<std::int64_t>(value));
    else
        appendText(out, static_cast<std::uint64_t>(value));
}
template <NamedEnum E>
void appendText(std::string& out, E value) {
    out += enumName(value);
}

// The same for who writes many: into a buffer with that much room, up to the end that they answer.
inline constexpr std::size_t kLongestNumber = 24;
char* writeNumber(char* at, std::int64_t value);
char* writeNumber(char* at, float value);

template <class T>
std::string text(const T& value) {
    std::string out;
    appendText(out, value);
    return out;
}

template <class... Parts>
std::string join(const Parts&... parts) {
    std::string out;
    (appendText(out, parts), ...);
    return out;
}

// A sign and blanks around the number are allowed; "1.5" is no whole number, and nothing may follow the number.
std::optional<std::int32_t> parseInt(std::string_view text);
std::optional<float> parseFloat(std::string_view text);
std::optional<bool> parseBool(std::string_view text);  // "True" and "False" in any case

std::vector<std::string> split(std::string_view text, char separator);  // keeps empty fields
std::string replaceAll(std::string_view text, std::string_view from, std::string_view to);
std::string upperCase(std::string_view text);  // ASCII letters
std::string lowerCase(std::string_view text);
bool equalIgnoringCase(std::string_view a, std::string_view b);
std::string_view trim(std::string_view text);

// The next code point; moves the text on. A broken byte reads as U+FFFD.
char32_t nextCodePoint(std::string_view& utf8);

}  // namespace engine
