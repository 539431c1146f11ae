#pragma once
// JSON of records (see Fields.h): keys in declaration order, no blanks, integers exact.
//
// Reading takes text from anywhere: its depth and its list lengths are bounded, missing fields keep their defaults,
// unknown ones are skipped, and a value of the wrong kind or size fails the whole text with its place. A forgiving
// reader leaves such a value out instead, and fails only where the text itself is broken.
#include <array>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/FromChars.h"

namespace engine::json {

// ---- writing ----

void writeText(std::string& out, std::string_view value);
void writeReal(std::string& out, float value);  // the shortest form that reads back as the same number

template <class T>
void write(std::string& out, const T& value);

namespace detail {
struct FieldWriter {
    std::string& out;
    bool first = true;
    template <class T>
    void operator()(std::string_view name, const T& value) {
        out += first ? "\"" : ",\"";
        first = false;
        out += name;
        out += "\":";
        write(out, value);
    }
};
template <class List>
void writeList(std::string& out, const List& list) {
    out += '[';
    bool first = true;
    for (const auto& element : list) {
        if (!first) out += ',';
        first = false;
        write(out, element);
    }
    out += ']';
}
template <class T>
inline constexpr bool isList = false;
template <class T, class A>
inline constexpr bool isList<std::vector<T, A>> = true;
template <class T>
inline constexpr bool isArray = false;
template <class T, std::size_t N>
inline constexpr bool isArray<std::array<T, N>> = true;
template <class T>
inline constexpr bool isOptional = false;
template <class T>
inline constexpr bool isOptional<std::optional<T>> = true;
}  // namespace detail

template <class T>
void write(std::string& out, const T& value) {
    if constexpr (std::is_same_v<T, bool>) {
        out += value ? "true" : "false";
    } else if constexpr (std::is_enum_v<T>) {
        write(out, static_cast<std::underlying_type_t<T>>(value));
    } else if constexpr (std::is_integral_v<T>) {
        char buffer[24];
        out.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr);
    } else if constexpr (std::is_floating_point_v<T>) {
        writeReal(out, static_cast<float>(value));
    } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
        writeText(out, value);
    } else if constexpr (detail::isOptional<T>) {
        if (value)
            write(out, *value);
        else
            out += "null";
    } else if constexpr (detail::isList<T> || detail::isArray<T>) {
        detail::writeList(out, value);
    } else {
        static_assert(Record<T>, "list the fields of this type with FIELDS(...)");
        out += '{';
        detail::FieldWriter writer{out};
        T::visitFields(value, writer);
        out += '}';
    }
}

template <class T>
std::string toText(const T& value) {
    std::string out;
    write(out, value);
    return out;
}

// ---- reading ----

class Reader {
public:
    explicit Reader(std::string_view text, bool isForgiving = false) : text_(text), isForgiving_(isForgiving) {}

    // What a forgiving reader has left out: how much, and the first with its reason.
    int misfits() const { return misfits_; }
    const std::string& firstMisfit() const { return firstMisfit_; }
    // Reads a field or an element; what doesn't fit leaves it as it was.
    template <class T>
    void readPart(std::string_view name, T& value);

    bool failed() const { return !problem_.empty(); }
    std::string error() const;  // what is wrong, with line and column
    void fail(std::string_view what);

    char next();  // the next character that is no blank, 0 at the end
    bool take(char c);
    bool takeWord(std::string_view word);
    bool expect(char c);
    std::string readText();
    std::string_view readNumber();
    void skipValue();
    bool atEnd() { return next() == 0; }

    // Lists and objects announce themselves, so that no text can nest or grow without end.
    bool enter(char bracket);
    void leave() { --depth_; }

    static constexpr int kMaxDepth = 64;
    static constexpr std::size_t kMaxListLength = 4'000'000;

private:
    void leaveOut(std::string_view name, std::size_t start, int depth);

    std::string_view text_;
    std::size_t at_ = 0;
    int depth_ = 0;
    std::string problem_;
    std::size_t problemAt_ = 0;
    bool isForgiving_;
    int misfits_ = 0;
    std::string firstMisfit_;
};

template <class T>
void read(Reader& in, T& value);

template <class T>
void Reader::readPart(std::string_view name, T& value) {
    if (!isForgiving_) return read(*this, value);
    const std::size_t start = at_;
    const int depth = depth_;
    T before = value;
    read(*this, value);
    if (!failed()) return;
    value = std::move(before);
    leaveOut(name, start, depth);
}

namespace detail {
struct FieldReader {
    Reader& in;
    std::string_view key;
    bool known = false;
    template <class T>
    void operator()(std::string_view name, T& value) {
        if (known || name != key) return;
        known = true;
        in.readPart(name, value);
    }
};
template <class Element>
void readElements(Reader& in, Element&& element) {
    if (!in.enter('[')) return;
    if (!in.take(']')) {
        std::size_t count = 0;
        do {
            if (++count > Reader::kMaxListLength) return in.fail("list too long");
            element();
        } while (!in.failed() && in.take(','));
        if (!in.failed()) in.expect(']');
    }
    in.leave();
}
}  // namespace detail

template <class T>
void read(Reader& in, T& value) {
    if (in.failed()) return;
    if constexpr (detail::isOptional<T>) {
        if (in.takeWord("null"))
            value.reset();
        else
            read(in, value.emplace());
    } else if (in.takeWord("null")) {
        value = T();  // a type that knows no null takes its default
    } else if constexpr (std::is_same_v<T, bool>) {
        if (in.takeWord("true"))
            value = true;
        else if (in.takeWord("false"))
            value = false;
        else
            in.fail("true or false expected");
    } else if constexpr (std::is_enum_v<T>) {
        std::underlying_type_t<T> number{};
        read(in, number);
        value = static_cast<T>(number);
    } else if constexpr (std::is_arithmetic_v<T>) {
        std::string_view digits = in.readNumber();
        auto [end, error] = fromChars(digits.data(), digits.data() + digits.size(), value);
        if (!in.failed() && (error != std::errc() || end != digits.data() + digits.size()))
            in.fail("number out of range");
    } else if constexpr (std::is_same_v<T, std::string>) {
        value = in.readText();
    } else if constexpr (detail::isList<T>) {
        value.clear();
        detail::readElements(in, [&] {
            typename T::value_type element{};
            in.readPart("an entry", element);
            value.push_back(std::move(element));
        });
    } else if constexpr (detail::isArray<T>) {
        std::size_t i = 0;
        detail::readElements(in, [&] {
            if (i == value.size()) return in.fail("too many elements");
            in.readPart("an entry", value[i++]);
        });
    } else {
        static_assert(Record<T>, "list the fields of this type with FIELDS(...)");
        if (!in.enter('{')) return;
        if (!in.take('}')) {
            do {
                std::string key = in.readText();
                in.expect(':');
                detail::FieldReader field{in, key};
                if (!in.failed()) T::visitFields(value, field);
                if (!field.known) in.skipValue();
            } while (!in.failed() && in.take(','));
            if (!in.failed()) in.expect('}');
        }
        in.leave();
    }
}

// Nothing when the text is broken; the reason then stands in `error`, if asked for.
template <class T>
std::optional<T> fromText(std::string_view text, std::string* error = nullptr) {
    Reader in(text);
    std::optional<T> value(std::in_place);
    read(in, *value);
    if (!in.failed() && !in.atEnd()) in.fail("text goes on after its end");
    if (!in.failed()) return value;
    if (error) *error = in.error();
    return std::nullopt;
}

}  // namespace engine::json
