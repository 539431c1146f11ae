#pragma once
// How the other threads of a wire reach the game: every call comes on the game's thread, at the start of a later frame,
// and none once the wire has ended.
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>
#include <utility>

#include "engine/scene/World.h"
#include "online/wire/Wire.h"

namespace online {

class WayBack : public std::enable_shared_from_this<WayBack> {
public:
    explicit WayBack(engine::World& world) : world_(&world) {}
    // From any thread.
    void post(std::function<void()> call) {
        std::lock_guard lock(mutex_);
        if (world_) world_->post(std::move(call));
    }

    // The rest belongs to the game's thread. What is given here stays on it, since what a callback holds may have to
    // end there; only a number travels. The first answer counts.
    std::function<void(Answer)> answerTo(std::function<void(Answer)> done) {
        waiting_[++last_] = std::move(done);
        return [self = shared_from_this(), number = last_](Answer answer) {
            self->post([self, number, answer = std::move(answer)]() mutable {
                if (auto entry = self->waiting_.extract(number)) entry.mapped()(std::move(answer));
            });
        };
    }
    void end() {
        {
            std::lock_guard lock(mutex_);
            world_ = nullptr;
        }
        waiting_.clear();
    }

private:
    std::mutex mutex_;
    engine::World* world_;
    std::unordered_map<long long, std::function<void(Answer)>> waiting_;
    long long last_ = 0;
};

// The listener of a play line. The notices may come from any thread; hangUp() belongs to the game's.
class PlayNotices : public std::enable_shared_from_this<PlayNotices> {
public:
    PlayNotices(PlayListener& listener, std::shared_ptr<WayBack> back) : listener_(&listener), back_(std::move(back)) {}
    void opened() {
        back_->post([self = shared_from_this()] {
            if (self->listener_) self->listener_->onOpen();
        });
    }
    void text(std::string text) {
        back_->post([self = shared_from_this(), text = std::move(text)] {
            if (self->listener_) self->listener_->onText(text);
        });
    }
    void closed() {
        back_->post([self = shared_from_this()] {
            if (PlayListener* listener = std::exchange(self->listener_, nullptr)) listener->onClosed();
        });
    }
    bool isHeard() const { return listener_ != nullptr; }
    bool hangUp() { return std::exchange(listener_, nullptr) != nullptr; }  // false when it had ended before

private:
    PlayListener* listener_;
    std::shared_ptr<WayBack> back_;
};

}  // namespace online
