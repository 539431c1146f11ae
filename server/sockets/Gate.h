#pragma once
// How much of the service one address may take for itself. It belongs to the server's thread.
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>

#include "server/core/Limits.h"

namespace server {

class Gate {
public:
    using Pass = std::shared_ptr<void>;  // whoever lets it go has left

    explicit Gate(std::function<void(std::function<void()>)> later);
    ~Gate();
    Gate(const Gate&) = delete;

    // For a connection; null when it is one too many.
    Pass enter(const std::string& address, const Limits& limits);
    // For a file on its way, which takes memory as long as the device doesn't fetch it. At once, or when others are
    // through; `player`: anything that tells him from others.
    void carry(const std::string& address, const std::string& player, const Limits& limits,
               std::function<void(Pass)> go);

private:
    struct Waiting {
        std::string address, player;
        int most, mostOfAddress;
        std::function<void(Pass)> go;
    };
    struct State;
    static Pass pass(const std::shared_ptr<State>& state, const Waiting& waiting);

    const std::shared_ptr<State> state_;  // passes may outlive the gate
    Meter greetings_{60};
};

}  // namespace server
