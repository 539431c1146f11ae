/*
 * Turns numbers into text and back, and offers small helpers for ASCII case, splitting and UTF-8.
 * Floats first try a quick road for ordinary sizes and fall back to std::to_chars. Parsing trims
 * the text, and then the whole rest must be the number.
 */
#include "engine/base/Text.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/base/FromChars.h"

namespace engine {

namespace {
// Seven digits of a number from 0.0001 to below 10,000,000, without the general road's long arithmetic. The product is
// exact: a float has 24 bits, and 5 to the 10th power another 24.
char* writeOrdinary(char* at, float value) {
    constexpr double kPowers[] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9, 1e10};
    double size = std::abs(static_cast<double>(value));
    // Written as a negation so that NaN, which fails every comparison, also goes to the fallback.
    if (!(size >= 1e-4 && size < 9999999)) return nullptr;
    int decimals = 0;
    while (size * kPowers[decimals] < 1e6) ++decimals;
    // The loop above has scaled the number to seven digits before the point; it ends within the
    // table, as 1e-4 reaches 1e6 at the tenth power. 1.5 becomes 1500000 with 6 decimals, then 15
    // with 1.
    auto digits = static_cast<std::uint32_t>(std::nearbyint(size * kPowers[decimals]));
    while (decimals > 0 && digits % 10 == 0) {
        digits /= 10;
        --decimals;
    }
    char buffer[16];
    char* first = buffer + sizeof buffer;
    // Fills the buffer from its end. Running on to i == decimals supplies the zeros that digits
    // lacks: 5 with 2 decimals becomes "0.05".
    for (int i = 0; digits > 0 || i <= decimals; ++i) {
        if (i == decimals && i > 0) *--first = '.';
        *--first = static_cast<char>('0' + digits % 10);
        digits /= 10;
    }
    if (value < 0) *--first = '-';
    return std::copy(first, buffer + sizeof buffer, at);
}

constexpr char lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; }
constexpr char upper(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c; }

template <class T>
std::optional<T> parseNumber(std::string_view text) {
    text = trim(text);
    // "+-5" keeps its plus, because without it the rest would read as -5.
    if (text.size() > 1 && text.front() == '+' && text[1] != '-') text.remove_prefix(1);
    T value{};
    auto [end, error] = fromChars(text.data(), text.data() + text.size(), value);
    // Reading may stop early, as at the x of "12x"; such a text is refused as a whole.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return value;
}
}  // namespace

char* writeNumber(char* at, std::int64_t value) { return std::to_chars(at, at + kLongestNumber, value).ptr; }
char* writeNumber(char* at, float value) {
    if (value == 0) {
        *at = '0';  // never "-0"
        return at + 1;
    }
    char* end = writeOrdinary(at, value);
    // Takes what the quick road refuses: very small and very large numbers, infinity and NaN.
    return end ? end : std::to_chars(at, at + kLongestNumber, value, std::chars_format::general, 7).ptr;
}

void appendText(std::string& out, std::int64_t value) {
    char buffer[kLongestNumber];
    out.append(buffer, writeNumber(buffer, value));
}
void appendText(std::string& out, std::uint64_t value) {
    char buffer[kLongestNumber];
    out.append(buffer, std::to_chars(buffer, buffer + kLongestNumber, value).ptr);
}
void appendText(std::string& out, float value) {
    char buffer[kLongestNumber];
    out.append(buffer, writeNumber(buffer, value));
}

std::optional<std::int32_t> parseInt(std::string_view text) { return parseNumber<std::int32_t>(text); }

std::optional<float> parseFloat(std::string_view text) {
    auto value = parseNumber<float>(text);
    // Infinity and NaN count as no number here, so callers get finite values only.
    return value && std::isfinite(*value) ? value : std::nullopt;
}

std::optional<bool> parseBool(std::string_view text) {
    text = trim(text);
    if (equalIgnoringCase(text, "true")) return true;
    if (equalIgnoringCase(text, "false")) return false;
    return std::nullopt;
}

std::vector<std::string> split(std::string_view text, char separator) {
    std::vector<std::string> fields;
    for (;;) {
        std::size_t at = text.find(separator);
        // Without a further separator at is npos, and substr takes the whole rest. "a,,b" gives
        // three fields, and an empty text gives one empty field.
        fields.emplace_back(text.substr(0, at));
        if (at == std::string_view::npos) return fields;
        text.remove_prefix(at + 1);
    }
}

std::string replaceAll(std::string_view text, std::string_view from, std::string_view to) {
    std::string out;
    // An empty from would be found at 0 forever, so the text is then returned unchanged. What was
    // put in isn't searched again: "aaa" with "aa" replaced by "b" gives "ba".
    for (std::size_t at; !from.empty() && (at = text.find(from)) != std::string_view::npos;) {
        out += text.substr(0, at);
        out += to;
        text.remove_prefix(at + from.size());
    }
    return out += text;
}

std::string upperCase(std::string_view text) {
    std::string out(text);
    for (char& c : out) c = upper(c);
    return out;
}

std::string lowerCase(std::string_view text) {
    std::string out(text);
    for (char& c : out) c = lower(c);
    return out;
}

bool equalIgnoringCase(std::string_view a, std::string_view b) {
    if (a.size() != b.size()) return false;
    for (std::size_t i = 0; i < a.size(); ++i)
        if (lower(a[i]) != lower(b[i])) return false;
    return true;
}

std::string_view trim(std::string_view text) {
    constexpr std::string_view kBlanks = " \t\r\n";
    std::size_t first = text.find_first_not_of(kBlanks);
    // For blanks alone first is npos, and substr would throw.
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(kBlanks) - first + 1);
}

// The text must not be empty, as its first byte is read unchecked. Each call removes at least one
// byte, so a loop until the text is empty ends.
char32_t nextCodePoint(std::string_view& utf8) {
    auto byte = [&](std::size_t i) { return static_cast<unsigned char>(utf8[i]); };
    unsigned char lead = byte(0);
    // Bytes from 0x80 to 0xC1 can't begin a sequence and get length 0. These, leads from 0xF5 and
    // sequences cut off by the end cost one byte each.
    std::size_t length = lead < 0x80 ? 1 : lead >= 0xF0 && lead < 0xF5 ? 4 : lead >= 0xE0 ? 3 : lead >= 0xC2 ? 2 : 0;
    if (lead >= 0xF5 || length == 0 || length > utf8.size()) {
        utf8.remove_prefix(1);
        return 0xFFFD;
    }
    // The shift leaves the lead's payload bits: 0x1F for two bytes, 0x0F for three, 0x07 for four.
    // E2 82 AC gives 2, then 0x82, then 0x20AC.
    char32_t point = length == 1 ? lead : lead & (0x7F >> length);
    for (std::size_t i = 1; i < length; ++i) {
        if ((byte(i) & 0xC0) != 0x80) {
            // Drops only the bytes before the misfit, which may itself begin the next code point.
            utf8.remove_prefix(i);
            return 0xFFFD;
        }
        point = point << 6 | (byte(i) & 0x3F);
    }
    utf8.remove_prefix(length);
    return point;
}

}  // namespace engine
