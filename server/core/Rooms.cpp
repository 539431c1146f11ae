#include "server/core/Rooms.h"

#include <algorithm>
#include <array>
#include <utility>
#include <vector>

#include "engine/base/Json.h"
#include "online/wire/Key.h"

namespace server {

using online::PlayNotice;
using online::PlayRequest;

namespace {

constexpr double kSeatLife = 10;  // seconds without a sign of life
constexpr double kAnswer = 5;     // seconds to say something to who was found
constexpr int kLinesOfAPlayer = 4;
constexpr int kSearches = 5;     // when the rooms found have just been left
constexpr int kSearchCost = 12;  // as much as so many calls, since it asks the database
constexpr std::size_t kLongestVersion = 64;
// Bytes that go to a device before it has fetched others; what follows is kept only once.
constexpr std::size_t kAhead = 256 * 1024;

}  // namespace

struct Rooms::Seat {
    std::string secret;
    Seeker self;
    std::optional<bool> isContent;  // a battle came of it; nothing from a device that doesn't tell
    int player = 0;
    Room* room = nullptr;
    Visitor* visitor = nullptr;  // null while the line is cut
    Visitor* second = nullptr;   // his other line, if he has two
    double called = 0;           // when he changed to that one; 0: he has not
    double heard = 0;
    double due = 0;            // when he must have spoken, since the other one waits for it; 0: nobody does
    bool wasCut = false;       // and came back
    bool isLeftAlone = false;  // and still has to hear of it
    online::CallLog calls;
    std::size_t kept = 0;  // bytes of calls that he has not seen
    Allowance texts, bytes;
};

struct Rooms::Room {
    std::string id;
    std::array<std::unique_ptr<Seat>, 2> seats;
    bool isOpen = true;  // stands in the list of open rooms, or has just been taken out of it
    bool isOfFriends = false;
    bool isMatched = false;  // both have been told
    bool wasFull = false;
    Seat* other(const Seat& seat) const { return seats[seat.player == 1 ? 1 : 0].get(); }
};

struct Rooms::Visitor {
    std::shared_ptr<Line> line;
    Seeker self;
    bool isTelling = false;  // whether a battle came of it
    Seat* seat = nullptr;
    long long told = 0;      // number of the last call for the seat that went over this line
    long long question = 0;  // that the list of open rooms has still to answer
    double heard = 0;
    Allowance texts;
};

struct Rooms::Operation {
    std::string_view name;
    void (Rooms::*run)(Visitor&, const PlayRequest&);
};
const Rooms::Operation Rooms::kOperations[] = {
    {"hello", &Rooms::hello}, {"find", &Rooms::find}, {"open", &Rooms::open},     {"enter", &Rooms::enter},
    {"leave", &Rooms::leave}, {"beat", &Rooms::beat}, {"resume", &Rooms::resume},
};

Rooms::Rooms(OpenRooms& open, Place place, std::function<double()> clock)
    : open_(open), place_(std::move(place)), clock_(std::move(clock)) {}
Rooms::~Rooms() = default;

int Rooms::players() const {
    auto isSecond = [](const auto& entry) {
        return entry.second->seat && entry.second->seat->second == entry.second.get();
    };
    return static_cast<int>(visitors_.size()) - static_cast<int>(std::ranges::count_if(visitors_, isSecond));
}

// ---- lines ----

void Rooms::opened(std::shared_ptr<Line> line, const std::string& uid, const std::string& address) {
    std::vector<Visitor*> lines;
    for (const auto& [ignored, visitor] : visitors_)
        if (visitor->self.uid == uid) lines.push_back(visitor.get());
    // After cuts a few dead ones stay behind for a while.
    if (lines.size() >= kLinesOfAPlayer) drop(**std::ranges::min_element(lines, {}, &Visitor::heard));
    auto visitor = std::make_unique<Visitor>();
    visitor->line = std::move(line);
    visitor->self = {uid, Company::placeOf(address), ""};
    visitor->heard = clock_();
    Line* key = visitor->line.get();
    visitors_[key] = std::move(visitor);
}

void Rooms::closed(Line& line) {
    const auto found = visitors_.find(&line);
    if (found == visitors_.end()) return;
    Seat* seat = found->second->seat;
    if (seat) (seat->visitor == found->second.get() ? seat->visitor : seat->second) = nullptr;
    visitors_.erase(found);
    if (!seat) return;
    follow(*seat);
    goOn(*seat);
}

void Rooms::drop(Visitor& visitor) {
    const std::shared_ptr<Line> line = visitor.line;
    closed(*line);
    line->close();
}

void Rooms::refuse(Line& line) {
    if (const auto found = visitors_.find(&line); found != visitors_.end()) refuse(*found->second);
}

void Rooms::refuse(Visitor& visitor) {
    ++refusals_;
    if (visitor.seat) giveUp(*visitor.seat);
    drop(visitor);
}

void Rooms::hear(Visitor& visitor) {
    visitor.heard = clock_();
    if (visitor.seat) visitor.seat->heard = visitor.heard;
}

void Rooms::heard(Line& line) {
    if (const auto found = visitors_.find(&line); found != visitors_.end()) hear(*found->second);
}

void Rooms::received(Line& line, std::string_view text) {
    const auto found = visitors_.find(&line);
    if (found == visitors_.end()) return;
    Visitor& visitor = *found->second;
    hear(visitor);
    // Who comes back on a new line has not forgotten what he said on the last one.
    Allowance& texts = visitor.seat ? visitor.seat->texts : visitor.texts;
    if (!texts.take(1, limits_.burst, limits_.messages, visitor.heard) ||
        text.size() > static_cast<std::size_t>(limits_.message))
        return refuse(visitor);

    if (online::isCall(text)) {
        // A device that has just lost its seat may still be talking to the other player.
        if (!visitor.seat) return;
        Seat& seat = *visitor.seat;
        bool isWrong = false;
        const auto call = seat.calls.take(text, &isWrong);
        if (isWrong ||
            !seat.bytes.take(static_cast<double>(text.size()), limits_.byte_burst, limits_.bytes, seat.heard))
            return refuse(visitor);
        if (!call) return;
        if (online::isPlain(*call) && *call != "f" && *call != "b" && *call != "w") return refuse(visitor);
        handOn(seat, *call);
        if (kept_ > static_cast<std::size_t>(limits_.all_absent)) endFullest();
        return;
    }
    const auto asked = engine::json::fromText<PlayRequest>(text);
    const auto operation = std::ranges::find(kOperations, asked ? asked->op : "", &Operation::name);
    if (operation == std::end(kOperations)) return refuse(visitor);
    (this->*operation->run)(visitor, *asked);
}

void Rooms::tick() {
    const double now = clock_();
    std::vector<Seat*> silent;
    for (const auto& [ignored, seat] : seats_)
        if (now - seat->heard > kSeatLife || isSilent(*seat))
            silent.push_back(seat);
        else
            goOn(*seat);
    for (Seat* seat : silent) {
        if (Visitor* visitor = seat->visitor) drop(*visitor);
        giveUp(*seat);
    }
    std::vector<Visitor*> gone;
    for (const auto& [ignored, visitor] : visitors_)
        if (now - visitor->heard > kSeatLife) gone.push_back(visitor.get());
    for (Visitor* visitor : gone) drop(*visitor);
}

void Rooms::drain() {
    isDraining_ = true;
    std::vector<Visitor*> idle;
    for (const auto& [ignored, visitor] : visitors_)
        if (!visitor->seat || !visitor->seat->room->wasFull) idle.push_back(visitor.get());
    for (Visitor* visitor : idle) {
        if (visitor->seat) giveUp(*visitor->seat);
        drop(*visitor);
    }
}

bool Rooms::hasBattle(const std::string& uid) const {
    return std::ranges::any_of(seats_, [&](const auto& entry) { return entry.second->self.uid == uid; });
}

void Rooms::tell(Visitor& visitor, const PlayNotice& notice) { visitor.line->send(engine::json::toText(notice)); }

void Rooms::tellLobby(Visitor& visitor) {
    tell(visitor, {.op = "lobby", .region = place_.region, .boot = place_.boot, .letters = "w", .node = place_.node});
}

std::function<Rooms::Visitor*()> Rooms::awaited(Visitor& visitor) {
    visitor.question = ++lastQuestion_;
    return [this, line = std::weak_ptr<Line>(visitor.line), question = visitor.question]() -> Visitor* {
        const auto found = visitors_.find(line.lock().get());
        if (found == visitors_.end() || found->second->question != question) return nullptr;
        found->second->question = 0;
        return found->second.get();
    };
}

// ---- what a device asks ----

void Rooms::hello(Visitor& visitor, const PlayRequest& asked) {
    if (asked.version.size() > kLongestVersion || !isText(asked.version)) return refuse(visitor);
    visitor.self.circle = asked.version;
    visitor.isTelling = asked.letters.find('w') != std::string::npos;
    tellLobby(visitor);
}

void Rooms::find(Visitor& visitor, const PlayRequest& asked) {
    if (visitor.seat || visitor.question || isDraining_) return;
    endOtherSeat(visitor);
    search(visitor, Company::friendOf(asked.word, visitor.self), asked.from, asked.to, kSearches);
}

void Rooms::search(Visitor& visitor, const Seeker& seeker, int from, int to, int attempts) {
    if (!visitor.texts.take(kSearchCost, limits_.burst, limits_.messages, visitor.heard)) return refuse(visitor);
    open_.take(seeker, from, to,
               [this, asker = awaited(visitor), seeker, from, to, attempts](std::optional<OpenRooms::Room> room) {
                   Visitor* visitor = asker();
                   if (!visitor) return;
                   if (!room)
                       tell(*visitor, {.op = "none"});
                   else if (room->node != place_.node)
                       tell(*visitor, {.op = "go", .node = room->node, .room = room->id});
                   else if (!join(*visitor, room->id)) {
                       if (attempts > 1) return search(*visitor, seeker, from, to, attempts - 1);
                       tell(*visitor, {.op = "none"});
                   }
               });
}

void Rooms::open(Visitor& visitor, const PlayRequest& asked) {
    if (visitor.seat || visitor.question || isDraining_) return;
    if (!visitor.texts.take(kSearchCost, limits_.burst, limits_.messages, visitor.heard)) return refuse(visitor);
    const OpenRooms::Room entry{online::newKey().substr(0, 20), place_.node, asked.level};
    auto room = std::make_unique<Room>();
    room->id = entry.id;
    room->isOfFriends = !asked.word.empty();
    // The room is there before the list names it, and its owner hears of it when others can find it.
    Room& made = *(rooms_[entry.id] = std::move(room));
    takeSeat(visitor, made, 1);
    open_.add(entry, Company::friendOf(asked.word, visitor.self),
              [this, asker = awaited(visitor), id = entry.id](bool isGood) {
                  Visitor* visitor = asker();
                  if (!visitor) return;
                  if (!isGood) return refuse(*visitor);
                  tell(*visitor, {.op = "room", .room = id, .seat = visitor->seat->secret, .player = 1, .count = 1});
                  if (visitor->seat->room->wasFull) tell(*visitor, {.op = "joined", .player = 2});
                  goOn(*visitor->seat);
              });
}

void Rooms::enter(Visitor& visitor, const PlayRequest& asked) {
    if (visitor.seat || visitor.question || isDraining_) return;
    if (!join(visitor, asked.room)) tell(visitor, {.op = "none"});
}

void Rooms::leave(Visitor& visitor, const PlayRequest&) {
    if (visitor.seat) giveUp(*visitor.seat);
    visitor.question = 0;
    tellLobby(visitor);
}

void Rooms::beat(Visitor& visitor, const PlayRequest& asked) {
    if (visitor.seat) {
        if (!visitor.seat->calls.seen(asked.seen)) return refuse(visitor);
        count(*visitor.seat);
        follow(*visitor.seat);
        goOn(*visitor.seat);
    }
    tell(visitor, {.op = "beat", .seen = visitor.seat ? visitor.seat->calls.taken() : 0});
}

void Rooms::resume(Visitor& visitor, const PlayRequest& asked) {
    const auto found = seats_.find(asked.seat);
    if (found == seats_.end() || found->second->self.uid != visitor.self.uid ||
        (visitor.seat && visitor.seat != found->second) || !found->second->calls.seen(asked.seen))
        return tell(visitor, {.op = "lost"});
    Seat& seat = *found->second;
    seat.heard = visitor.heard;
    if (std::exchange(visitor.seat, &seat)) {
        seat.called = &visitor == seat.second ? visitor.heard : 0;
        follow(seat);
    } else {
        // The last line may only be slow, and what he said there still come.
        if (seat.second) drop(*seat.second);
        seat.second = std::exchange(seat.visitor, &visitor);
        seat.called = 0;
        seat.wasCut = true;
        visitor.told = 0;
    }
    tell(visitor, {.op = "resumed", .seen = seat.calls.taken()});
    if (seat.player == 1 && seat.room->wasFull) tell(visitor, {.op = "joined", .player = 2});
    seat.isLeftAlone = seat.room->wasFull && !seat.room->other(seat);
    count(seat);
    goOn(seat);
}

// What he has not seen is said again there. In a crowd that would hold up a thin line more than a lost packet does.
void Rooms::follow(Seat& seat) {
    if (seat.called == 0 || !seat.second) return;
    const bool hasTime = seat.visitor && clock_() - seat.called < online::CallLog::kPatience;
    if (hasTime && !seat.calls.isBrief()) return;
    std::swap(seat.visitor, seat.second);
    seat.called = 0;
}

// ---- rooms ----

bool Rooms::join(Visitor& visitor, const std::string& id) {
    const auto found = rooms_.find(id);
    if (found == rooms_.end()) return false;
    Room& room = *found->second;
    // Whose line is cut is no opponent to begin with.
    if (room.wasFull || !room.seats[0] || !room.seats[0]->visitor || room.seats[0]->self.uid == visitor.self.uid)
        return false;
    room.isOpen = false;
    takeSeat(visitor, room, 2);
    visitor.seat->due = visitor.heard + kAnswer;
    room.wasFull = true;
    tell(visitor, {.op = "room", .room = id, .seat = visitor.seat->secret, .player = 2, .count = 2});
    Visitor& owner = *room.seats[0]->visitor;
    if (!owner.question) tell(owner, {.op = "joined", .player = 2});
    return true;
}

void Rooms::endOtherSeat(const Visitor& visitor) {
    const auto found = sitting_.find(visitor.self.uid);
    if (found == sitting_.end()) return;
    Seat& seat = *found->second;
    Visitor* other = seat.visitor;
    // Who still waits for his room hears nothing of it: his device asks again, on another line.
    if (other && other->question) drop(*std::exchange(other, nullptr));
    giveUp(seat);
    if (other) tell(*other, {.op = "lost"});
}

void Rooms::takeSeat(Visitor& visitor, Room& room, int player) {
    endOtherSeat(visitor);
    auto seat = std::make_unique<Seat>();
    seat->secret = online::newKey();
    seat->self = visitor.self;
    if (visitor.isTelling) seat->isContent = false;
    seat->player = player;
    seat->room = &room;
    seat->visitor = &visitor;
    seat->heard = visitor.heard;
    visitor.seat = seat.get();
    visitor.told = 0;
    seats_[seat->secret] = sitting_[seat->self.uid] = seat.get();
    room.seats[player - 1] = std::move(seat);
}

void Rooms::handOn(Seat& from, std::string_view call) {
    Seat* other = from.room->other(from);
    if (!other) return;
    if (call == "w") {
        from.isContent = true;
        return;
    }
    ++calls_;
    from.due = 0;
    if (call != "f") return deliver(*other, call);
    if (std::exchange(from.room->isMatched, true)) return;
    from.due = other->due = from.heard + kAnswer;
    deliver(from, call);
    deliver(*other, call);
}

// One who shows life and takes no part keeps the other from fighting.
bool Rooms::isSilent(const Seat& seat) const {
    return seat.due != 0 && seat.heard > seat.due + (seat.wasCut ? kSeatLife : 0);
}

// What his game says of the other one when they part.
void Rooms::judge(const Seat& seat, const Seat& other) {
    const Seeker &self = seat.self, &met = other.self;
    if (!seat.isContent || self.address.empty() || met.address.empty()) return;
    open_.hear({self.uid, self.address, met.address, *seat.isContent});
}

void Rooms::deliver(Seat& to, std::string_view call) {
    to.calls.add(call);
    count(to);
    goOn(to);
    if (to.kept > static_cast<std::size_t>(limits_.absent)) end(to);
}

void Rooms::end(Seat& seat) { seat.visitor ? refuse(*seat.visitor) : giveUp(seat); }

void Rooms::endFullest() {
    end(*std::ranges::max_element(seats_, {}, [](const auto& seat) { return seat.second->kept; })->second);
}

void Rooms::count(Seat& seat) {
    kept_ += seat.calls.unseenBytes() - seat.kept;
    seat.kept = seat.calls.unseenBytes();
}

void Rooms::goOn(Seat& seat) {
    // Who still waits for his room would take no call: the other one may have found it already.
    if (!seat.visitor || seat.visitor->question) return;
    Line& line = *seat.visitor->line;
    const std::string* call = nullptr;
    while (line.waiting() < kAhead && (call = seat.calls.next(seat.visitor->told))) line.send(*call);
    if (!call && line.waiting() < kAhead && std::exchange(seat.isLeftAlone, false))
        tell(*seat.visitor, {.op = "left", .player = seat.player == 1 ? 2 : 1});
}

void Rooms::giveUp(Seat& seat) {
    Room& room = *seat.room;
    const int player = seat.player;
    for (Visitor* visitor : {seat.visitor, seat.second})
        if (visitor) visitor->seat = nullptr;
    if (room.isOpen) open_.remove(room.id);
    room.isOpen = false;
    Seat* other = room.other(seat);
    // When the service ends, that is nobody's fault.
    if (other && !room.isOfFriends && !isDraining_) {
        judge(seat, *other);
        judge(*other, seat);
    }
    kept_ -= seat.kept;
    seats_.erase(seat.secret);
    sitting_.erase(seat.self.uid);
    room.seats[player - 1].reset();
    if (!other) {
        rooms_.erase(std::string(room.id));
    } else {
        other->isLeftAlone = true;
        goOn(*other);
    }
}

}  // namespace server
