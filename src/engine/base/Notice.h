#pragma once
#include <functional>
#include <utility>
#include <vector>

#include "engine/base/Ref.h"

namespace engine {

// Calls everybody who subscribed, in that order. Subscribers may come and go while it is being sent; new ones wait for
// the next time. A subscription ends with its owner.
template <class... Args>
class Notice {
public:
    void subscribe(const Referable& owner, std::function<void(Args...)> call) {
        entries_.push_back({owner, std::move(call)});
    }

    void send(Args... args) {
        Sending sending(*this);
        for (std::size_t i = 0, count = entries_.size(); i < count; ++i) {
            if (entries_[i].owner.isOver()) continue;
            auto call = entries_[i].call;  // the list may grow while it runs
            call(args...);
        }
    }

private:
    struct Entry {
        Existence owner;
        std::function<void(Args...)> call;
    };
    struct Sending {
        explicit Sending(Notice& notice) : notice(notice) { ++notice.sending_; }
        ~Sending() {
            if (--notice.sending_ == 0)
                std::erase_if(notice.entries_, [](const Entry& entry) { return entry.owner.isOver(); });
        }
        Notice& notice;
    };

    std::vector<Entry> entries_;
    int sending_ = 0;
};

}  // namespace engine
