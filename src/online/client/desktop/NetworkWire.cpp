/*
 * Carries requests and play lines over sockets on a thread of its own, which runs the io_context
 * in Road. ask() and the game's end of a line post their work to that thread; answers and notices
 * return through the WayBack. Road also keeps track of open lines and unanswered requests, so that
 * the destructor can let the last words leave before it joins the thread, but waits no longer than
 * kFarewell for them.
 */
#include "online/client/NetworkWire.h"

#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>
#include <map>
#include <thread>
#include <utility>

#include "engine/base/Text.h"
#include "online/sockets/HttpClient.h"
#include "online/sockets/TextLine.h"

namespace online {

namespace {
constexpr std::chrono::seconds kAnswer{10}, kFileAnswer{30};
constexpr std::chrono::milliseconds kFarewell{1000};  // for what was said and asked last
}  // namespace

// What belongs to the thread that speaks to the service.
struct NetworkWire::Road {
    net::io_context io{1};
    // Keeps io.run() from returning while there is nothing to do, so that only io.stop() ends the
    // thread.
    net::executor_work_guard<net::io_context::executor_type> work{io.get_executor()};
    HttpClient client;
    std::map<int, std::shared_ptr<TextLine>> lines;
    // lastLine is counted by openPlay() on the game's thread; unanswered changes only in handlers
    // of io. Neither needs a lock as long as that stays so.
    int lastLine = 0, unanswered = 0;
    bool isEnding = false;
    std::thread thread;

    Road(const std::string& address, const std::string& authority) : client(io, Address::of(address), authority) {}
    void closed(int line) {
        lines.erase(line);
        endWhenDone();
    }
    void endWhenDone() {
        if (isEnding && lines.empty() && unanswered == 0) io.stop();
    }
};

namespace {

using Road = NetworkWire::Road;

// The game's end of a line.
class GameEnd : public PlayLine {
public:
    GameEnd(std::shared_ptr<Road> road, std::shared_ptr<PlayNotices> notices, std::shared_ptr<TextLine> line)
        : road_(std::move(road)), notices_(std::move(notices)), line_(std::move(line)) {}
    ~GameEnd() override { close(); }
    void send(std::string text) override {
        if (notices_->isHeard()) net::post(road_->io, [line = line_, text = std::move(text)] { line->send(text); });
    }
    void close() override {
        if (notices_->hangUp()) net::post(road_->io, [line = line_] { line->close(); });
    }

private:
    // Shared, since a GameEnd may outlive the NetworkWire. Its close() then still has an io to
    // post to, even though no thread runs it any more.
    std::shared_ptr<Road> road_;
    std::shared_ptr<PlayNotices> notices_;
    std::shared_ptr<TextLine> line_;
};

}  // namespace

NetworkWire::NetworkWire(engine::World& world, const std::string& address, const engine::files::Path& authority)
    : back_(std::make_shared<WayBack>(world)), road_(std::make_shared<Road>(address, authority.string())) {
    road_->thread = std::thread([&io = road_->io] { io.run(); });
}

NetworkWire::~NetworkWire() {
    back_->end();
    // What was said last, such as a farewell or a copy of the player's files, still leaves.
    net::post(road_->io, [road = road_.get()] {
        // Has to be set before the lines close, or endWhenDone() would pass over the last of them.
        road->isEnding = true;
        // Goes over a copy, because a line that closes erases itself from road->lines through
        // closed().
        for (const auto& [number, line] : std::map(road->lines)) line->close();
        road->endWhenDone();
        // The handler holds its own timer, which would otherwise end with this block and cancel
        // the wait.
        auto longest = std::make_shared<net::steady_timer>(road->io, kFarewell);
        longest->async_wait([road, longest](boost::system::error_code) { road->io.stop(); });
    });
    road_->thread.join();
}

void NetworkWire::ask(Request request, std::function<void(Answer)> done) {
    constexpr const char* kMethods[] = {"GET", "PUT", "POST"};
    HttpMessage asked;
    asked.method = kMethods[static_cast<int>(request.method)];
    asked.path = std::move(request.path);
    asked.fields = {{"Content-Type", request.isFile ? "application/octet-stream" : "application/json"}};
    if (!request.key.empty()) asked.fields.emplace_back("Authorization", "Bearer " + request.key);
    if (!request.ifMatch.empty()) asked.fields.emplace_back("If-Match", std::move(request.ifMatch));
    asked.body = std::move(request.body);
    // answerTo() is called here, still on the game's thread, and only its result travels. The bare
    // pointer to Road is enough, since the destructor joins the thread while it still holds road_;
    // a shared one in a handler left in io would keep Road alive through its own member.
    net::post(road_->io,
              [road = road_.get(), asked = std::move(asked), longest = request.isFile ? kFileAnswer : kAnswer,
               answer = back_->answerTo(std::move(done))]() mutable {
                  ++road->unanswered;
                  road->client.ask(std::move(asked), longest, [road, answer = std::move(answer)](HttpMessage response) {
                      --road->unanswered;
                      road->endWhenDone();
                      // The status is 0 when the HttpClient got no answer. A Retry-After that is
                      // missing or can't be read as a number counts as 0.
                      answer({response.status, std::move(response.body),
                              engine::parseInt(response.field("Retry-After")).value_or(0)});
                  });
              });
}

std::unique_ptr<PlayLine> NetworkWire::openPlay(PlayListener& listener, const std::string& node,
                                                const std::string& key) {
    auto notices = std::make_shared<PlayNotices>(listener, back_);
    const int number = ++road_->lastLine;
    auto line = std::make_shared<TextLine>(
        road_->client.makeStream(),
        TextLine::Listener{[notices] { notices->opened(); },
                           [notices](std::string_view text) { notices->text(std::string(text)); },
                           [notices, road = road_.get(), number](bool) {
                               // Both are needed: the first does nothing once the game has hung
                               // up, but the destructor still waits for the line to leave
                               // road->lines.
                               notices->closed();
                               road->closed(number);
                           },
                           nullptr},
        TextLine::Limits{});
    const std::string path = (node.empty() ? "" : "/" + node) + "/v1/play";
    // lines belongs to the thread of io, so the entry is made there, and before greet(), so that
    // closed() finds it even if the greeting fails.
    net::post(road_->io, [road = road_.get(), line, number, path, key] {
        road->lines[number] = line;
        line->greet(road->client.address(), path, "Bearer " + key);
    });
    return std::make_unique<GameEnd>(road_, std::move(notices), std::move(line));
}

}  // namespace online
