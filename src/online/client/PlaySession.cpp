#include "online/client/PlaySession.h"

#include <algorithm>
#include <deque>
#include <utility>

#include "engine/base/Json.h"
#include "engine/base/Log.h"

namespace online {

namespace {
constexpr double kBeat = 1, kCut = 3, kSeatLife = 10;  // seconds without a sign of life
constexpr double kQuickBeat = 0.05;                    // while there are two lines
constexpr double kLate = 0.06;                         // so much longer than usual is late
constexpr double kLeastUsual = 0.05;                   // every answer waits for a frame
constexpr double kBad = 10, kGood = 30;                // between two late answers
constexpr double kBeside = 1;                          // seconds between attempts while the first one hangs
constexpr int kAttemptsAtNode = 4;
constexpr double kPauses[] = {0.25, 0.5, 1};  // between attempts; the last one repeats
}  // namespace

struct PlaySession::Line : PlayListener {
    explicit Line(PlaySession& session) : session(session) {}
    void onOpen() override { session.onOpen(*this); }
    void onText(std::string_view text) override { session.onText(*this, text); }
    void onClosed() override { session.onClosed(*this); }
    void say(const PlayRequest& request) { way->send(engine::json::toText(request)); }
    void ask(const PlayRequest& request) {
        unanswered.push_back(session.now_);
        say(request);
    }
    bool isReady() const { return isOpen && lobbiesDue == 0; }

