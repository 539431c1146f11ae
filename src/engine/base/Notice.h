#pragma once
#include <functional>
#include <utility>
#include <vector>

namespace engine {

// Calls everybody who subscribed, in that order. Subscribers may come and go while it is being sent; new ones wait for
// the next time.
template <class... Args>
class Notice {
public:
    using Subscription = int;  // 0 is none

    Subscription subscribe(std::function<void(Args...)> call) {
        entries_.emplace_back(++last_, std::move(call));
        return last_;
    }
    void unsubscribe(Subscription which) {
        for (auto& [number, call] : entries_)
            if (number == which) number = 0;
        if (!sending_) tidy();
    }
    void unsubscribeAll() {
        for (auto& entry : entries_) entry.first = 0;
        if (!sending_) tidy();
    }
    bool empty() const { return entries_.empty(); }

    void send(Args... args) {
        Sending sending(*this);
        for (std::size_t i = 0, count = entries_.size(); i < count; ++i) {
            if (!entries_[i].first) continue;
            auto call = entries_[i].second;  // the list may grow while it runs
            call(args...);
        }
    }

private:
    struct Sending {
        explicit Sending(Notice& notice) : notice(notice) { ++notice.sending_; }
        ~Sending() {
            if (--notice.sending_ == 0) notice.tidy();
        }
        Notice& notice;
    };
    void tidy() {
        std::erase_if(entries_, [](const auto& entry) { return !entry.first; });
    }

    std::vector<std::pair<Subscription, std::function<void(Args...)>>> entries_;
    Subscription last_ = 0;
    int sending_ = 0;
};

}  // namespace engine
