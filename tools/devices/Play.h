#pragma once
// Some days of a player with several devices, on bad lines, with power cuts and devices that are put away in the middle
// of everything.
#include <functional>
#include <optional>

#include "tools/devices/Device.h"
#include "tools/devices/Ledger.h"

class Play {
public:
    struct Options {
        int turns = 25;
        bool isReal = false;  // all devices live through the same time; otherwise those that he doesn't use sleep
        bool isTold = false;
    };
    Play(std::uint64_t seed, const Options& options);
    // What is wrong in the end, on each of them.
    std::vector<std::string> run();

private:
    void turn(Device& device);
    void begin(Device& device);
    void leave(Device& device);  // in one of these ways
    void fight(Device& device);
    void leaveOpen(Device& device);
    void glance(Device& device);
    void putAway(Device& device);
    void losePower(Device& device);
    void rest(Device& device);
    void useBackup(Device& device);
    void visit(Device& device);
    void act(Device& device, const std::function<std::string_view(PlayerData&)>& deed);
    void pass(Device& device, float seconds);
    void check(Device& device);
    void tell(const Device& device, std::string_view what) const;

    const Options options_;
    engine::Random dice_;
    Network network_{dice_};
    std::vector<std::unique_ptr<Device>> devices_;
    std::optional<Ledger> ledger_;
    engine::files::TemporaryFolder backups_;  // a folder for each device
    std::string first_;                       // kingdom that was looked at
    std::vector<std::string> faults_;
};