    PlaySession& session;
    std::unique_ptr<PlayLine> way;
    bool isOpen = false;
    int lobbiesDue = 1;             // until they have come, what the service says here is about the past
    long long told = 0;             // number of the last call that went this way
    std::deque<double> unanswered;  // when they were sent
    double due = 0;                 // the next answer can't be late before
};

struct PlaySession::Operation {
    std::string_view name;
    void (PlaySession::*run)(const PlayNotice&);
    bool isAnswer;  // to what the line was asked
};
const PlaySession::Operation PlaySession::kOperations[] = {
    {"lobby", &PlaySession::onLobbyNotice, true},
    {"beat", &PlaySession::onBeat, true},
    {"room", &PlaySession::onRoomNotice, false},
    {"none", &PlaySession::onNone, false},
    {"go", &PlaySession::onGo, false},
    {"joined", &PlaySession::onJoinedNotice, false},
    {"left", &PlaySession::onLeftNotice, false},
    {"resumed", &PlaySession::onResumed, true},
    {"lost", &PlaySession::onLost, false},
};

PlaySession::PlaySession(Wire& wire, PlayEvents& events, std::string version, std::string key, double now)
    : wire_(wire), events_(&events), version_(std::move(version)), key_(std::move(key)), now_(now), heard_(now) {
    connect();
}
PlaySession::~PlaySession() = default;

// ---- the lines ----

// A process that stays away has ended. Another one will say so, and that costs nobody his battle.
std::unique_ptr<PlaySession::Line> PlaySession::newLine() {
    auto line = std::make_unique<Line>(*this);
    line->way = wire_.openPlay(*line, attempts_ > kAttemptsAtNode ? "" : node_, key_);
    return line;
}

void PlaySession::close(std::unique_ptr<Line>& line) {
    if (!line) return;
    line->way->close();
    oldLines_.push_back(std::move(line));
}

void PlaySession::connect() {
    // Another process was named for a room, but can't be reached.
    if (attempts_ > 1 && seat_.empty() && !std::exchange(node_, "").empty()) onNone({});
    nextAttempt_ = now_ + kPauses[std::min<std::size_t>(static_cast<std::size_t>(attempts_), std::size(kPauses) - 1)];
    ++attempts_;
    nextBeat_ = now_ + kCut;
    line_ = newLine();
}

// An attempt hangs when it has begun on a dead line. While a seat waits, others beside it find the line that is back.
void PlaySession::connectBeside() {
    if (!line_ || line_->isOpen || seat_.empty() || now_ < nextAttempt_ + kBeside) return;
    nextAttempt_ = now_;
    close(second_);
    second_ = newLine();
}

void PlaySession::onOpen(Line& line) {
    line.isOpen = true;
    if (&line == second_.get() && !line_->isOpen) {
        std::swap(line_, second_);
        close(second_);
    }
    line.ask({.op = "hello", .version = version_});
    if (&line != line_.get()) return;
    heard_ = now_;
    nextBeat_ = now_ + kBeat;
    isResuming_ = !seat_.empty();
    if (isResuming_)
        line.ask({.op = "resume", .seat = seat_, .seen = calls_.taken()});
    else if (asked_)
        send(*asked_);
}

void PlaySession::cut() {
    if (!line_) return;
    const bool wasConnected = isConnected();
    close(line_);
    close(second_);
    isResuming_ = false;
    if (wasConnected) attempts_ = 0;
    nextAttempt_ = std::max(nextAttempt_, now_);
    if (wasConnected && events_) events_->onCut();
}

void PlaySession::onClosed(Line& line) {
    if (&line == second_.get()) return close(second_);
    if (!second_ || !second_->isReady()) return cut();
    changeLines();
    close(second_);
}

// A lost packet holds up all that follows it on its line, and may be lost again. Two lines rarely lose the same: what
// has not been seen is said on the other one too, and what comes first counts.
void PlaySession::changeLines() {
    std::swap(line_, second_);
    line_->due = now_ + usual_;
    line_->ask({.op = "resume", .seat = seat_, .seen = calls_.taken()});
    tellCalls();
}

void PlaySession::watchLines() {
    if (second_ && line_->isOpen && now_ - late_ > kGood) close(second_);
    if (players() != 2 || !line_ || !line_->isReady() || isResuming_ || line_->unanswered.empty()) return;
    const double asked = line_->unanswered.front(), late = now_ - std::max(asked + usual_, line_->due);
    if (late < kLate) return;
    if (!second_ && late_ < asked && now_ - late_ < kBad) second_ = newLine();
    late_ = now_;
    if (second_ && second_->isReady() && (calls_.isBrief() || late > CallLog::kPatience)) changeLines();
}

void PlaySession::step(double now) {
    now_ = now;
    oldLines_.clear();
    if (!seat_.empty() && now_ - heard_ > kSeatLife) loseSeat(player_);
    if (isOver_) return;
    if (isFinishing_ && (seat_.empty() || calls_.isSeen())) return finish();
    if (!line_ && now_ >= nextAttempt_) return connect();
    connectBeside();
    watchLines();
    if (!line_ || now_ < nextBeat_) return;
    if (!line_->isOpen || now_ - heard_ > kCut) return cut();
    nextBeat_ = now_ + (second_ ? kQuickBeat : kBeat);
    line_->ask({.op = "beat", .seen = seat_.empty() || isResuming_ ? 0 : calls_.taken()});
}

void PlaySession::send(const PlayRequest& request) {
    if (line_ && line_->isOpen) line_->say(request);
}

void PlaySession::finish() {
    events_ = nullptr;
    isFinishing_ = true;
    asked_.reset();
    if (!seat_.empty() && !calls_.isSeen()) {
        nextBeat_ = std::min(nextBeat_, now_);  // asks what has been seen, and comes back to it
        return;
    }
    isOver_ = true;
    send({.op = "leave"});
    close(line_);
    close(second_);
}

bool PlaySession::isConnected() const { return line_ && line_->isOpen && !boot_.empty(); }
bool PlaySession::isInLobby() const { return isConnected() && line_->isReady() && seat_.empty() && !asked_; }

int PlaySession::ping() const {
    double waiting = 0;
    if (!line_ || !line_->isOpen)
        waiting = now_ - heard_;
    else if (!line_->unanswered.empty())
        waiting = now_ - line_->unanswered.front();
    return static_cast<int>(std::max(lastAnswerTook_, waiting) * 1000);
}

// ---- what the game asks ----

void PlaySession::ask(PlayRequest request) {
    asked_ = std::move(request);
    send(*asked_);
}

void PlaySession::find(int fromLevel, int toLevel, const std::string& word) {
    ask({.op = "find", .word = word, .from = fromLevel, .to = toLevel});
}
void PlaySession::open(int level, const std::string& word) { ask({.op = "open", .word = word, .level = level}); }

void PlaySession::leave() {
    asked_.reset();
    seat_.clear();
    close(second_);
    if (!line_ || !line_->isOpen) return;
    ++line_->lobbiesDue;
    line_->ask({.op = "leave"});
}

void PlaySession::call(std::string_view call) {
    if (players() != 2) return;  // nobody hears it
    calls_.add(isPlain(call) ? std::string(call) : packed_.pack(call));
    if (line_ && line_->isOpen && !isResuming_) tellCalls();
}

void PlaySession::tellCalls() {
    while (const std::string* call = calls_.next(line_->told)) line_->way->send(*call);
}

// ---- what the service says ----

void PlaySession::onText(Line& line, std::string_view text) {
    heard_ = now_;
    if (isCall(text)) {
        if (seat_.empty() || line.lobbiesDue > 0) return;
        if (const auto call = calls_.take(text); call && events_) hear(*call);
        return;
    }
    const auto notice = engine::json::fromText<PlayNotice>(text);
    const auto operation = std::ranges::find(kOperations, notice ? notice->op : "", &Operation::name);
    if (operation == std::end(kOperations)) return engine::log::error("The online service says what nobody knows");
    if (operation->isAnswer) takeAnswer(line);
    const bool isLobby = notice->op == "lobby";
    if (isLobby && line.lobbiesDue > 0) --line.lobbiesDue;
    if (isLobby || line.lobbiesDue == 0) (this->*operation->run)(*notice);
}

void PlaySession::hear(std::string_view call) {
    if (isPlain(call)) return events_->onCall(call);
    const std::optional<std::string> text = packed_.unpack(call, now_);
    if (text && !isPlain(*text)) return events_->onCall(*text);
    if (count_ != 2) return;
    engine::log::error("The other player can't be understood any more");
    onLeftNotice({.player = 3 - player_});
}

void PlaySession::onLobbyNotice(const PlayNotice& notice) {
    const bool isFirstOfLine = attempts_ > 0;
    attempts_ = 0;
    region_ = notice.region;
    letters_ = notice.letters;
    node_ = notice.node;
    const bool isOtherService = !boot_.empty() && boot_ != notice.boot;
    boot_ = notice.boot;
    // It has been started anew and forgotten the battle: nobody's fault, so nobody loses it.
    if (isOtherService && !seat_.empty()) loseSeat(3 - player_);
    if (isFirstOfLine && seat_.empty() && events_) events_->onLobby();
}

void PlaySession::onRoomNotice(const PlayNotice& notice) {
    if (!asked_) return;
    asked_.reset();
    seat_ = notice.seat;
    player_ = notice.player;
    count_ = notice.count;
    calls_ = {};
    line_->told = 0;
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
    close(line_);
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

void PlaySession::takeAnswer(Line& line) {
    if (line.unanswered.empty()) return;
    const double took = now_ - line.unanswered.front();
    line.unanswered.pop_front();
    line.due = now_;
    if (&line == line_.get()) lastAnswerTook_ = took;
    usual_ = std::max(kLeastUsual, usual_ * (took > usual_ ? 1.05 : 0.95));
}

void PlaySession::onBeat(const PlayNotice& notice) {
    if (!seat_.empty()) calls_.seen(notice.seen);
}

void PlaySession::onResumed(const PlayNotice& notice) {
    if (seat_.empty()) return;
    calls_.seen(notice.seen);
    isResuming_ = false;
    tellCalls();
}

void PlaySession::onLost(const PlayNotice&) {
    if (!seat_.empty()) loseSeat(player_);
}

void PlaySession::loseSeat(int player) {
    const int count = std::exchange(count_, 0);
    seat_.clear();
    close(second_);
    isResuming_ = false;
    if (count == 2 && events_) events_->onLeft(player);
}

}  // namespace online
