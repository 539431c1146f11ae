#pragma once
// HTTP/1.1 as text, from either end. What asks or answers is whole in memory.
#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace online {

struct HttpMessage {
    std::string method, path;  // of a request
    int status = 0;            // of an answer
    std::vector<std::pair<std::string, std::string>> fields;
    std::string body;
    bool isLast = false;  // the connection ends after it

    std::string field(std::string_view name) const;  // of several by that name: joined by ", "
    std::string head(std::size_t length) const;      // for a body of so many bytes, as it goes over a connection
    std::string text() const { return head(body.size()) + body; }
};

// Of a field that lists several things: the first that begins so, without that beginning.
std::optional<std::string_view> listed(std::string_view field, char separator, std::string_view beginning);

class HttpReader {
public:
    enum class State { WAITS, HEAD, DONE, BROKEN, HEAD_TOO_LONG, BODY_TOO_LONG };
    // Stops once after each head, until expectBody() has said how much more may come.
    static HttpReader ofRequests(std::size_t longestHead);
    static HttpReader ofAnswers(std::size_t longestHead, std::size_t longestBody);
    ~HttpReader();
    HttpReader(HttpReader&&) noexcept;

    State take(std::string_view bytes);  // no bytes: nothing more comes
    State expectBody(std::size_t longest);
    HttpMessage message();                 // once whole, and before at HEAD without its body
    std::string& rest() { return rest_; }  // what came after it

private:
    struct Parser;
    template <bool isRequest>
    struct ParserOf;
    explicit HttpReader(std::unique_ptr<Parser> parser);

    std::unique_ptr<Parser> parser_;
    std::string rest_;
};

}  // namespace online
