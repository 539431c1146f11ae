#pragma once
// One of the player's devices: all of the game that keeps his kingdom, sends it and compares it, but no pictures.
#include "profile/PlayerData.h"
#include "tools/devices/Network.h"

class Device {
public:
    // Its clock is wrong by that much.
    Device(Network& network, std::string name, engine::TimeSpan ahead = {})
        : name(std::move(name)), network_(network), ahead_(ahead) {}
    ~Device() { close(); }

    // The first device begins an account, others sign in to it.
    void begin();
    void join(const Device& first);

    bool isOpen() const { return world_ != nullptr; }
    void open();
    void close();
    void pause(bool isInBackground) { world_->setPaused(isInBackground); }
    void step();  // a frame, and what it writes
    // The power fails after so many more writes to the disk.
    void failAfter(int writes);
    bool hasFailed() const { return hasFailed_; }
    // While this is so nothing can be written.
    bool isFull = false;
    // Of a closed one: the player has saved its files somewhere, and somebody puts them on a device again.
    void copyFilesTo(const engine::files::Path& folder) const;
    void takeFilesFrom(const engine::files::Path& folder);

    // In the menu the game compares its kingdom with the service's, and starts anew with that one where it is newer.
    void show(std::string_view scene);
    bool isFree() const { return isFree_; }  // for the player to do something there
    std::string_view scene() const { return world_->sceneName(); }

    template <class Act>
    auto act(Act call) const {
        const engine::World::Use use(*world_);
        return call(*PlayerData::Instance);
    }

    const std::string name;
    Line line = Line::GOOD;

private:
    void build(const std::string& scene);
    template <class Call>
    void ask(Call call);  // and wait for the answer
    void belongToAccount();
    void advanceClock();  // it went on while the device slept
    engine::files::Path saves() const { return folder_.path() / "saves"; }
    engine::files::Path saved() const { return folder_.path() / "saved"; }  // when the power failed

    Network& network_;
    const engine::TimeSpan ahead_;
    engine::files::TemporaryFolder folder_;
    std::unique_ptr<engine::World> world_;
    bool isFree_ = false;
    std::atomic<bool> hasFailed_ = false;
};
