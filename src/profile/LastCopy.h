#pragma once
// What the online service has of this device's files. Each copy counts those of every device that it contains. So one
// sees whether the player has done something elsewhere that is missing here, and whether what was sent from here is
// known there, whatever answers were lost.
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

struct KnownCopy {
    std::vector<CopiesOfDevice> Copies;  // that it contains
    Kingdom State;
    FIELDS(Copies, State)
};

// What is kept of it on the device.
struct KnownCopies : SaveGame {
    std::string Device;            // its name in the counts
    int Number = 0;                // of the last copy that was sent from here
    std::vector<KnownCopy> Known;  // sent from here or taken from there, the newest last
    FIELDS_AFTER(SaveGame, Device, Number, Known)
};

class LastCopy {  // a part of the world
public:
    LastCopy();

    // All that the player has, with this copy's own count in his record; it is on its way from now on.
    copied::SavedPlayerStuffData send(const Kingdom& own, SavedPlayerStuffData& record);

    void see(SavedPlayerStuffData& there);  // the record that the service has
    static bool hasMore(const SavedPlayerStuffData& there, const SavedPlayerStuffData& own);
    bool isWhole(const Kingdom& own) const;  // the service has all that the player has done

    // This device goes on from what is there, together with what it has done since the last copy that both had.
    Kingdom take(SavedPlayerStuffData& record, const Kingdom& there);

private:
    const KnownCopy* common() const;
    void add(KnownCopy copy);
    void count(SavedPlayerStuffData& record) const;  // it contains all that was sent from here

    KnownCopies known_;
    SavedPlayerStuffData there_;
};
