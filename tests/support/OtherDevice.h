#pragma once
// Another device of the player, with an older version of the game.
#include "profile/PlayerData.h"
#include "services/CloudFiles.h"

namespace player {

// It has just sent what this device has now.
template <class Done>
void sendFromElsewhere(Done done) {
    const PlayerData& player = *PlayerData::Instance;
    SavedPlayerStuffData record = player.PlayerStuffDataFile;
    record.Copies.clear();
    ICloudFiles& cloud = *ICloudFiles::Instance;
    auto send = [&cloud](const auto& file, const char* name, ICloudFiles::Uploaded callback) {
        cloud.UploadDataWithBytes(cloud.SignedInUserID(), name, SaveGameHelper::textOf(file), std::move(callback));
    };
    send(player.PlayerDataFile, "playerdata", [](auto&&...) {});
    send(player.PlayerDecksData, "playerdecksdata", [](auto&&...) {});
    send(record, "playerstuffdata", done);
}

}  // namespace player
