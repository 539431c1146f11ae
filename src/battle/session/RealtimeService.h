#pragma once
// The network between two devices as the game needs it: a lobby of rooms for two players, and calls that reach the
// other one. Calls arrive complete, in order and once.
#include <string>
#include <string_view>
#include <vector>

// Everything here comes between frames, never inside the call that caused it.
class IRealtimeListener {
public:
    virtual ~IRealtimeListener() = default;
    virtual void OnConnectedToMaster() = 0;  // also after a reconnect on a living connection, like the next one
    virtual void OnJoinedLobby() = 0;
    virtual void OnPhotonRandomJoinFailed() = 0;
    virtual void OnJoinedRoom() = 0;
    virtual void OnPhotonPlayerConnected() = 0;  // the second player of this room
    virtual void OnPhotonPlayerDisconnected(int playerID) = 0;
    virtual void OnDisconnectedFromPhoton() = 0;
    // Also that a match was found, once both devices have answered: the service says so to both players of a full room.
    virtual void onRemoteCall(std::string_view method, const std::vector<std::string>& arguments) = 0;
};

class IRealtimeService {
public:
    static constexpr std::string_view kUsualLobby = "CustomNameLobby";

    virtual ~IRealtimeService() = default;
    virtual void setListener(IRealtimeListener* listener) = 0;

    // Joins the lobby by itself. Players of different versions never meet.
    virtual void connect(const std::string& version, const std::vector<std::string>& regions) = 0;
    virtual bool reconnect() = 0;  // false when it cannot even be tried
    virtual void disconnect() = 0;
    virtual bool isConnected() const = 0;
    virtual bool isConnecting() const = 0;
    virtual bool isInLobby() const = 0;
    virtual bool isInRoom() const = 0;
    virtual std::string region() const = 0;  // its code, such as "us"
    virtual int ping() const = 0;            // ms to the service and back

    // Each room shows one number, "C0"; the filter compares it: "C0 <= 8 AND C0 >= 2". Only who names the same lobby
    // meets; friends name one by their word.
    virtual void joinRandomRoom(const std::string& lobby, const std::string& filter) = 0;
    virtual void createRoom(const std::string& lobby, int c0) = 0;
    virtual void leaveRoom() = 0;
    virtual int playersInRoom() const = 0;
    virtual int ownPlayerID() const = 0;
    virtual void praiseOther() = 0;  // a battle came of it, whoever wins: players like him are worth meeting

    // At the other player.
    virtual void call(const std::string& method, const std::vector<std::string>& arguments) = 0;
};
