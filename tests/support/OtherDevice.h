#pragma once
// Another device of the player, with an older version of the game.
#include "profile/PlayerData.h"
#include "services/CloudFiles.h"

namespace player {

// It has just sent what this device has now.
template <class Done>
void sendFromElsewhere(Done done) {
    const PlayerData& player = *PlayerData::Instance;
    SavedPlayerData profile = player.PlayerDataFile;
    profile.Copies.clear();
    ICloudFiles& cloud = *ICloudFiles::Instance;
    auto send = [&cloud](const auto& file, const char* name, ICloudFiles::Uploaded callback) {
        cloud.UploadDataWithBytes(cloud.SignedInUserID(), name, SaveGameHelper::textOf(file), std::move(callback));
    };
    send(profile, "playerdata", [](auto&&...) {});
    send(player.PlayerDecksData, "playerdecksdata", [](auto&&...) {});
    send(player.PlayerStuffDataFile, "playerstuffdata", done);
}

}  // namespace player
