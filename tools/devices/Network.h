#pragma once
// The real online service with the lines of a player's devices, in one process and on one clock: what is on its way
// comes in an order that the dice have drawn, so that the same seed plays the same again.
#include <atomic>
#include <map>

#include "engine/base/Random.h"
#include "engine/scene/World.h"
#include "online/wire/Wire.h"
#include "server/core/Service.h"

// What becomes of a device's requests.
enum class Line { GOOD, NONE, LOSES_REQUESTS, LOSES_ANSWERS, LATE, TWICE, REFUSED };
constexpr int kLines = 7;

class Network {
public:
    explicit Network(engine::Random& dice);
    Network(const Network&) = delete;

    void step();                                                                 // a frame
    double time() const { return static_cast<double>(frame_) * engine::kStep; }  // seconds
    void deliverAll();                                                           // whatever is still on its way
    // Both are looked at whenever the device asks for something.
    std::shared_ptr<online::Wire> wireOf(engine::World& world, const Line& line, const std::atomic<bool>& isOff);

private:
    class Wire;
    void send(const online::Request& request, Line line, const std::function<void(online::Answer)>& done);
    online::Answer answerTo(const online::Request& request);
    void after(float seconds, std::function<void()> call);

    engine::Random& dice_;
    server::WorkQueue<std::function<void()>> calls_;  // the service's own
    server::Service service_;
    long frame_ = 0;
    std::multimap<long, std::function<void()>> onTheWay_;  // by the frame in which it arrives
};
