#pragma once
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <string>
#include <string_view>
#include <type_traits>

namespace engine {

// std::from_chars, also where the C++ library reads only whole numbers.
template <class T>
std::from_chars_result fromChars(const char* first, const char* last, T& value) {
    if constexpr (requires { std::from_chars(first, last, value); }) {
        return std::from_chars(first, last, value);
    } else {
        // strtof also takes blanks, hexadecimal numbers and words, and wants an end.
        const std::string_view text(first, static_cast<std::size_t>(last - first));
        const std::string digits(text.substr(0, text.find_first_not_of("+-.eE0123456789")));
        if (digits.empty() || digits[0] == '+') return {first, std::errc::invalid_argument};
        char* read = nullptr;
        value =
            static_cast<T>(sizeof(T) == 4 ? std::strtof(digits.c_str(), &read) : std::strtod(digits.c_str(), &read));
        if (read == digits.c_str()) return {first, std::errc::invalid_argument};
        if (std::abs(value) > std::numeric_limits<T>::max()) return {first, std::errc::result_out_of_range};
        return {first + (read - digits.c_str()), std::errc()};
    }
}

}  // namespace engine
