#include "server/core/Rooms.h"

#include <algorithm>
#include <array>
#include <utility>
#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/wire/Key.h"

namespace server {

using online::PlayNotice;
using online::PlayRequest;

namespace {

constexpr double kSeatLife = 10;  // seconds without a sign of life
constexpr int kLinesOfAPlayer = 4;
constexpr int kSearches = 5;     // when the rooms found have just been left
constexpr int kSearchCost = 12;  // as much as so many calls, since it asks the database

// What may come at once, and comes back with time.
class Allowance {
public:
    bool take(double amount, double most, double aSecond, double now) {
        used_ = std::max(0.0, used_ - (now - at_) * aSecond) + amount;
        at_ = now;
        return used_ <= most;
    }

private:
    double used_ = 0, at_ = 0;
};

bool isSticker(std::string_view call) {
    const auto fields = engine::split(call, ' ');
    return fields.size() == 3 && fields[0] == "s" && engine::parseInt(fields[1]) && !fields[2].empty();
}

}  // namespace

struct Rooms::Seat {
    std::string secret, uid, version;
    int player = 0;
    Room* room = nullptr;
    Visitor* visitor = nullptr;  // null while the line is cut
    double heard = 0;
    online::CallLog calls;
    Allowance texts, bytes;
};

struct Rooms::Room {
    std::string id;
    std::array<std::unique_ptr<Seat>, 2> seats;
    bool isOpen = true;      // stands in the list of open rooms, or has just been taken out of it
    bool isMatched = false;  // both have been told
    bool wasFull = false;
    Seat* other(const Seat& seat) const { return seats[seat.player == 1 ? 1 : 0].get(); }
};

struct Rooms::Visitor {
    std::shared_ptr<Line> line;
    std::string uid, version;
    Seat* seat = nullptr;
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

// ---- lines ----

void Rooms::opened(std::shared_ptr<Line> line, const std::string& uid) {
    std::vector<Visitor*> lines;
    for (const auto& [ignored, visitor] : visitors_)
        if (visitor->uid == uid) lines.push_back(visitor.get());
    // After cuts a few dead ones stay behind for a while.
    if (lines.size() >= kLinesOfAPlayer) drop(**std::ranges::min_element(lines, {}, &Visitor::heard));
    auto visitor = std::make_unique<Visitor>();
    visitor->line = std::move(line);
    visitor->uid = uid;
    visitor->heard = clock_();
    Line* key = visitor->line.get();
    visitors_[key] = std::move(visitor);
}

void Rooms::closed(Line& line) {
    const auto found = visitors_.find(&line);
    if (found == visitors_.end()) return;
    if (found->second->seat) found->second->seat->visitor = nullptr;
    visitors_.erase(found);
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

    if (!text.starts_with('{')) {
        // A device that has just lost its seat may still be talking to the other player.
        if (!visitor.seat) return;
        Seat& seat = *visitor.seat;
        bool isWrong = false;
        const auto call = seat.calls.take(text, &isWrong);
        if (isWrong ||
            !seat.bytes.take(static_cast<double>(text.size()), limits_.byte_burst, limits_.bytes, seat.heard))
            return refuse(visitor);
        if (!call) return;
        if (*call != "f" && !call->starts_with("m ") && !isSticker(*call)) return refuse(visitor);
        return handOn(seat, *call);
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
        if (now - seat->heard > kSeatLife) silent.push_back(seat);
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
    return std::ranges::any_of(seats_, [&](const auto& entry) { return entry.second->uid == uid; });
}

void Rooms::tell(Visitor& visitor, const PlayNotice& notice) { visitor.line->send(engine::json::toText(notice)); }

void Rooms::tellLobby(Visitor& visitor) {
    tell(visitor, {.op = "lobby", .region = place_.region, .boot = place_.boot, .node = place_.node});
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
    visitor.version = asked.version.substr(0, 32);
    tellLobby(visitor);
}

void Rooms::find(Visitor& visitor, const PlayRequest& asked) {
    if (visitor.seat || visitor.question || isDraining_) return;
    search(visitor, asked.from, asked.to, kSearches);
}

void Rooms::search(Visitor& visitor, int from, int to, int attempts) {
    if (!visitor.texts.take(kSearchCost, limits_.burst, limits_.messages, visitor.heard)) return refuse(visitor);
    open_.take(visitor.uid, visitor.version, from, to,
               [this, asker = awaited(visitor), from, to, attempts](std::optional<OpenRooms::Room> room) {
                   Visitor* visitor = asker();
                   if (!visitor) return;
                   if (!room)
                       tell(*visitor, {.op = "none"});
                   else if (room->node != place_.node)
                       tell(*visitor, {.op = "go", .node = room->node, .room = room->id});
                   else if (!join(*visitor, room->id)) {
                       if (attempts > 1) return search(*visitor, from, to, attempts - 1);
                       tell(*visitor, {.op = "none"});
                   }
               });
}

void Rooms::open(Visitor& visitor, const PlayRequest& asked) {
    if (visitor.seat || visitor.question || isDraining_) return;
    if (!visitor.texts.take(kSearchCost, limits_.burst, limits_.messages, visitor.heard)) return refuse(visitor);
    OpenRooms::Room entry{online::newKey().substr(0, 20), place_.node, visitor.uid, visitor.version, asked.level};
    auto room = std::make_unique<Room>();
    room->id = entry.id;
    // The room is there before the list names it, and its owner hears of it when others can find it.
    Room& made = *(rooms_[entry.id] = std::move(room));
    takeSeat(visitor, made, 1);
    open_.add(entry, [this, asker = awaited(visitor), id = entry.id](bool isGood) {
        Visitor* visitor = asker();
        if (!visitor) return;
        if (!isGood) return refuse(*visitor);
        tell(*visitor, {.op = "room", .room = id, .seat = visitor->seat->secret, .player = 1, .count = 1});
        if (visitor->seat->room->wasFull) tell(*visitor, {.op = "joined", .player = 2});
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
    if (visitor.seat && !visitor.seat->calls.seen(asked.seen)) return refuse(visitor);
    tell(visitor, {.op = "beat", .seen = visitor.seat ? visitor.seat->calls.taken() : 0});
}

void Rooms::resume(Visitor& visitor, const PlayRequest& asked) {
    const auto found = seats_.find(asked.seat);
    if (visitor.seat || found == seats_.end() || found->second->uid != visitor.uid ||
        !found->second->calls.seen(asked.seen))
        return tell(visitor, {.op = "lost"});
    Seat& seat = *found->second;
    if (seat.visitor) drop(*seat.visitor);  // the cut has not been noticed here
    seat.visitor = &visitor;
    seat.heard = visitor.heard;
    visitor.seat = &seat;
    visitor.version = seat.version;
    tell(visitor, {.op = "resumed", .seen = seat.calls.taken()});
    if (seat.player == 1 && seat.room->wasFull) tell(visitor, {.op = "joined", .player = 2});
    for (const std::string& text : seat.calls.unseen()) visitor.line->send(text);
    if (seat.room->wasFull && !seat.room->other(seat))
        tell(visitor, {.op = "left", .player = seat.player == 1 ? 2 : 1});
}

// ---- rooms ----

bool Rooms::join(Visitor& visitor, const std::string& id) {
    const auto found = rooms_.find(id);
    if (found == rooms_.end()) return false;
    Room& room = *found->second;
    // Whose line is cut is no opponent to begin with.
    if (room.wasFull || !room.seats[0] || !room.seats[0]->visitor || room.seats[0]->uid == visitor.uid ||
        room.seats[0]->version != visitor.version)
        return false;
    room.isOpen = false;
    takeSeat(visitor, room, 2);
    room.wasFull = true;
    tell(visitor, {.op = "room", .room = id, .seat = visitor.seat->secret, .player = 2, .count = 2});
    Visitor& owner = *room.seats[0]->visitor;
    if (!owner.question) tell(owner, {.op = "joined", .player = 2});
    return true;
}

void Rooms::takeSeat(Visitor& visitor, Room& room, int player) {
    auto seat = std::make_unique<Seat>();
    seat->secret = online::newKey();
    seat->uid = visitor.uid;
    seat->version = visitor.version;
    seat->player = player;
    seat->room = &room;
    seat->visitor = &visitor;
    seat->heard = visitor.heard;
    visitor.seat = seat.get();
    seats_[seat->secret] = seat.get();
    room.seats[player - 1] = std::move(seat);
}

void Rooms::handOn(Seat& from, std::string_view call) {
    Seat* other = from.room->other(from);
    if (!other) return;
    ++calls_;
    if (call != "f") return deliver(*other, call);
    if (std::exchange(from.room->isMatched, true)) return;
    deliver(from, call);
    deliver(*other, call);
}

void Rooms::deliver(Seat& to, std::string_view call) {
    const std::string& text = to.calls.add(call);
    if (to.visitor) to.visitor->line->send(text);
    if (to.calls.unseenBytes() <= static_cast<std::size_t>(limits_.absent)) return;
    if (to.visitor)
        refuse(*to.visitor);
    else
        giveUp(to);
}

void Rooms::giveUp(Seat& seat) {
    Room& room = *seat.room;
    const int player = seat.player;
    if (Visitor* visitor = seat.visitor) visitor->seat = nullptr;
    if (room.isOpen) open_.remove(room.id);
    room.isOpen = false;
    Seat* other = room.other(seat);
    seats_.erase(seat.secret);
    room.seats[player - 1].reset();
    if (!other) {
        rooms_.erase(std::string(room.id));
    } else if (other->visitor) {
        tell(*other->visitor, {.op = "left", .player = player});
    }
}

}  // namespace server
