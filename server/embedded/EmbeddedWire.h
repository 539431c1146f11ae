#pragma once
#include <mutex>

#include "engine/scene/World.h"
#include "online/wire/Wire.h"
#include "server/embedded/EmbeddedService.h"

namespace server {

class EmbeddedWire : public online::Wire {
public:
    EmbeddedWire(engine::World& world, std::shared_ptr<EmbeddedService> service);
    ~EmbeddedWire() override;
    void ask(online::Request request, std::function<void(online::Answer)> done) override;
    std::unique_ptr<online::PlayLine> openPlay(online::PlayListener& listener, const std::string& node,
                                               const std::string& key) override;
    int checkDependencies() override;

    // The way back to the world, for as long as that is there.
    class Return {
    public:
        explicit Return(engine::World& world) : world_(&world) {}
        void post(std::function<void()> call);
        void end();

    private:
        std::mutex mutex_;
        engine::World* world_;
    };

private:
    std::shared_ptr<EmbeddedService> service_;
    std::shared_ptr<Return> return_;
};

}  // namespace server
