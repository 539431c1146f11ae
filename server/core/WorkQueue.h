#pragma once
// What threads hand to each other.
#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <vector>

namespace server {

template <class Work>
class WorkQueue {
public:
    void push(Work work) {
        {
            std::lock_guard lock(mutex_);
            waiting_.push_back(std::move(work));
        }
        more_.notify_one();
    }
    // What waits, `most` at once; waits for some, but no longer than told. Empty when there is none, or after close().
    std::vector<Work> take(std::size_t most, std::chrono::milliseconds longest = std::chrono::hours(1)) {
        std::unique_lock lock(mutex_);
        more_.wait_for(lock, longest, [&] { return closed_ || !waiting_.empty(); });
        std::vector<Work> taken;
        for (; !waiting_.empty() && taken.size() < most; waiting_.pop_front())
            taken.push_back(std::move(waiting_.front()));
        return taken;
    }
    // What was pushed before is still given out.
    void close() {
        {
            std::lock_guard lock(mutex_);
            closed_ = true;
        }
        more_.notify_all();
    }
    bool isOver() const {
        std::lock_guard lock(mutex_);
        return closed_ && waiting_.empty();
    }
    std::size_t size() const {
        std::lock_guard lock(mutex_);
        return waiting_.size();
    }

private:
    mutable std::mutex mutex_;
    std::condition_variable more_;
    std::deque<Work> waiting_;
    bool closed_ = false;
};

}  // namespace server
