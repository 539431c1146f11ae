#include "online/client/RegionsWire.h"

#include <algorithm>
#include <utility>

namespace online {

// A line to each region, until one is open.
class RegionsWire::Race : public PlayLine {
public:
    Race(const RegionsWire& wire, PlayListener& listener, const std::string& key)
        : nearest_(wire.nearest_), listener_(&listener) {
        for (const auto& region : wire.regions_) {
            runners_.push_back(std::make_unique<Runner>(*this, region.get()));
            runners_.back()->line = region->openPlay(*runners_.back(), "", key);
        }
    }
    void send(std::string text) override {
        if (winner_) winner_->line->send(std::move(text));
    }
    void close() override {
        listener_ = nullptr;
        for (const auto& runner : runners_) runner->line->close();
    }

private:
    struct Runner : PlayListener {
        Runner(Race& race, Wire* region) : race(race), region(region) {}
        void onOpen() override { race.won(*this); }
        void onText(std::string_view text) override {
            if (race.listener_) race.listener_->onText(text);
        }
        void onClosed() override {
            isOver = true;
            race.ended();
        }
        Race& race;
        Wire* const region;
        std::unique_ptr<PlayLine> line;
        bool isOver = false;
    };
    void won(Runner& winner) {
        winner_ = &winner;
        *nearest_ = winner.region;
        for (const auto& runner : runners_)
            if (runner.get() != &winner) runner->line->close();
        if (listener_) listener_->onOpen();
    }
    void ended() {
        const bool isOver = winner_ ? winner_->isOver
                                    : std::ranges::all_of(runners_, [](const auto& runner) { return runner->isOver; });
        if (!isOver) return;
        if (PlayListener* told = std::exchange(listener_, nullptr)) told->onClosed();
    }

    const std::shared_ptr<Wire*> nearest_;
    PlayListener* listener_;
    std::vector<std::unique_ptr<Runner>> runners_;
    Runner* winner_ = nullptr;
};

void RegionsWire::ask(Request request, std::function<void(Answer)> done) {
    (*nearest_ ? **nearest_ : *regions_[0]).ask(std::move(request), std::move(done));
}

std::unique_ptr<PlayLine> RegionsWire::openPlay(PlayListener& listener, const std::string& node,
                                                const std::string& key) {
    if (*nearest_) return (*nearest_)->openPlay(listener, node, key);
    return std::make_unique<Race>(*this, listener, key);
}

}  // namespace online
