#pragma once
// What the online service has of this device's files. Each copy counts those of every device that it contains. So one
// sees whether the player has done something elsewhere that is missing here, and whether what was sent from here is
// known there, whatever answers were lost. The counts stand in the profile itself: a game that is cut off leaves both
// or neither.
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
    std::string Device;          // its name in the counts
    int Number = 0;              // of the last copy that was made here
    std::vector<Kingdom> Known;  // sent from here or taken from there, the newest last
    FIELDS_AFTER(SaveGame, Device, Number, Known)
};

class LastCopy {  // a part of the world
public:
    LastCopy();

    // All that the player has, with the count of this copy. It may go once that is on the disk.
    copied::SavedPlayerStuffData make();
    bool isKept() const { return *isKept_; }

    // The record that the service has. Answers how far it is: the greater one wins, and one that has what is missing
    // here is always further on.
    std::uint64_t see(const copied::SavedPlayerStuffData& there);
    bool isWhole() const;  // the service has all that the player has done

    // This device goes on from what is there, together with what it has done since the last copy that both had.
    Kingdom take(Kingdom there);

private:
    const Kingdom* common() const;
    void add(Kingdom copy);

    KnownCopies known_;
    std::vector<CopiesOfDevice> there_;
    std::shared_ptr<std::atomic<bool>> isKept_ = std::make_shared<std::atomic<bool>>(false);
};
