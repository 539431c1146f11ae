#pragma once
// What the online service has of this device's files. Each copy counts those of every device that it contains. So one
// sees whether the player has done something elsewhere that is missing here, and whether what was sent from here is
// known there, whatever answers were lost.
#include <optional>
#include <vector>

#include "profile/OwnChanges.h"

struct SentCopy {
    int Number = 0;
    Kingdom State;
    FIELDS(Number, State)
};

// What is kept of it on the device.
struct KnownCopies : SaveGame {
    std::string Device;  // its name in the counts
    int Number = 0;      // of the last copy that was sent from here
    // The first one is known to the service, or came from there. Of those behind it nobody knows yet.
    std::vector<SentCopy> Copies;
    FIELDS_AFTER(SaveGame, Device, Number, Copies)
};

class LastCopy {  // a part of the world
public:
    LastCopy();

    void send(Kingdom kingdom);                      // it is on its way from now on
    void count(SavedPlayerStuffData& own) const;     // that one too, in the record that goes with it
    void settle(const SavedPlayerStuffData& there);  // by the record that the service has
    static bool hasMore(const SavedPlayerStuffData& there, const SavedPlayerStuffData& own);
    bool isWhole(const Kingdom& own) const;  // the service has all that the player has done

    // This device goes on from there. What it has done since the last copy that they had in common is added first.
    bool addWhatIsMissing(Kingdom& there) const;
    void take(Kingdom there);

private:
    void save() const;
    KnownCopies known_;
};
