/*
 * Plays one account at random on several devices and collects what is wrong in the end. The
 * constructor founds the account on the first device and signs the others in; run takes the turns,
 * lets everything arrive and then opens each device again until all should agree. Every deed goes
 * through act, which keeps the ledger, and the devices live only through pass. The network draws
 * from the same dice, so one draw more or less anywhere changes the whole play of a seed.
 */
#include "tools/devices/Play.h"

#include <iostream>

#include "engine/base/Json.h"
#include "names/GameSettings.h"
#include "tools/devices/Deeds.h"

namespace {

// The quiet time is a little longer than the ten seconds after which the network's devices give
// up, so a lost request has failed by its end.
constexpr float kLongestVisit = 60, kQuiet = 11;  // seconds
constexpr int kPlenty = 100'000;

// But for what goes on by itself on each device.
std::string kingdomOf(const PlayerData& player) {
    // A copy, so that clearing what differs by nature leaves the player's own data alone.
    SavedPlayerData profile = player.PlayerDataFile;
    profile.TotalPlayedTimeTicks = profile.RemainStaminaForEnterBattle = 0;
    profile.LastestTimeGiveStamina = {};
    profile.Copies.clear();
    profile.LastGains.clear();
    return engine::json::toText(profile) + engine::json::toText(player.PlayerDecksData);
}

// Shows 100 characters of each text around the first difference. If they part at 120, both pieces
// begin at 70; if they part at 20, at the start.
std::string difference(const std::string& a, const std::string& b) {
    constexpr std::size_t kBefore = 50, kAll = 100;
    const std::size_t same = static_cast<std::size_t>(std::ranges::mismatch(a, b).in1 - a.begin());
    const std::size_t from = same - std::min(same, kBefore);
    return engine::join(a.substr(from, kAll), " | ", b.substr(std::min(from, b.size()), kAll));
}

}  // namespace

Play::Play(std::uint64_t seed, const Options& options) : options_(options), dice_(seed) {
    const int count = dice_.within(2, 4);
    for (int i = 0; i < count; ++i) {
        // Half of the clocks are right, the others wrong by up to 30 hours either way.
        const auto ahead = engine::TimeSpan::hours(dice_.chance(50) ? 0 : dice_.within(-30, 30));
        devices_.push_back(std::make_unique<Device>(network_, std::string(1, static_cast<char>('A' + i)), ahead));
        Device& device = *devices_.back();
        // The first device is closed by the time others join, but its files are still there to
        // copy the key from.
        i == 0 ? device.begin() : device.join(*devices_[0]);
        if (i == 0)
            device.act([this, isPoor = dice_.chance(20)](PlayerData& player) {
                // Given before the ledger takes its first snapshot, so this is what he starts with
                // and not a gain.
                for (auto add : {&PlayerData::AddGems, &PlayerData::AddCoin, &PlayerData::AddTalentStone})
                    (player.*add)(isPoor ? 60 : kPlenty);
                player.PlayerDataFile.TrophyEXP = isPoor ? 0 : kPlenty;
                ledger_.emplace(Possessions::of(player), isPoor);
            });
        // Gives the first device time to send its kingdom before the next one downloads it.
        pass(device, kQuiet);
        device.close();
    }
}

std::vector<std::string> Play::run() {
    for (int i = 0; i < options_.turns; ++i)
        turn(*devices_[static_cast<std::size_t>(dice_.below(0, static_cast<int>(devices_.size())))]);
    for (const auto& device : devices_) {
        device->close();
        device->line = Line::GOOD;
    }
    // Requests of closed devices can still change the service, so they have to arrive before the
    // rounds begin.
    network_.deliverAll();
    // In the first round a device sees only what those before it have sent. What the last one
    // brings reaches the first in the second round, and the third one checks.
    for (const bool isLast : {false, false, true})
        for (const auto& device : devices_) {
            device->open();
            visit(*device);
            pass(*device, kQuiet);
            if (isLast) check(*device);
            device->close();
        }
    return faults_;
}

void Play::turn(Device& device) {
    // Otherwise the line stays as it was in this device's last turn.
    if (dice_.chance(30)) device.line = dice_.chance(50) ? Line::GOOD : static_cast<Line>(dice_.below(0, kLines));
    begin(device);
    // Only now, so that starting and the first visit can write; it ends before he leaves the
    // device.
    device.isFull = dice_.chance(5);
    for (int i = dice_.below(0, 6); i > 0; --i) {
        act(device, [this](PlayerData& player) { return doSomething(player, dice_); });
        // Half of the pauses are so short that the next deed comes while the last one is still
        // being sent.
        pass(device, dice_.real(0, dice_.chance(50) ? 0.2f : 8));
    }
    device.isFull = false;
    leave(device);
}

