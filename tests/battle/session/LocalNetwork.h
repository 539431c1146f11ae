/*
 * Plays the realtime service between Devices of one process without a socket: a Device is one
 * player's end, and the LocalNetwork holds the rooms they share. A notice is not given to a
 * listener directly but posted to the world of the Device that hears it, so it runs when that
 * world gets to it. A call to another player first waits in the receiver's queue and is posted the
 * same way once it is due. Devices keep a reference to the LocalNetwork, which has to outlive
 * them.
 */
#pragma once
// A lobby and its rooms in this process, so that two worlds can play each other.
#include <algorithm>
#include <cstdio>
#include <deque>
#include <functional>
#include <memory>
#include <vector>

#include "battle/session/RealtimeService.h"
#include "engine/scene/World.h"

class LocalNetwork {
public:
    class Device final : public IRealtimeService {
    public:
        // Only binds the world and must not use it here: TestDevice lists its service before its
        // world, which is not built yet at this point. IDs count up from 1, so no two Devices of a
        // network share one.
        Device(LocalNetwork& network, engine::World& world, int ping)
            : pingTime(ping), network_(network), world_(world), id_(++network.lastID_) {}

        void setListener(IRealtimeListener* listener) override { listener_ = listener; }
        void connect(const std::string& version, const std::vector<std::string>&) override {
            version_ = version;
            isConnected_ = true;
            tell([](IRealtimeListener& l) { l.OnConnectedToMaster(); });
            tell([](IRealtimeListener& l) { l.OnJoinedLobby(); });
        }
        bool reconnect() override {
            connect(version_, {});
            return true;
        }
        void disconnect() override {
            // The room goes with the connection; otherwise isInRoom() would stay true and the
            // other player would never hear that this one has left.
            leaveRoom();
            isConnected_ = false;
            tell([](IRealtimeListener& l) { l.OnDisconnectedFromPhoton(); });
        }
        bool isConnected() const override { return isConnected_; }
        bool isConnecting() const override { return false; }
        bool isInLobby() const override { return isConnected_ && !room_; }
        bool isInRoom() const override { return room_ != nullptr; }
        std::string region() const override { return "us"; }
        int ping() const override { return pingTime; }

        void joinRandomRoom(const std::string&, const std::string& filter) override {
            int most = 0, least = 0;
            // The upper bound comes first: "C0 <= 6 AND C0 >= 2" lets in rooms whose c0 is 2 to 6.
            // A bound that can't be read stays 0.
            std::sscanf(filter.c_str(), "C0 <= %d AND C0 >= %d", &most, &least);
            for (const auto& room : network_.rooms_) {
                if (room->isTaken || room->c0 > most || room->c0 < least) continue;
                // A room that isn't taken still has its creator in it, because leaveRoom() erases
                // an empty one; so players[0] exists.
                if (room->players[0]->version_ != version_) continue;
                room->players[0]->tell([](IRealtimeListener& l) { l.OnPhotonPlayerConnected(); });
                room->isTaken = true;
                // Entering posts OnJoinedRoom to the newcomer, who therefore hears it before the
                // match that is announced to both.
                enter(room);
                for (Device* player : room->players)
                    player->tell([](IRealtimeListener& l) { l.onRemoteCall("OnPhotonMatchFound", {}); });
                return;
            }
            tell([](IRealtimeListener& l) { l.OnPhotonRandomJoinFailed(); });
        }
        void createRoom(const std::string&, int c0) override {
            network_.rooms_.push_back(std::make_shared<Room>(Room{c0, {}, false}));
            enter(network_.rooms_.back());
        }
        void leaveRoom() override {
            if (!room_) return;
            // Out of the list first, so that the loop tells only those who stay and the room is
            // erased once the last one has gone.
            std::erase(room_->players, this);
            for (Device* other : room_->players)
                other->tell([id = id_](IRealtimeListener& l) { l.OnPhotonPlayerDisconnected(id); });
            if (room_->players.empty()) std::erase(network_.rooms_, room_);
            room_ = nullptr;
        }
        int playersInRoom() const override { return room_ ? static_cast<int>(room_->players.size()) : 0; }
        int ownPlayerID() const override { return id_; }
        void praiseOther() override { ++praises; }
        // Goes to the others in the room and not back to the sender; outside a room it is dropped,
        // unseen by onCall. Each receiver gets his own copy of the method and arguments, due by
        // his own clock: with a delay of 0.1 and his world at 5.0, it is due at 5.1.
        void call(const std::string& method, const std::vector<std::string>& arguments) override {
            if (!room_) return;
            if (network_.onCall) network_.onCall(id_, method, arguments);
            for (Device* player : room_->players)
                if (player != this)
                    player->onTheWay_.push_back({player->world_.time() + network_.delay,
                                                 [=](IRealtimeListener& l) { l.onRemoteCall(method, arguments); }});
            if (network_.delay == 0) network_.carry();
        }

        int pingTime;  // milliseconds
        int praises = 0;

    private:
        // What comes late comes in turn.
        void carry() {
            // Stops at the first call that is not due, even if one behind it is, as can happen
            // when the delay is lowered.
            for (; !onTheWay_.empty() && onTheWay_.front().due <= world_.time(); onTheWay_.pop_front())
                tell(std::move(onTheWay_.front().call));
        }
        template <class Notice>
        void tell(Notice notice) {
            // The listener is looked up when the post runs, so one that is set after connect() can
            // still hear of it. The post holds a pointer to this Device, which must exist until
            // then.
            world_.post([this, notice] {
                if (listener_) notice(*listener_);
            });
        }
        struct Room {
            int c0;
            std::vector<Device*> players;
            bool isTaken = false;  // then nobody else comes in, whoever leaves
        };
        friend class LocalNetwork;
        void enter(const std::shared_ptr<Room>& room) {
            room_ = room;
            room->players.push_back(this);
            tell([](IRealtimeListener& l) { l.OnJoinedRoom(); });
        }

        LocalNetwork& network_;
        engine::World& world_;
        IRealtimeListener* listener_ = nullptr;
        std::shared_ptr<Room> room_;
        std::string version_;
        int id_;
        bool isConnected_ = false;
        struct Call {
            double due;  // world time
            std::function<void(IRealtimeListener&)> call;
        };
        std::deque<Call> onTheWay_;
    };

    // Over a slow line, whoever steps the worlds carries the calls in every step; without a delay they come by
    // themselves. While he doesn't, the line is cut: nothing gets through and nothing is lost.
    void carry() {
        for (const auto& room : rooms_)
            for (Device* player : room->players) player->carry();
    }
    double delay = 0;  // seconds

    std::function<void(int player, const std::string& method, const std::vector<std::string>& arguments)> onCall;

private:
    std::vector<std::shared_ptr<Device::Room>> rooms_;
    int lastID_ = 0;
};
