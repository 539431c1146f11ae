#pragma once
// A play line that mends itself. After a cut it connects again and goes on with its seat, and neither end misses a
// call; only what is gone for good is told.
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "online/client/PackedCalls.h"
#include "online/wire/CallLog.h"
#include "online/wire/PlayTexts.h"
#include "online/wire/Wire.h"

namespace online {

class PlayEvents {
public:
    virtual ~PlayEvents() = default;
    virtual void onLobby() = 0;                      // connected, or connected again without a seat
    virtual void onNoRoom() = 0;                     // the search found none
    virtual void onRoom() = 0;                       // sits in one, alone or as the second player
    virtual void onJoined() = 0;                     // the second player came
    virtual void onLeft(int player) = 0;             // the other one, or this one whose seat is lost
    virtual void onCut() = 0;                        // and will be mended if that can be done
    virtual void onCall(std::string_view call) = 0;  // "m TEXT"
};

class PlaySession {
public:
    PlaySession(Wire& wire, PlayEvents& events, std::string version, std::string key, double now);
    ~PlaySession();

    void step(double now);  // every frame; `now` in seconds

    void find(int fromLevel, int toLevel, const std::string& word = "");
    void open(int level, const std::string& word = "");
    void leave();
    void call(std::string_view call);  // reaches the other player, whatever happens to the line
    // Says nothing any more. It is over when the other player can get all that was said before, or can't at all.
    void finish();
    bool isOver() const { return isOver_; }

    bool isConnected() const;
    bool isInLobby() const;
    bool isInRoom() const { return !seat_.empty(); }
    int players() const { return isInRoom() ? count_ : 0; }
    int player() const { return player_; }
    const std::string& region() const { return region_; }
    const std::string& node() const { return node_; }        // the process that the line leads to
    const std::string& letters() const { return letters_; }  // that the service knows
    int ping() const;                                        // ms; grows while nobody answers

private:
    struct Line;
    struct Operation;
    static const Operation kOperations[];
    void onLobbyNotice(const PlayNotice& notice);
    void onRoomNotice(const PlayNotice& notice);
    void onNone(const PlayNotice& notice);
    void onGo(const PlayNotice& notice);
    void onJoinedNotice(const PlayNotice& notice);
    void onLeftNotice(const PlayNotice& notice);
    void onBeat(const PlayNotice& notice);
    void onResumed(const PlayNotice& notice);
    void onLost(const PlayNotice& notice);

    void onOpen(Line& line);
    void onText(Line& line, std::string_view text);
    void onClosed(Line& line);
    void takeAnswer(Line& line);

    std::unique_ptr<Line> newLine();
    void close(std::unique_ptr<Line>& line);
    void connect();
    void connectBeside();
    void cut();
    void watchLines();
    void changeLines();
    void tellCalls();
    void send(const PlayRequest& request);
    void ask(PlayRequest request);  // again on the next line, when this one is cut before the answer
    void hear(std::string_view call);
    void loseSeat(int player);

    Wire& wire_;
    PlayEvents* events_;  // null once it is finishing
    const std::string version_, key_;
    std::unique_ptr<Line> line_;                   // where this end speaks
    std::unique_ptr<Line> second_;                 // while the line is bad, or can't be opened
    std::vector<std::unique_ptr<Line>> oldLines_;  // one may be just telling something
    bool isResuming_ = false, isFinishing_ = false, isOver_ = false;
    double now_, heard_, nextBeat_ = 0, nextAttempt_ = 0;
    int attempts_ = 0;

    std::string boot_, region_, node_, letters_;
    std::optional<PlayRequest> asked_;
    std::string seat_;
    int player_ = 0, count_ = 0;
    CallLog calls_;
    PackedCalls packed_;
    double lastAnswerTook_ = 0, usual_ = 0.1;  // half of all answers take longer than usual
    double late_ = 0;                          // when one was late
};

}  // namespace online