// It may be open still, with what it showed when he turned to another one.
void Play::begin(Device& device) {
    if (!device.isOpen()) {
        tell(device, "starts");
        device.open();
        visit(device);
    } else if (device.scene() == SCENE_NAME::GAMEPLAY) {
        act(device, [this](PlayerData& player) {
            // The battle ends before the menu is shown, so that the comparison there already knows
            // its result.
            endBattle(player, dice_);
            return "ends a battle";
        });
        pass(device, dice_.real(0, 6));
        visit(device);
    } else if (dice_.chance(50)) {
        visit(device);
    }
}

void Play::leave(Device& device) {
    // A way is as likely as it is often here: a battle has 3 of 13 chances, a backup 1.
    constexpr std::array kWays{&Play::fight,     &Play::fight,  &Play::fight,    &Play::leaveOpen, &Play::leaveOpen,
                               &Play::glance,    &Play::glance, &Play::putAway,  &Play::putAway,   &Play::losePower,
                               &Play::losePower, &Play::rest,   &Play::useBackup};
    (this->*kWays[static_cast<std::size_t>(dice_.below(0, static_cast<int>(kWays.size())))])(device);
}

void Play::fight(Device& device) {
    act(device, [](PlayerData& player) {
        beginBattle(player);
        return "begins a battle";
    });
    // The scene is the only mark of a running battle; begin looks for it in this device's next
    // turn.
    device.show(SCENE_NAME::GAMEPLAY);
    pass(device, dice_.real(0, 20));
}

void Play::leaveOpen(Device&) {}

void Play::glance(Device& device) {
    tell(device, "is looked at again after a message");
    // No frame runs between the two, so the game has to cope with both at once.
    device.pause(true);
    device.pause(false);
    visit(device);
}

void Play::putAway(Device& device) {
    tell(device, "is put away and ends");
    device.pause(true);
    // Closed without another frame, so what was just asked is still on its way.
    device.close();
}

void Play::losePower(Device& device) {
    tell(device, "loses its power");
    device.failAfter(dice_.below(0, 12));
    // Ends early when the power fails. If too little is written for that, close ends the game
    // without a pause first.
    pass(device, dice_.real(0, 10));
    device.close();
}

void Play::rest(Device& device) {
    tell(device, "rests");
    pass(device, kQuiet);
}

// The first time he makes one, later it is put back. Until then everything has gone up.
void Play::useBackup(Device& device) {
    device.line = Line::GOOD;
    network_.deliverAll();  // the device waits for answers, and what others have sent may come before its copy
    // The first visit may begin anew with the service's kingdom; the second compares what came of
    // it.
    for (int i = 0; i < 2; ++i) {
        visit(device);
        pass(device, kQuiet);
    }
    putAway(device);
    const engine::files::Path backup = backups_.path() / device.name;
    const bool isThere = engine::files::exists(backup);
    // Copied only now that the device is closed. The ledger is not set back with the old files, so
    // the device has to get everything newer from the service.
    isThere ? device.takeFilesFrom(backup) : device.copyFilesTo(backup);
    tell(device, isThere ? "has the files of a backup again" : "is backed up");
}

// Needs a device that has power: after a failure pass lets no time go by, and the loop would
// neither see the menu nor reach its end.
void Play::visit(Device& device) {
    device.show(SCENE_NAME::MENU);
    const double latest = network_.time() + kLongestVisit;
    do pass(device, engine::kStep);
    while (!device.isFree() && network_.time() < latest);
    if (!device.isFree()) faults_.push_back(device.name + " shows no menu");
}

void Play::act(Device& device, const std::function<std::string_view(PlayerData&)>& deed) {
    device.act([&](PlayerData& player) {
        const Possessions before = Possessions::of(player);
        const std::string_view name = deed(player);
        // Written before it is booked, so the ledger counts no deed that a later power cut could
        // take back.
        player.flush();
        const Possessions after = Possessions::of(player);
        ledger_->note(before, after);
        if (!name.empty()) tell(device, engine::join(name, changes(before, after)));
    });
}

// The network goes first, so a device sees in the same frame what has just arrived. Unless isReal
// is set, other open devices stand still while the network's time goes on, and they catch up at
// their next step. Less than half a frame passes nothing.
void Play::pass(Device& device, float seconds) {
    for (int i = engine::roundToInt(seconds / engine::kStep); i > 0 && !device.hasFailed(); --i) {
        network_.step();
        for (const auto& other : devices_)
            if (other->isOpen() && (options_.isReal || other.get() == &device)) other->step();
    }
}

void Play::check(Device& device) {
    device.act([&](PlayerData& player) {
        for (const std::string& fault : ledger_->faults(Possessions::of(player)))
            faults_.push_back(engine::join(device.name, ": ", fault));
        const std::string kingdom = kingdomOf(player);
        // The first device that is checked sets the measure for the others. The ledger finds what
        // all have lost alike, this finds where they differ.
        if (first_.empty()) first_ = kingdom;
        if (first_ != kingdom) faults_.push_back(engine::join(device.name, " differs: ", difference(first_, kingdom)));
    });
}

void Play::tell(const Device& device, std::string_view what) const {
    if (options_.isTold) std::cout << engine::join(network_.time(), "  ", device.name, ' ', what) << std::endl;
}
