#pragma once
// The road to the online service. EmbeddedWire answers inside the program, NetworkWire asks a server; the game doesn't
// know which one it has. A wire belongs to a World and ends its thread before the World goes.
//
// Every answer and every notice comes on the game's thread, at the start of a later frame and never inside the call
// that caused it.
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace online {

enum class Method { GET, PUT, POST };

struct Request {
    Method method = Method::GET;
    std::string path;     // "/v1/me/record"
    std::string key;      // of this device, sent as "Authorization: Bearer KEY"; empty: none
    std::string body;     // JSON of a record in Requests.h, or the bytes of a file
    bool isFile = false;  // waits 30 s for its answer instead of 10
    // Of a web page: what its browser has kept of an earlier answer, or nothing. The page itself never sees it.
    std::optional<std::string> cookie = {};
    // Of a file that goes up: the copies that it may replace, as HTTP's If-Match lists them; empty: any.
    std::string ifMatch = {};
};

struct Answer {
    int status = 0;  // as in HTTP; 0: the service was not reached in time
    std::string body;
    int retryAfter = 0;       // seconds, with status 429
    std::string cookie = {};  // for the browser of a page to keep
    bool isGood() const { return status >= 200 && status < 300; }
};

// What a play line tells.
class PlayListener {
public:
    virtual ~PlayListener() = default;
    virtual void onOpen() = 0;
    virtual void onText(std::string_view text) = 0;
    virtual void onClosed() = 0;  // once, after onOpen or instead of it; never after close()
};

// One connection for a search and its battle: texts and calls in both directions, whole, in order and once. It may be
// cut at any moment; PlayTexts.h says what they are, and how a seat survives that.
class PlayLine {
public:
    virtual ~PlayLine() = default;  // closes it
    virtual void send(std::string text) = 0;
    virtual void close() = 0;
};

class Wire {
public:
    virtual ~Wire() = default;
    // Exactly one answer.
    virtual void ask(Request request, std::function<void(Answer)> done) = 0;
    // `node`: the name of the process to speak to, as a `go` answer gives it; empty: any.
    virtual std::unique_ptr<PlayLine> openPlay(PlayListener& listener, const std::string& node,
                                               const std::string& key) = 0;
    // Whether the service is there at all: 0, or 7 when another program holds the embedded one's folder, or 1 when
    // that folder can't be used, as on a full disk.
    virtual int checkDependencies() { return 0; }
};

}  // namespace online
