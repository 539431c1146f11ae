// Files lie in the page's memory, where writing takes no time, and a page at home has no threads.
#include "services/SaveQueue.h"

#include "engine/scene/World.h"

SaveQueue::~SaveQueue() = default;

void SaveQueue::add(Job job) {
    engine::World::Use use(world_);
    try {
        job();
    } catch (const std::exception& error) {
        engine::log::error("Saving failed: ", error.what());
    }
}

void SaveQueue::addLong(Job job) { jobs_.push_back(std::move(job)); }

void SaveQueue::wait() {
    while (!jobs_.empty()) {
        Job job = std::move(jobs_.front());
        jobs_.pop_front();
        add(std::move(job));
    }
}

void SaveQueue::report() {}
