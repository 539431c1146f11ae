#include "engine/base/Json.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/Text.h"

namespace engine::json {

void writeText(std::string& out, std::string_view value) {
    out += '"';
    const bool isPlain = std::ranges::none_of(
        value, [](char c) { return c == '"' || c == '\\' || static_cast<unsigned char>(c) < 0x20; });
    if (isPlain) {
        out.append(value) += '"';
        return;
    }
    for (char c : value) {
        if (c == '"' || c == '\\') {
            out += '\\';
            out += c;
        } else if (static_cast<unsigned char>(c) < 0x20) {
            constexpr char kHex[] = "0123456789abcdef";
            out += "\\u00";
            out += kHex[c >> 4];
            out += kHex[c & 15];
        } else {
            out += c;
        }
    }
    out += '"';
}

void writeReal(std::string& out, float value) {
    if (!std::isfinite(value)) value = 0;  // JSON has no word for it
    char buffer[40];
    out.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr);
}

void Reader::fail(std::string_view what) {
    if (failed()) return;
    problem_ = what;
    problemAt_ = std::min(at_, text_.size());
    at_ = text_.size();
}

// Lines are counted for whoever asks: a forgiving reader may meet a hundred thousand problems, and tells the first.
std::string Reader::error() const {
    if (!failed()) return {};
    const std::string_view before = text_.substr(0, problemAt_);
    const auto line = std::count(before.begin(), before.end(), '\n') + 1;
    const std::size_t start = before.rfind('\n') + 1;  // npos + 1 is 0
    return join(problem_, " at line ", line, ", column ", before.size() - start + 1);
}

void Reader::leaveOut(std::string_view name, std::size_t start, int depth) {
    const std::string reason = misfits_ == 0 ? error() : "";
    problem_.clear();
    at_ = start;
    depth_ = depth;
    skipValue();
    if (!failed() && misfits_++ == 0) firstMisfit_ = join(name, ": ", reason);
}

char Reader::next() {
    while (at_ < text_.size() && (text_[at_] == ' ' || (text_[at_] >= '\t' && text_[at_] <= '\r'))) ++at_;
    return at_ < text_.size() ? text_[at_] : 0;
}

bool Reader::take(char c) {
    if (next() != c) return false;
    ++at_;
    return true;
}

bool Reader::takeWord(std::string_view word) {
    if (next() != word.front() || text_.substr(at_, word.size()) != word) return false;
    at_ += word.size();
    return true;
}

bool Reader::expect(char c) {
    if (take(c)) return true;
    fail(join('"', c, "\" expected"));
    return false;
}

bool Reader::enter(char bracket) {
    if (!expect(bracket)) return false;
    if (++depth_ <= kMaxDepth) return true;
    fail("nested too deeply");
    return false;
}

std::string_view Reader::readNumber() {
    next();
    std::size_t start = at_;
    while (at_ < text_.size() && std::string_view("+-.eE0123456789").find(text_[at_]) != std::string_view::npos) ++at_;
    if (at_ == start) fail("number expected");
    return text_.substr(start, at_ - start);
}

namespace {
void appendUtf8(std::string& out, unsigned point) {
    if (point < 0x80) {
        out += static_cast<char>(point);
    } else if (point < 0x800) {
        out += static_cast<char>(0xC0 | point >> 6);
        out += static_cast<char>(0x80 | (point & 63));
    } else if (point < 0x10000) {
        out += static_cast<char>(0xE0 | point >> 12);
        out += static_cast<char>(0x80 | (point >> 6 & 63));
        out += static_cast<char>(0x80 | (point & 63));
    } else {
        out += static_cast<char>(0xF0 | point >> 18);
        out += static_cast<char>(0x80 | (point >> 12 & 63));
        out += static_cast<char>(0x80 | (point >> 6 & 63));
        out += static_cast<char>(0x80 | (point & 63));
    }
}
}  // namespace

std::string Reader::readText() {
    std::string out;
    if (!expect('"')) return out;
    auto hex4 = [&]() -> unsigned {
        unsigned value = 0;
        if (at_ + 4 > text_.size() ||
            std::from_chars(text_.data() + at_, text_.data() + at_ + 4, value, 16).ptr != text_.data() + at_ + 4)
            fail("four hexadecimal digits expected");
        at_ += 4;
        return value;
    };
    while (at_ < text_.size()) {
        char c = text_[at_++];
        if (c == '"') return out;
        if (c != '\\') {
            out += c;
            continue;
        }
        char escaped = at_ < text_.size() ? text_[at_++] : 0;
        constexpr std::string_view kFrom = "\"\\/bfnrt", kTo = "\"\\/\b\f\n\r\t";
        if (std::size_t i = kFrom.find(escaped); escaped && i != std::string_view::npos) {
            out += kTo[i];
        } else if (escaped == 'u') {
            unsigned point = hex4();
            if (!failed() && point >= 0xD800 && point < 0xDC00 && text_.substr(at_, 2) == "\\u") {
                at_ += 2;
                unsigned low = hex4();
                point = low >= 0xDC00 && low < 0xE000 ? 0x10000 + ((point - 0xD800) << 10) + (low - 0xDC00) : 0xFFFD;
            } else if (point >= 0xD800 && point < 0xE000) {
                point = 0xFFFD;  // half of a pair
            }
            appendUtf8(out, point);
        } else {
            fail("unknown escape");
        }
        if (failed()) return {};
    }
    fail("text without end");
    return {};
}

void Reader::skipValue() {
    if (failed()) return;
    char c = next();
    if (c == '"') {
        readText();
    } else if (c == '[') {
        detail::readElements(*this, [&] { skipValue(); });
    } else if (c == '{') {
        if (!enter('{')) return;
        if (!take('}')) {
            do {
                readText();
                expect(':');
                skipValue();
            } while (!failed() && take(','));
            if (!failed()) expect('}');
        }
        leave();
    } else if (!takeWord("true") && !takeWord("false") && !takeWord("null")) {
        readNumber();
    }
}

}  // namespace engine::json
