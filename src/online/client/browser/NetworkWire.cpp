// Requests and WebSocket of the page.
#include "online/client/NetworkWire.h"

#include <emscripten.h>

#include <map>
#include <utility>

#include "online/wire/PlayTexts.h"

// clang-format off
EM_JS(void, linesAsk, (int number, const char* method, const char* address, const char* key, const char* ifMatch, const char* body, int size, bool isFile, int longest),
      { Lines.ask(number, UTF8ToString(method), UTF8ToString(address), UTF8ToString(key), UTF8ToString(ifMatch), HEAPU8.slice(body, body + size), isFile, longest); });
// clang-format on
EM_JS(void, linesOpen, (int number, const char* address, const char* key),
      { Lines.open(number, UTF8ToString(address), UTF8ToString(key)); });
// A call goes over as a copy of its bytes. Other text becomes a JavaScript string, which
// UTF8ToString() would end early at a zero byte.
EM_JS(void, linesSend, (int number, const char* text, int size, bool isCall),
      { Lines.send(number, isCall ? HEAPU8.slice(text, text + size) : UTF8ToString(text, size)); });
EM_JS(void, linesClose, (int number), { Lines.close(number); });

namespace online {

namespace {

// answers and lines take their numbers from the same counter, so no number stands for both a
// request and a line.
std::map<int, std::function<void(Answer)>> answers;
std::map<int, std::shared_ptr<PlayNotices>> lines;
int last = 0;

// The game's end of a line.
class GameEnd : public PlayLine {
public:
    GameEnd(int number, std::shared_ptr<PlayNotices> notices) : number_(number), notices_(std::move(notices)) {}
    ~GameEnd() override { close(); }
    void send(std::string text) override {
        if (notices_->isHeard()) linesSend(number_, text.data(), static_cast<int>(text.size()), isCall(text));
    }
    // hangUp() is true only once, and not after the line has closed by itself, so linesClose() is
    // called at most once. The destructor comes through here too; after it the listener hears
    // nothing more.
    void close() override {
        if (notices_->hangUp()) linesClose(number_);
    }

private:
    int number_;
    std::shared_ptr<PlayNotices> notices_;
};

// Gives a share of the notices, or nothing for a line that has closed.
std::shared_ptr<PlayNotices> lineOf(int number) {
    auto found = lines.find(number);
    return found == lines.end() ? nullptr : found->second;
}

}  // namespace

struct NetworkWire::Road {
    std::string address;
};

NetworkWire::NetworkWire(engine::World& world, const std::string& address, const engine::files::Path&)
    : back_(std::make_shared<WayBack>(world)), road_(std::make_shared<Road>(Road{address})) {}

// Requests on their way keep their entries in answers, and those keep the WayBack alive.
// linesAnswered() can still take them out later, but the post then finds no world and does
// nothing.
NetworkWire::~NetworkWire() { back_->end(); }

void NetworkWire::ask(Request request, std::function<void(Answer)> done) {
    // The value of request.method is the index, so this order must follow that of its enumerators.
    constexpr const char* kMethods[] = {"GET", "PUT", "POST"};
    constexpr int kAnswer = 10'000, kFileAnswer = 30'000;  // milliseconds
    answers[++last] = back_->answerTo(std::move(done));
    // The entry in answers stands before the page is asked. The page gets copies of the strings
    // and, by slice(), of the body, so request may end with this call.
    linesAsk(last, kMethods[static_cast<int>(request.method)], (road_->address + request.path).c_str(),
             request.key.c_str(), request.ifMatch.c_str(), request.body.data(), static_cast<int>(request.body.size()),
             request.isFile, request.isFile ? kFileAnswer : kAnswer);
}

std::unique_ptr<PlayLine> NetworkWire::openPlay(PlayListener& listener, const std::string& node,
                                                const std::string& key) {
    auto notices = std::make_shared<PlayNotices>(listener, back_);
    lines[++last] = notices;
    // With the node "b2" the path is "/b2/v1/play", with an empty one "/v1/play".
    linesOpen(last, (road_->address + (node.empty() ? "" : "/" + node) + "/v1/play").c_str(), key.c_str());
    return std::make_unique<GameEnd>(last, std::move(notices));
}

}  // namespace online

extern "C" {
EMSCRIPTEN_KEEPALIVE void linesAnswered(int number, int status, int retryAfter, const char* bytes, int size) {
    // Copied by size and not up to a zero byte, since a file may hold zeros. A number that has
    // been answered already is passed over.
    if (auto answer = online::answers.extract(number))
        answer.mapped()({status, std::string(bytes, static_cast<std::size_t>(size)), retryAfter});
}
EMSCRIPTEN_KEEPALIVE void linesOpened(int number) {
    if (auto line = online::lineOf(number)) line->opened();
}
EMSCRIPTEN_KEEPALIVE void linesHeard(int number, const char* text, int size) {
    if (auto line = online::lineOf(number)) line->text(std::string(text, static_cast<std::size_t>(size)));
}
EMSCRIPTEN_KEEPALIVE void linesClosed(int number) {
    // Out of the map first, so that no later text and no second closing finds the line.
    if (auto line = online::lines.extract(number)) line.mapped()->closed();
}
}
