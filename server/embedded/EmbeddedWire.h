/*
 * Declares the Wire by which the game reaches a service in its own process instead of one across
 * the network.
 */
#pragma once
#include "online/client/WayBack.h"
#include "server/embedded/EmbeddedService.h"

namespace server {

class EmbeddedWire : public online::Wire {
public:
    EmbeddedWire(engine::World& world, std::shared_ptr<EmbeddedService> service)
        : service_(std::move(service)), back_(std::make_shared<online::WayBack>(world)) {}
    // Others may still hold a share of the WayBack, so letting go of it is not enough and it has
    // to be told.
    ~EmbeddedWire() override { back_->end(); }
    void ask(online::Request request, std::function<void(online::Answer)> done) override;
    std::unique_ptr<online::PlayLine> openPlay(online::PlayListener& listener, const std::string& node,
                                               const std::string& key) override;
    int checkDependencies() override;

private:
    std::shared_ptr<EmbeddedService> service_;
    std::shared_ptr<online::WayBack> back_;
};

}  // namespace server
