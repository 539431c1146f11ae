#pragma once
// The threads that speak to the database. Each job is a transaction: all of it stays, or nothing.
#include <functional>
#include <span>
#include <thread>

#include "server/core/Database.h"
#include "server/core/WorkQueue.h"

namespace server {

class Store {
public:
    using Open = std::function<std::unique_ptr<Database>()>;
    using Job = std::function<void(Database&)>;
    using Done = std::function<void(bool isGood)>;

    // Opens the first connection here, so that what is wrong with it ends the start; throws a DatabaseError.
    Store(Open open, int threads);
    ~Store();  // after what waits is done
    Store(const Store&) = delete;

    // `done` comes on a thread of the database, once all is on disk or taken back. The job may run twice, when the
    // connection broke.
    void run(Job job, Done done);
    bool runNow(const Job& job);  // waits for it; never from one of the threads here
    std::size_t waiting() const { return queue_.size(); }

private:
    struct Entry {
        Job job;
        Done done;
        bool isGood = false;
    };
    void work(std::unique_ptr<Database> database);
    void write(Database& database, std::span<Entry> entries);
    void writeEach(Database& database, std::vector<Entry>& entries);

    Open open_;
    WorkQueue<Entry> queue_;
    std::vector<std::jthread> threads_;
};

}  // namespace server
