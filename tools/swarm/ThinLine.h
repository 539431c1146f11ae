#pragma once
// Lines as phones have them at the edge of their network: slow, long, and packets get lost. TCP notices, so what it
// does about that is part of the picture. The process moves to a network of its own, which takes root, or a system that
// lets everybody have one; programs that it starts from then on come with it.
//
//   ThinLine line({.rate = 50'000, .delay = 0.05, .loss = 0.03});
//   listen at ThinLine::kService, and let each device connect to its own ThinLine::placeFor(number)
#include <atomic>
#include <string>
#include <thread>

class ThinLine {
public:
    struct Quality {
        double rate = 0;   // bytes a second each way, for all connections of a device; 0: any number
        double delay = 0;  // seconds each way
        double loss = 0;   // part of all packets
    };
    static constexpr const char* kService = "10.7.0.1:7780";
    static std::string placeFor(int device);

    explicit ThinLine(Quality quality);  // throws a std::system_error; before the process has other threads
    ~ThinLine();

private:
    void carry();

    const Quality quality_;
    int tunnel_ = -1;
    std::atomic<bool> isOver_ = false;
    std::thread thread_;
};
