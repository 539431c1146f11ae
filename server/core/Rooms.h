#pragma once
// Rooms for two players and the calls between them. PlayTexts.h says what goes over a line. Everything here runs on one
// thread, and nothing is answered inside the call that asked.
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>

#include "online/wire/CallLog.h"
#include "online/wire/PlayTexts.h"
#include "server/core/Limits.h"
#include "server/core/OpenRooms.h"

namespace server {

class Rooms {
public:
    // The service's end of a play line.
    class Line {
    public:
        virtual ~Line() = default;
        virtual void send(const std::string& text) = 0;
        virtual std::size_t waiting() const { return 0; }  // bytes that the device has not fetched yet
        virtual void close() = 0;                          // nothing more comes from it or goes to it
    };
    struct Place {
        std::string node, region, boot;
    };

    Rooms(OpenRooms& open, Place place, std::function<double()> clock);  // seconds since any start
    ~Rooms();

    void setLimits(const Limits& limits) { limits_ = limits; }
    // `address`: where the line comes from, as far as that is known.
    void opened(std::shared_ptr<Line> line, const std::string& uid, const std::string& address = "");
    void received(Line& line, std::string_view text);
    void heard(Line& line);  // it lives, though nobody says anything
    void closed(Line& line);
    void refuse(Line& line);  // it broke a rule that is watched elsewhere
    void tick();              // several times a second

    // No new battles from now on; whoever only waits has to go elsewhere.
    void drain();
    bool hasBattle(const std::string& uid) const;
    int players() const;  // some have two lines
    int rooms() const { return static_cast<int>(rooms_.size()); }
    long long calls() const { return calls_; }        // handed on since the start
    long long refusals() const { return refusals_; }  // seats taken away for a breach of the rules

private:
    struct Visitor;  // a line with its player
    struct Seat;
    struct Room;

    void hello(Visitor& visitor, const online::PlayRequest& asked);
    void find(Visitor& visitor, const online::PlayRequest& asked);
    void open(Visitor& visitor, const online::PlayRequest& asked);
    void enter(Visitor& visitor, const online::PlayRequest& asked);
    void leave(Visitor& visitor, const online::PlayRequest& asked);
    void beat(Visitor& visitor, const online::PlayRequest& asked);
    void resume(Visitor& visitor, const online::PlayRequest& asked);
    struct Operation;
    static const Operation kOperations[];

    void hear(Visitor& visitor);
    void search(Visitor& visitor, const Seeker& seeker, int from, int to, int attempts);
    bool join(Visitor& visitor, const std::string& room);
    void takeSeat(Visitor& visitor, Room& room, int player);
    void endOtherSeat(const Visitor& visitor);  // a player has one, whatever line he asks on
    void handOn(Seat& from, std::string_view call);
    void deliver(Seat& to, std::string_view call);
    void follow(Seat& seat);  // over to the line that he has changed to
    void goOn(Seat& seat);    // tells his device what it can take now
    void count(Seat& seat);   // what is kept for him
    void end(Seat& seat);     // too much is
    void endFullest();
    void giveUp(Seat& seat);        // the other one hears that he left
    void refuse(Visitor& visitor);  // against the rules: the seat is lost and the line ends
    void drop(Visitor& visitor);
    void tell(Visitor& visitor, const online::PlayNotice& notice);
    void tellLobby(Visitor& visitor);
    // For an answer that comes later: the visitor, if he still waits for just that one.
    std::function<Visitor*()> awaited(Visitor& visitor);

    OpenRooms& open_;
    const Place place_;
    const std::function<double()> clock_;
    Limits limits_;
    bool isDraining_ = false;
    std::unordered_map<Line*, std::unique_ptr<Visitor>> visitors_;
    std::unordered_map<std::string, std::unique_ptr<Room>> rooms_;
    std::unordered_map<std::string, Seat*> seats_;    // by their secret
    std::unordered_map<std::string, Seat*> sitting_;  // the same by their players
    long long lastQuestion_ = 0, calls_ = 0, refusals_ = 0;
    std::size_t kept_ = 0;  // bytes of calls that somebody has not seen yet
};

}  // namespace server
