// Requests and WebSocket of the page. A browser sets no headers on a WebSocket, so the key goes along as the name of a
// protocol.
#include "online/client/NetworkWire.h"

#include <emscripten.h>

#include <map>
#include <utility>

// clang-format off
// What the page hands back comes through pageAnswer and pageLine…, with bytes that it has allocated.
EM_JS(void, pageAsk, (int number, const char* method, const char* address, const char* key, const char* body, int size,
                      int isFile, int longest), {
    // By a clock that stands still while the page is busy: an answer may have come meanwhile.
    const patience = new AbortController();
    const clock = setInterval(() => (longest -= 1000) > 0 || patience.abort(), 1000);
    const asked = {method: UTF8ToString(method), cache: 'no-store', signal: patience.signal, headers: {}};
    if (HEAPU8[key]) asked.headers.Authorization = 'Bearer ' + UTF8ToString(key);
    if (asked.method != 'GET') {
        asked.headers['Content-Type'] = isFile ? 'application/octet-stream' : 'application/json';
        asked.body = HEAPU8.slice(body, body + size);
    }
    const tell = (status, retryAfter, bytes) => {
        const at = _malloc(bytes.length + 1);
        HEAPU8.set(bytes, at);
        _pageAnswer(number, status, retryAfter, at, bytes.length);
        _free(at);
    };
    fetch(UTF8ToString(address), asked)
        .then(async answer => tell(answer.status, +answer.headers.get('Retry-After') || 0, new Uint8Array(await answer.arrayBuffer())))
        .catch(() => tell(0, 0, new Uint8Array()))
        .finally(() => clearInterval(clock));
});
EM_JS(void, pageOpenLine, (int number, const char* address, const char* key), {
    if (!Module.lines) {
        Module.lines = new Map();
        // Browsers keep the line of a phone in a pocket for a long time. By then its player has lost the battle, and the
        // other one shall hear of it.
        let leaving;
        document.addEventListener('visibilitychange', () => {
            clearTimeout(leaving);
            if (document.hidden) leaving = setTimeout(() => Module.lines.forEach(line => line.close()), 7000);
        });
    }
    const line = new WebSocket(new URL(UTF8ToString(address), location.href.replace(/^http/, 'ws')), ['brakmoor', 'key.' + UTF8ToString(key)]);
    Module.lines.set(number, line);
    line.onopen = () => _pageLineOpened(number);
    line.onmessage = event => {
        const size = lengthBytesUTF8(event.data), at = _malloc(size + 1);
        stringToUTF8(event.data, at, size + 1);
        _pageLineText(number, at, size);
        _free(at);
    };
    line.onclose = () => { Module.lines.delete(number); _pageLineClosed(number); };
});
EM_JS(void, pageSend, (int number, const char* text, int size), {
    const line = Module.lines.get(number);
    if (line?.readyState == 1) line.send(UTF8ToString(text, size));
});
EM_JS(void, pageCloseLine, (int number), { Module.lines.get(number)?.close(); });
// clang-format on

namespace online {

namespace {

std::map<int, std::function<void(Answer)>> answers;
std::map<int, std::shared_ptr<PlayNotices>> lines;
int last = 0;

// The game's end of a line.
class GameEnd : public PlayLine {
public:
    GameEnd(int number, std::shared_ptr<PlayNotices> notices) : number_(number), notices_(std::move(notices)) {}
    ~GameEnd() override { close(); }
    void send(std::string text) override {
        if (notices_->isHeard()) pageSend(number_, text.data(), static_cast<int>(text.size()));
    }
    void close() override {
        if (notices_->hangUp()) pageCloseLine(number_);
    }

private:
    int number_;
    std::shared_ptr<PlayNotices> notices_;
};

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

NetworkWire::~NetworkWire() { back_->end(); }

void NetworkWire::ask(Request request, std::function<void(Answer)> done) {
    constexpr const char* kMethods[] = {"GET", "PUT", "POST"};
    constexpr int kAnswer = 10'000, kFileAnswer = 30'000;  // milliseconds
    answers[++last] = back_->answerTo(std::move(done));
    pageAsk(last, kMethods[static_cast<int>(request.method)], (road_->address + request.path).c_str(),
            request.key.c_str(), request.body.data(), static_cast<int>(request.body.size()), request.isFile,
            request.isFile ? kFileAnswer : kAnswer);
}

std::unique_ptr<PlayLine> NetworkWire::openPlay(PlayListener& listener, const std::string& node,
                                                const std::string& key) {
    auto notices = std::make_shared<PlayNotices>(listener, back_);
    lines[++last] = notices;
    pageOpenLine(last, (road_->address + (node.empty() ? "" : "/" + node) + "/v1/play").c_str(), key.c_str());
    return std::make_unique<GameEnd>(last, std::move(notices));
}

}  // namespace online

extern "C" {
EMSCRIPTEN_KEEPALIVE void pageAnswer(int number, int status, int retryAfter, const char* bytes, int size) {
    if (auto answer = online::answers.extract(number))
        answer.mapped()({status, std::string(bytes, static_cast<std::size_t>(size)), retryAfter});
}
EMSCRIPTEN_KEEPALIVE void pageLineOpened(int number) {
    if (auto line = online::lineOf(number)) line->opened();
}
EMSCRIPTEN_KEEPALIVE void pageLineText(int number, const char* text, int size) {
    if (auto line = online::lineOf(number)) line->text(std::string(text, static_cast<std::size_t>(size)));
}
EMSCRIPTEN_KEEPALIVE void pageLineClosed(int number) {
    if (auto line = online::lines.extract(number)) line.mapped()->closed();
}
}
