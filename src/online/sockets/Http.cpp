/*
 * Writes messages as HTTP/1.1 text and reads them back with the parser of Boost.Beast. HttpReader
 * gathers incoming bytes in rest_ and hands them to a Parser, which removes what it has used, so
 * the beginning of a next message stays there. A reader of answers knows from the start how long a
 * body may be. A reader of requests stops at HEAD, so that its caller can look at the head and
 * then name a limit with expectBody().
 */
#include "online/sockets/Http.h"

#include <algorithm>
#include <boost/beast/http/parser.hpp>
#include <boost/beast/http/string_body.hpp>
#include <iterator>
#include <limits>
#include <utility>

#include "engine/base/Text.h"

namespace online {

namespace http = boost::beast::http;
using boost::system::error_code;

namespace {
constexpr std::ptrdiff_t kMostFields = 100;  // a thousand would keep the thread busy for milliseconds
}

// Names are compared without regard to case, as HTTP wants it.
std::string HttpMessage::field(std::string_view name) const {
    std::string joined;
    for (const auto& [key, value] : fields)
        if (boost::beast::iequals({key.data(), key.size()}, {name.data(), name.size()}))
            joined += (joined.empty() ? "" : ", ") + value;
    return joined;
}

// A status of 0 marks a request. A GET gets no Content-Length, while a POST with an empty body
// gets "Content-Length: 0", so the other end knows that nothing follows. fields go out as they are
// and shouldn't hold that length themselves.
std::string HttpMessage::head(std::size_t length) const {
    std::string text;
    if (status == 0)
        text = engine::join(method, ' ', path, " HTTP/1.1\r\n");
    else
        text = engine::join("HTTP/1.1 ", status, ' ',
                            std::string(http::obsolete_reason(static_cast<http::status>(status))), "\r\n");
    for (const auto& [name, value] : fields) text += engine::join(name, ": ", value, "\r\n");
    if (isLast) text += "Connection: close\r\n";
    // These have none.
    if (status != 101 && status != 204 && (status != 0 || method != "GET"))
        text += engine::join("Content-Length: ", length, "\r\n");
    return text + "\r\n";
}

// For "a=1; b=2" with ';' and "b=" the parts are "a=1" and, trimmed, "b=2", which gives "2". The
// last part has end at npos, and substr() cuts the count down to what is there. The result points
// into field and must not outlive it.
std::optional<std::string_view> listed(std::string_view field, char separator, std::string_view beginning) {
    for (std::size_t at = 0, end = 0; end != field.npos; at = end + 1) {
        end = field.find(separator, at);
        const std::string_view part = engine::trim(field.substr(at, end - at));
        if (part.starts_with(beginning)) return part.substr(beginning.size());
    }
    return std::nullopt;
}

// Lets HttpReader hold the parser of requests or that of answers behind one pointer, and keeps
// Beast out of the header.
struct HttpReader::Parser {
    virtual ~Parser() = default;
    virtual State take(std::string& bytes) = 0;  // uses them up
    virtual State end() = 0;
    virtual void expect(std::size_t longest) = 0;
    virtual HttpMessage message() = 0;
};

template <bool isRequest>
struct HttpReader::ParserOf : Parser {
    ParserOf(std::size_t longestHead, std::optional<std::size_t> longest) : head(longestHead), body(longest) {
        parser.header_limit(static_cast<std::uint32_t>(head));
        parser.eager(false);  // the head first: it decides how much may follow
        // Beast has a limit of its own, which it would hold against a Content-Length while still
        // reading the head. Without it the head always gets through to take(), which decides.
        parser.body_limit(std::numeric_limits<std::uint64_t>::max());
    }
    State take(std::string& bytes) override {
        while (true) {
            // True between the end of the head and the moment when the body is let in; eager(true)
            // below closes this branch for good. Without a limit each take() answers HEAD again.
            if (parser.is_header_done() && !parser.eager()) {
                if (std::distance(parser.get().begin(), parser.get().end()) > kMostFields) return State::HEAD_TOO_LONG;
                if (!body) return State::HEAD;
                // A length that is declared too long is refused before the body comes: with
                // 4'194'304 allowed, 5'000'000 ends here. A chunked body declares none and is
                // counted by body_limit() as it arrives.
                if (!parser.is_done() && parser.content_length().value_or(0) > *body) return State::BODY_TOO_LONG;
                parser.body_limit(*body);
                parser.eager(true);
            }
            if (parser.is_done()) return State::DONE;
            if (bytes.empty()) return State::WAITS;
            error_code error;
            bytes.erase(0, parser.put(boost::asio::buffer(bytes), error));
            // What stays is a line that has not come whole, such as what may stand between the parts of a body.
            if (error == http::error::need_more) return bytes.size() > head ? State::HEAD_TOO_LONG : State::WAITS;
            if (error == http::error::header_limit) return State::HEAD_TOO_LONG;
            if (error) return error == http::error::body_limit ? State::BODY_TOO_LONG : State::BROKEN;
        }
    }
    // An answer without a length is whole only when the connection ends, which put_eof() tells the
    // parser. A message cut short is BROKEN, and so is a connection that ended before its first
    // byte.
    State end() override {
        error_code error;
        if (parser.got_some()) parser.put_eof(error);
        return parser.is_done() ? State::DONE : State::BROKEN;
    }
    HttpMessage message() override {
        auto& read = parser.get();
        HttpMessage message;
        if constexpr (isRequest) {
            message.method = std::string(read.method_string());
            message.path = std::string(read.target());
        } else {
            message.status = static_cast<int>(read.result_int());
        }
        for (const auto& field : read)
            message.fields.emplace_back(std::string(field.name_string()), std::string(field.value()));
        message.isLast = !read.keep_alive();
        // The body is moved out, so a second call would find it empty.
        message.body = std::exchange(read.body(), {});
        return message;
    }
    void expect(std::size_t longest) override { body = longest; }

    const std::size_t head;
    std::optional<std::size_t> body;  // bytes that it may have; nothing while nobody has said
    http::parser<isRequest, http::string_body> parser;
};

HttpReader::HttpReader(std::unique_ptr<Parser> parser) : parser_(std::move(parser)) {}
// Defaulted here and not in the header, where Parser is still incomplete and unique_ptr couldn't
// destroy it.
HttpReader::HttpReader(HttpReader&&) noexcept = default;
HttpReader::~HttpReader() = default;
HttpReader HttpReader::ofRequests(std::size_t longestHead) {
    return HttpReader(std::make_unique<ParserOf<true>>(longestHead, std::nullopt));
}
HttpReader HttpReader::ofAnswers(std::size_t longestHead, std::size_t longestBody) {
    return HttpReader(std::make_unique<ParserOf<false>>(longestHead, longestBody));
}

HttpReader::State HttpReader::take(std::string_view bytes) {
    if (bytes.empty()) return parser_->end();
    rest_ += bytes;
    return parser_->take(rest_);
}
HttpReader::State HttpReader::expectBody(std::size_t longest) {
    parser_->expect(longest);
    // No new bytes are needed: part of the body, or all of it, may have come along with the head
    // and be waiting in rest_.
    return parser_->take(rest_);
}
HttpMessage HttpReader::message() { return parser_->message(); }

}  // namespace online
