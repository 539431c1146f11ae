#include "server/embedded/EmbeddedService.h"

#include <unistd.h>

#include "engine/base/Log.h"
#include "server/core/SqliteDatabase.h"

namespace server {

EmbeddedService::EmbeddedService(engine::files::Path folder) : folder_(std::move(folder)) { start(); }

EmbeddedService::~EmbeddedService() { calls_.close(); }

bool EmbeddedService::start() {
    if (service_) return true;
    isBroken_ = false;
    engine::files::Path file;
    if (!folder_.empty()) {
        lock_ = std::make_unique<FolderLock>(folder_);
        if (lock_->isTaken()) return false;
        if (lock_->isHeld()) {
            file = folder_ / "service.db";
        } else {
            engine::log::error("The online service can't write in ", folder_.string());
            // Beside it lies the game's key to it. One that can't know the key would let a new one be written over it.
            isBroken_ = ::access(folder_.parent_path().c_str(), W_OK) == 0;
            if (isBroken_) return false;
        }
    }
    Service::Options options;
    options.open = [file] { return std::make_unique<SqliteDatabase>(file); };
    // Nobody else can come, so a search need not wait for him.
    options.firstSettings = {{"wait_time_us", "5"}};
    try {
        service_ = std::make_unique<Service>(std::move(options),
                                             [this](std::function<void()> call) { calls_.push(std::move(call)); });
    } catch (const std::exception& e) {
        engine::log::error(e.what());
        lock_.reset();
        isBroken_ = true;
        return false;
    }
    thread_ = std::jthread([this] { work(); });
    return true;
}

void EmbeddedService::post(std::function<void(Service&)> call) {
    if (service_) calls_.push([this, call = std::move(call)] { call(*service_); });
}

void EmbeddedService::work() {
    while (!calls_.isOver()) {
        for (auto& call : calls_.take(1000, std::chrono::milliseconds(250))) call();
        service_->tick();
    }
    service_.reset();
}

}  // namespace server
