#pragma once
// The online service inside the game, on a thread of its own: no port, no network. Worlds that share one meet there.
#include <functional>
#include <memory>
#include <thread>

#include "engine/base/Files.h"
#include "server/core/FolderLock.h"
#include "server/core/Service.h"

namespace server {

class EmbeddedService {
public:
    // Keeps its data in that folder; in memory where it is empty, or nothing can be written there and beside it.
    explicit EmbeddedService(engine::files::Path folder = {});
    ~EmbeddedService();
    EmbeddedService(const EmbeddedService&) = delete;

    // False while another program holds the folder, or its data can't be used. Tries again at each call.
    bool start();
    bool isBroken() const { return isBroken_; }  // nobody holds the folder, but its data can't be used
    // Runs a call with the service on its thread; nothing happens when it has not started.
    void post(std::function<void(Service&)> call);

private:
    void work();

    const engine::files::Path folder_;
    std::unique_ptr<FolderLock> lock_;
    bool isBroken_ = false;
    WorkQueue<std::function<void()>> calls_;
    std::unique_ptr<Service> service_;
    std::jthread thread_;
};

}  // namespace server
