#pragma once
// HTTP/1.1 as text, from either end. What asks or answers is whole in memory.
#include <cstddef>
#include <functional>
#include <memory>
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
    std::string text() const;                        // as it goes over a connection
};

class HttpReader {
public:
    enum class State { WAITS, DONE, BROKEN, HEAD_TOO_LONG, BODY_TOO_LONG };
    struct Limits {
        std::size_t head;
        std::function<std::size_t(const std::string& path)> body;
    };
    static HttpReader ofRequests(Limits limits);
    static HttpReader ofAnswers(Limits limits);
    ~HttpReader();
    HttpReader(HttpReader&&) noexcept;

    State take(std::string_view bytes);    // no bytes: nothing more comes
    HttpMessage message();                 // once, when it is done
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
