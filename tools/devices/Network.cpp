/*
 * Carries the devices' requests to a service in the same process, in time that is counted in
 * frames. A device's wire hands each request to send, which draws delay and loss from the dice and
 * puts calls into onTheWay_; step goes one frame on and runs those that are due. The service
 * answers within the frame in which a request arrives, however it works inside.
 */
#include "tools/devices/Network.h"

#include "engine/base/Text.h"
#include "online/client/WayBack.h"
#include "server/core/SqliteDatabase.h"

using online::Answer;
using online::Request;

namespace {

constexpr float kPatience = 10;       // seconds until a device gives up
constexpr float kLongestDelay = 120;  // of what comes late

// Weeks pass in seconds here, for which its limits are not made.
server::Service::Options options() {
    server::Service::Options options;
    options.open = [] { return std::make_unique<server::SqliteDatabase>(""); };
    for (const char* limit : {"player_requests", "address_requests", "guests", "growth", "address_growth"})
        options.firstSettings.push_back({engine::join("limit_", limit), "100000000"});
    return options;
}

}  // namespace

// One device's end of the line. It keeps references, so the network, the line and the flag must
// outlive it.
class Network::Wire : public online::Wire {
public:
    Wire(Network& network, engine::World& world, const Line& line, const std::atomic<bool>& isOff)
        : network_(network), line_(line), isOff_(isOff), back_(std::make_shared<online::WayBack>(world)) {}
    // Answers may still be in onTheWay_ when the device closes, so the way back is ended here.
    ~Wire() override { back_->end(); }
    void ask(Request request, std::function<void(Answer)> done) override {
        const auto answer = back_->answerTo(std::move(done));
        // Without power the request is dropped and done is never called, not even with an empty
        // answer.
        if (!isOff_) network_.send(request, line_, answer);
    }
    // Nobody looks for an opponent here.
    std::unique_ptr<online::PlayLine> openPlay(online::PlayListener&, const std::string&, const std::string&) override {
        return nullptr;
    }

private:
    Network& network_;
    const Line& line_;
    const std::atomic<bool>& isOff_;
    std::shared_ptr<online::WayBack> back_;
};

Network::Network(engine::Random& dice)
    : dice_(dice), service_(options(), [this](std::function<void()> call) { calls_.push(std::move(call)); }) {
    service_.tick();  // reads its settings
    // The growth limit differs from its default once the settings are read, which ends the loop.
    // It would not end if options gave the default value.
    while (service_.limits().growth == server::Limits().growth)
        for (auto& call : calls_.take(1)) call();
}

std::shared_ptr<online::Wire> Network::wireOf(engine::World& world, const Line& line, const std::atomic<bool>& isOff) {
    return std::make_shared<Wire>(*this, world, line, isOff);
}

// Runs the service's own calls here until the answer is there. No frame passes meanwhile.
Answer Network::answerTo(const Request& request) {
    std::optional<Answer> answer;
    service_.ask(request, "", [&answer](Answer given) { answer = std::move(given); });
    while (!answer)
        for (auto& call : calls_.take(1)) call();
    return *answer;
}

void Network::after(float seconds, std::function<void()> call) {
    // At least one frame later, even for 0 seconds: asked in frame 100, it comes in 101. Calls for
    // the same frame keep the order in which they were added.
    onTheWay_.emplace(frame_ + 1 + engine::roundToInt(seconds / engine::kStep), std::move(call));
}

// A line that troubles does so with every second request. The first answer counts.
void Network::send(const Request& request, Line line, const std::function<void(Answer)>& done) {
    // A dead line gets no such luck, or it would let half of the requests through.
    if (line != Line::NONE && dice_.chance(50)) line = Line::GOOD;
    const float way = dice_.real(0, 0.2f), back = dice_.real(0, 0.2f);
    // The service does its work even if the answer is lost, so the device may ask again for what
    // is already done.
    auto arrive = [this, request, done, back, isHeard = line != Line::LOSES_ANSWERS] {
        const Answer answer = answerTo(request);
        if (isHeard) after(back, [done, answer] { done(answer); });
    };
    // The service never sees this request; the refusal takes as long as both ways.
    if (line == Line::REFUSED) return after(way + back, [done] { done({429, R"({"error":"too_many_requests"})", 1}); });
    // The empty answer is the device giving up. On a late line the request arrives only after the
    // ten seconds of patience, so the service acts on what the device thinks has failed.
    if (line != Line::GOOD && line != Line::TWICE) after(dice_.real(0, kPatience), [done] { done({}); });
    if (line == Line::NONE || line == Line::LOSES_REQUESTS) return;
    after(line == Line::LATE ? dice_.real(kPatience, kLongestDelay) : way, arrive);
    // The whole request is carried out again, and this one may even arrive first.
    if (line == Line::TWICE) after(dice_.real(0, kLongestDelay), arrive);
}

void Network::step() {
    // What a call adds is due in a later frame at the earliest, so the loop below ends.
    ++frame_;
    while (!onTheWay_.empty() && onTheWay_.begin()->first <= frame_) onTheWay_.extract(onTheWay_.begin()).mapped()();
}

// Moves the time on without stepping any device. Requests that arrive add their answers, and those
// are waited for too.
void Network::deliverAll() {
    while (!onTheWay_.empty()) step();
}
