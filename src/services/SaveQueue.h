#pragma once
// Writes saved files beside the running game, one after the other, so that no frame has to wait for the disk:
//
//   world().part<SaveQueue>().add([record] { return GameDataHelper::SavePlayerStuffData(record); });
//
// A job owns what it writes. Of the world it knows nothing but the data folder.
#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>

#include "engine/base/Log.h"

namespace engine {
class World;
}

class SaveQueue {
public:
    using Job = std::function<void()>;

    explicit SaveQueue(engine::World& world) : world_(world) {}
    ~SaveQueue();  // waits

    void add(Job job);
    // For what would hold up a frame where no thread works beside the game. There it is done when the next scene
    // begins, when the game goes to the background, or when somebody wants to read it; of several jobs with the same
    // name only the last.
    void addLong(std::string_view name, Job job);
    // For what shall be saved soon all the same: it is called again until it answers false, there for a few
    // milliseconds of each frame.
    void addParts(std::function<bool()> part);
    void wait();  // until every job is done
    bool isIdle() {
        std::lock_guard lock(mutex_);
        return jobs_.empty();
    }
    void step();  // every frame; also logs what the jobs had to say

private:
    void run();

    engine::World& world_;
    std::thread thread_;  // from the first job on
    std::mutex mutex_;
    std::condition_variable wake_, done_;
    std::deque<Job> jobs_;                          // the first one is at work
    std::map<std::string, Job, std::less<>> long_;  // only where no thread works
    std::deque<std::function<bool()>> parts_;       // there too
    std::vector<engine::log::Line> lines_;
    bool isEnding_ = false;
};
