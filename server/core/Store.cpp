/*
 * Carries jobs from a queue to the database and tells each caller how it went. run() only queues;
 * a thread in work() takes a batch, write() makes one transaction of it, and then each `done` is
 * called. If a batch fails as a whole, its jobs are tried one by one, and if the connection is
 * lost, the batch is tried once more on a new one. Closing the queue lets the threads finish what
 * waits before they are joined.
 */
#include "server/core/Store.h"

#include <future>

#include "engine/base/Log.h"
#include "server/core/Schema.h"

namespace server {

Store::Store(Open open, int threads) : open_(std::move(open)) {
    auto first = open_();
    prepareTables(*first);
    // The first thread goes on with the connection that made the tables. The others open theirs
    // when their first job comes.
    threads_.emplace_back([this, database = std::move(first)]() mutable { work(std::move(database)); });
    while (static_cast<int>(threads_.size()) < threads) threads_.emplace_back([this] { work(nullptr); });
}

Store::~Store() { queue_.close(); }

void Store::run(Job job, Done done) { queue_.push({std::move(job), std::move(done)}); }

// What the job throws doesn't reach the caller: it is logged, and false comes back.
bool Store::runNow(const Job& job) {
    std::promise<bool> result;
    run(job, [&](bool isGood) { result.set_value(isGood); });
    return result.get_future().get();
}

void Store::work(std::unique_ptr<Database> database) {
    while (!queue_.isOver()) {
        // A database of our own takes all that waits in one go, since it is the flush to disk that costs time.
        std::vector<Entry> entries = queue_.take(database && !database->isShared() ? 1000 : 1);
        for (int attempt = 1; !entries.empty(); ++attempt) {
            try {
                if (!database) database = open_();
                write(*database, entries);
                break;
            } catch (const LostDatabase& lost) {
                database.reset();
                engine::log::error(lost.what());
                // The first loss leads to another round with a new connection; after the second
                // the callers hear false.
                if (attempt == 2) break;
            } catch (const std::exception& e) {
                engine::log::error(e.what());
                if (entries.size() > 1) writeEach(*database, entries);
                break;
            }
        }
        for (Entry& entry : entries) entry.done(entry.isGood);
    }
}

// When a disk is full, those who only read still get their answers.
void Store::writeEach(Database& database, std::vector<Entry>& entries) {
    for (Entry& entry : entries) {
        try {
            write(database, {&entry, 1});
        } catch (const std::exception&) {
            // it has been logged for all of them
        }
    }
}

void Store::write(Database& database, std::span<Entry> entries) {
    const bool isAlone = entries.size() == 1;
    // IMMEDIATE takes the write lock at the start, where waiting for it works. A job that first
    // reads and then writes could otherwise be refused because another process wrote in between.
    database.run(database.isShared() ? "BEGIN" : "BEGIN IMMEDIATE");
    try {
        for (Entry& entry : entries) {
            // When B fails among A, B and C, only B is undone, and A and C are committed. ROLLBACK
            // TO leaves the savepoint standing, so the RELEASE below is needed in both cases.
            if (!isAlone) database.run("SAVEPOINT job");
            try {
                entry.job(database);
                entry.isGood = true;
            } catch (const LostDatabase&) {
                throw;
            } catch (const std::exception& e) {
                engine::log::error(e.what());
                database.run(isAlone ? "ROLLBACK" : "ROLLBACK TO job");
                if (isAlone) return;
            }
            if (!isAlone) database.run("RELEASE job");
        }
        database.run("COMMIT");
    } catch (...) {
        // Jobs that went well were in the same transaction and are lost with it.
        for (Entry& entry : entries) entry.isGood = false;
        try {
            database.run("ROLLBACK");
        } catch (const std::exception&) {
            // there was nothing left to take back
        }
        throw;
    }
}

}  // namespace server
