/*
 * Counts the open connections of each address and the transfers of addresses and players, and
 * hands out a Pass for whoever is let in. The deleter of a Pass takes him off the counts again, so
 * nobody has to report that he leaves. enter() refuses at once, carry() queues whoever finds no
 * place, and a transfer that ends has the queue walked again through `later`.
 */
#include "server/sockets/Gate.h"

#include <algorithm>
#include <utility>

namespace server {

namespace {

using Counts = std::unordered_map<std::string, int>;

int countOf(const Counts& counts, const std::string& who) {
    const auto found = counts.find(who);
    return found == counts.end() ? 0 : found->second;
}

void leave(Counts& counts, const std::string& who) {
    if (--counts[who] == 0) counts.erase(who);
}

}  // namespace

struct Gate::State {
    std::function<void(std::function<void()>)> later;
    Counts connections, transfers;  // of an address; transfers also of a player, after a blank
    std::deque<Waiting> waiting;
    bool isCalling = false;

    // Those who may go now; who came first goes first.
    static void call(const std::shared_ptr<State>& state) {
        state->isCalling = false;
        // The queue is taken out first, because go() may call carry() or drop its pass, and both
        // look at state->waiting while this loop runs. Whoever is still over a limit is queued
        // again and doesn't hold up those behind him.
        std::deque<Waiting> waiting = std::exchange(state->waiting, {});
        for (Waiting& next : waiting)
            if (Pass pass = Gate::pass(state, next))
                next.go(std::move(pass));
            else
                state->waiting.push_back(std::move(next));
    }
};

Gate::Gate(std::function<void(std::function<void()>)> later) : state_(std::make_shared<State>()) {
    state_->later = std::move(later);
}

// Passes that outlive the gate find an empty queue and so don't use `later` any more.
Gate::~Gate() { const auto forgotten = std::exchange(state_->waiting, {}); }

Gate::Pass Gate::enter(const std::string& address, const Limits& limits) {
    if (countOf(state_->connections, address) >= limits.connections || greetings_.wait(address, limits.greetings) ||
        greetings_.wait("", limits.all_greetings))
        return nullptr;
    ++state_->connections[address];
    // The pointer is never followed; it only has to be non-null, so that the Pass tests true.
    return Pass(state_.get(), [state = state_, address](void*) { leave(state->connections, address); });
}

Gate::Pass Gate::pass(const std::shared_ptr<State>& state, const Waiting& waiting) {
    const std::string player = waiting.address + ' ' + waiting.player;
    if (countOf(state->transfers, waiting.address) >= waiting.mostOfAddress ||
        countOf(state->transfers, player) >= waiting.most)
        return nullptr;
    ++state->transfers[waiting.address];
    ++state->transfers[player];
    return Pass(state.get(), [state, address = waiting.address, player](void*) {
        leave(state->transfers, address);
        leave(state->transfers, player);
        // Of several passes that go before the walk has begun, only the first asks for it.
        if (!state->waiting.empty() && !std::exchange(state->isCalling, true))
            state->later([state] { State::call(state); });
    });
}

void Gate::carry(const std::string& address, const std::string& player, const Limits& limits,
                 std::function<void(Pass)> go) {
    Waiting asked{address, player, limits.transfers, limits.address_transfers, std::move(go)};
    if (Pass pass = Gate::pass(state_, asked))
        asked.go(std::move(pass));
    else
        state_->waiting.push_back(std::move(asked));
}

}  // namespace server
