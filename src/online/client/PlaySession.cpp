#include "online/client/PlaySession.h"

#include <algorithm>
#include <utility>

#include "engine/base/Json.h"
#include "engine/base/Log.h"

namespace online {

namespace {
constexpr double kBeat = 1, kCut = 3, kSeatLife = 10;  // seconds without a sign of life
constexpr int kAttemptsAtNode = 4;
constexpr double kPauses[] = {0.25, 0.5, 1};  // between attempts; the last one repeats
}  // namespace

struct PlaySession::Operation {
    std::string_view name;
    void (PlaySession::*run)(const PlayNotice&);
    bool isTimeless;  // counts whatever is still due
};
const PlaySession::Operation PlaySession::kOperations[] = {
    {"lobby", &PlaySession::onLobbyNotice, true},
    {"beat", &PlaySession::onBeat, true},
    {"room", &PlaySession::onRoomNotice, false},
    {"none", &PlaySession::onNone, false},
    {"go", &PlaySession::onGo, false},
    {"joined", &PlaySession::onJoinedNotice, false},
    {"left", &PlaySession::onLeftNotice, false},
    {"resumed", &PlaySession::onResumed, false},
    {"lost", &PlaySession::onLost, false},
};

PlaySession::PlaySession(Wire& wire, PlayEvents& events, std::string version, std::string key, double now)
    : wire_(wire), events_(&events), version_(std::move(version)), key_(std::move(key)), now_(now), heard_(now) {
    connect();
}

// ---- the line ----

void PlaySession::connect() {
    // Another process was named for a room, but can't be reached.
    if (attempts_ > 1 && seat_.empty() && !std::exchange(node_, "").empty()) onNone({});
    nextAttempt_ = now_ + kPauses[std::min<std::size_t>(static_cast<std::size_t>(attempts_), std::size(kPauses) - 1)];
    ++attempts_;
    nextBeat_ = now_ + kCut;
    // A process that stays away has ended. Another one will say so, and that costs nobody his battle.
    line_ = wire_.openPlay(*this, attempts_ > kAttemptsAtNode ? "" : node_, key_);
}

void PlaySession::onOpen() {
    isOpen_ = true;
    heard_ = now_;
    lobbiesDue_ = 1;
    unanswered_ = {now_};
    nextBeat_ = now_ + kBeat;
    send({.op = "hello", .version = version_});
    isResuming_ = !seat_.empty();
    if (isResuming_)
        send({.op = "resume", .seat = seat_, .seen = calls_.taken()});
    else if (asked_)
        send(*asked_);
}

void PlaySession::cut() {
    if (!line_) return;
    line_->close();
    oldLine_ = std::move(line_);
    const bool wasConnected = std::exchange(isOpen_, false) && !boot_.empty();
    isResuming_ = false;
    if (unanswered_.empty()) unanswered_.push_back(heard_);
    if (wasConnected) attempts_ = 0;
    nextAttempt_ = std::max(nextAttempt_, now_);
    if (wasConnected && events_) events_->onCut();
}

void PlaySession::onClosed() { cut(); }

void PlaySession::step(double now) {
    now_ = now;
    oldLine_ = nullptr;
    if (!seat_.empty() && now_ - heard_ > kSeatLife) loseSeat(player_);
    if (isOver_) return;
    if (isFinishing_ && (seat_.empty() || calls_.unseen().empty())) return finish();
    if (!line_ && now_ >= nextAttempt_) return connect();
    if (!line_ || now_ < nextBeat_) return;
    if (!isOpen_ || now_ - heard_ > kCut) return cut();
    nextBeat_ = now_ + kBeat;
    unanswered_.push_back(now_);
    send({.op = "beat", .seen = seat_.empty() || isResuming_ ? 0 : calls_.taken()});
}

void PlaySession::send(const PlayRequest& request) {
    if (isOpen_) line_->send(engine::json::toText(request));
}

void PlaySession::finish() {
    events_ = nullptr;
    isFinishing_ = true;
    asked_.reset();
    if (!seat_.empty() && !calls_.unseen().empty()) {
        nextBeat_ = std::min(nextBeat_, now_);  // asks what has been seen, and comes back to it
        return;
    }
    isOver_ = true;
    send({.op = "leave"});
    if (line_) line_->close();
    oldLine_ = std::move(line_);
    isOpen_ = false;
}

int PlaySession::ping() const {
    const double waiting = unanswered_.empty() ? 0 : now_ - unanswered_.front();
    return static_cast<int>(std::max(lastAnswerTook_, waiting) * 1000);
}

// ---- what the game asks ----

void PlaySession::ask(PlayRequest request) {
    asked_ = std::move(request);
    send(*asked_);
}

void PlaySession::find(int fromLevel, int toLevel) { ask({.op = "find", .from = fromLevel, .to = toLevel}); }
void PlaySession::open(int level) { ask({.op = "open", .level = level}); }

void PlaySession::leave() {
    asked_.reset();
    seat_.clear();
    if (!isOpen_) return;
    ++lobbiesDue_;
    send({.op = "leave"});
}

void PlaySession::call(std::string_view call) {
    if (players() != 2) return;  // nobody hears it
    const std::string& text = calls_.add(isPlain(call) ? std::string(call) : packed_.pack(call));
    if (isOpen_ && !isResuming_) line_->send(text);
}

// ---- what the service says ----

void PlaySession::onText(std::string_view text) {
    heard_ = now_;
    if (isCall(text)) {
        if (seat_.empty() || lobbiesDue_ > 0) return;
        if (const auto call = calls_.take(text); call && events_) hear(*call);
        return;
    }
    const auto notice = engine::json::fromText<PlayNotice>(text);
    const auto operation = std::ranges::find(kOperations, notice ? notice->op : "", &Operation::name);
    if (operation == std::end(kOperations)) return engine::log::error("The online service says what nobody knows");
    if (operation->isTimeless || lobbiesDue_ == 0) (this->*operation->run)(*notice);
}

void PlaySession::hear(std::string_view call) {
    if (isPlain(call)) return events_->onCall(call);
    const std::optional<std::string> text = packed_.unpack(call);
    if (text && !isPlain(*text)) return events_->onCall(*text);
    if (count_ != 2) return;
    engine::log::error("The other player can't be understood any more");
    onLeftNotice({.player = 3 - player_});
}

void PlaySession::onLobbyNotice(const PlayNotice& notice) {
    const bool isFirstOfLine = attempts_ > 0;
    attempts_ = 0;
    if (lobbiesDue_ > 0) --lobbiesDue_;
    region_ = notice.region;
    node_ = notice.node;
    const bool isOtherService = !boot_.empty() && boot_ != notice.boot;
    boot_ = notice.boot;
    if (!isFirstOfLine) return;
    onBeat({});
    // It has been started anew and forgotten the battle: nobody's fault, so nobody loses it.
    if (isOtherService && !seat_.empty()) loseSeat(3 - player_);
    if (seat_.empty() && events_) events_->onLobby();
}

void PlaySession::onRoomNotice(const PlayNotice& notice) {
    if (!asked_) return;
    asked_.reset();
    seat_ = notice.seat;
    player_ = notice.player;
    count_ = notice.count;
    calls_ = {};
    packed_ = {};
    if (events_) events_->onRoom();
}

void PlaySession::onNone(const PlayNotice&) {
    if (!asked_) return;
    asked_.reset();
    if (events_) events_->onNoRoom();
}

// The room is kept by another process: over to that one.
void PlaySession::onGo(const PlayNotice& notice) {
    if (!asked_) return;
    asked_ = PlayRequest{.op = "enter", .room = notice.room};
    node_ = notice.node;
    line_->close();
    oldLine_ = std::move(line_);
    isOpen_ = false;
    connect();
}

void PlaySession::onJoinedNotice(const PlayNotice&) {
    if (seat_.empty() || count_ == 2) return;
    count_ = 2;
    if (events_) events_->onJoined();
}

void PlaySession::onLeftNotice(const PlayNotice& notice) {
    if (seat_.empty() || count_ != 2) return;
    count_ = 1;
    if (events_) events_->onLeft(notice.player);
}

void PlaySession::onBeat(const PlayNotice& notice) {
    if (!unanswered_.empty()) {
        lastAnswerTook_ = now_ - unanswered_.front();
        unanswered_.pop_front();
    }
    if (!seat_.empty() && lobbiesDue_ == 0) calls_.seen(notice.seen);
}

void PlaySession::onResumed(const PlayNotice& notice) {
    if (!isResuming_) return;
    isResuming_ = false;
    calls_.seen(notice.seen);
    for (const std::string& text : calls_.unseen()) line_->send(text);
}

void PlaySession::onLost(const PlayNotice&) {
    if (!seat_.empty()) loseSeat(player_);
}

void PlaySession::loseSeat(int player) {
    const int count = std::exchange(count_, 0);
    seat_.clear();
    isResuming_ = false;
    if (count == 2 && events_) events_->onLeft(player);
}

}  // namespace online
