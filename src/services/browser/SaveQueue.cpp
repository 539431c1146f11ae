// Files lie in the page's memory, where writing takes no time, and a page at home has no threads.
#include <emscripten.h>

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

void SaveQueue::addLong(std::string_view name, Job job) { long_.insert_or_assign(std::string(name), std::move(job)); }

void SaveQueue::addParts(std::function<bool()> part) { parts_.push_back(std::move(part)); }

void SaveQueue::step() {
    constexpr double kSpare = 3;  // milliseconds of a frame
    for (const double end = emscripten_get_now() + kSpare; !parts_.empty() && emscripten_get_now() < end;) {
        bool goesOn = false;
        add([&] { goesOn = parts_.front()(); });
        if (!goesOn) parts_.pop_front();
    }
}

void SaveQueue::wait() {
    while (!parts_.empty()) step();
    while (!long_.empty()) add(std::move(long_.extract(long_.begin()).mapped()));
}
