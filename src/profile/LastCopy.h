#pragma once
// What the online service has of this device's files. A copy has the share of each of the player's devices in it, with
// the number of that device's last copy. So one sees whether he has done something elsewhere that is missing here, and
// whether what was sent from here is known there, whatever answers were lost.
#include <atomic>
#include <memory>
#include <vector>

#include "profile/OwnChanges.h"

namespace copied {
// The sync record as the service has it, with all that it stands for: of several files each could be of another device,
// when two write at once.
struct SavedPlayerStuffData : ::SavedPlayerStuffData {
    Kingdom Whole;  // nobody's in a copy of an older version, which has the other files alone
    FIELDS_AFTER(::SavedPlayerStuffData, Whole)
};
}  // namespace copied

// What is kept of it on the device.
struct KnownCopies : SaveGame {
    std::string Device;          // its name in the shares
    std::vector<Kingdom> Known;  // sent from here or taken from there, the newest last
    FIELDS_AFTER(SaveGame, Device, Known)
};

class LastCopy {  // a part of the world
public:
    LastCopy();

    // All that the player has, as a new copy. It may go once that is on the disk.
    copied::SavedPlayerStuffData make();
    bool isKept() const { return *isKept_; }

    // The record that the service has. Answers how far it is: the greater one wins, and one that has what is missing
    // here is always further on.
    std::uint64_t see(const copied::SavedPlayerStuffData& there);
    bool isWhole() const;  // the service has all that the player has done

    // This device goes on from what is there, together with what has been done here meanwhile.
    Kingdom take(Kingdom there);

private:
    const Kingdom* common() const;
    void add(Kingdom copy);
    void addLastCopy();

    KnownCopies known_;
    std::vector<Share> there_;
    std::shared_ptr<std::atomic<bool>> isKept_ = std::make_shared<std::atomic<bool>>(false);
};
