/*
 * Runs saving jobs one after another on a thread that the first job starts. add() queues a job
 * under the mutex and wakes run(), while wait() blocks until the queue is empty. What the jobs log
 * gathers in lines_ until step() writes it on the caller's thread.
 */
#include "services/SaveQueue.h"

#include <utility>

#include "engine/scene/World.h"

SaveQueue::~SaveQueue() {
    if (!thread_.joinable()) return;
    wait();
    {
        std::lock_guard lock(mutex_);
        // Set under the mutex, or run() could miss it between its check and its sleep.
        isEnding_ = true;
    }
    wake_.notify_one();
    thread_.join();
    // The thread has ended, so this writes the last lines it left.
    step();
}

void SaveQueue::add(Job job) {
    {
        std::lock_guard lock(mutex_);
        jobs_.push_back(std::move(job));
    }
    if (!thread_.joinable()) thread_ = std::thread([this] { run(); });
    wake_.notify_one();
}

void SaveQueue::addLong(std::string_view, Job job) { add(std::move(job)); }

void SaveQueue::addParts(std::function<bool()> part) {
    add([part = std::move(part)] {
        while (part()) {
        }
    });
}

void SaveQueue::wait() {
    std::unique_lock lock(mutex_);
    engine::files::diskWaits() += static_cast<int>(jobs_.size());
    done_.wait(lock, [this] { return jobs_.empty(); });
}

void SaveQueue::step() {
    std::vector<engine::log::Line> lines;
    {
        std::lock_guard lock(mutex_);
        lines.swap(lines_);
    }
    for (const engine::log::Line& line : lines)
        line.isError ? engine::log::writeError(line.text) : engine::log::writeInfo(line.text);
}

void SaveQueue::run() {
    engine::World::Use use(world_);
    std::unique_lock lock(mutex_);
    for (;;) {
        wake_.wait(lock, [this] { return isEnding_ || !jobs_.empty(); });
        if (jobs_.empty()) return;
        const Job job = std::move(jobs_.front());
        // Jobs can be added while this one runs. Its entry stays in the queue until it is done, so
        // wait() covers it too.
        lock.unlock();
        engine::log::Capture log;
        try {
            job();
        } catch (const std::exception& error) {
            engine::log::error("Saving failed: ", error.what());
        }
        lock.lock();
        lines_.insert(lines_.end(), log.lines().begin(), log.lines().end());
        jobs_.pop_front();
        if (jobs_.empty()) done_.notify_all();
    }
}
