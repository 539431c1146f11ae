#pragma once
// The services of several regions. The first play line tries all of them at once and keeps the first to answer; every
// later one goes there too, since that is where the seat is.
#include <memory>
#include <vector>

#include "online/wire/Wire.h"

namespace online {

class RegionsWire : public Wire {
public:
    explicit RegionsWire(std::vector<std::shared_ptr<Wire>> regions) : regions_(std::move(regions)) {}
    void ask(Request request, std::function<void(Answer)> done) override;
    std::unique_ptr<PlayLine> openPlay(PlayListener& listener, const std::string& node,
                                       const std::string& key) override;

private:
    class Race;
    const std::vector<std::shared_ptr<Wire>> regions_;  // one at least
    const std::shared_ptr<Wire*> nearest_ = std::make_shared<Wire*>();
};

}  // namespace online
