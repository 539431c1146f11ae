#pragma once
// Which stickers there are, and which the player used last.
#include <string>
#include <vector>

#include "engine/scene/Sprite.h"
#include "names/Sticker.h"

namespace StickerHelper {

// Of a set, in the order in which they are offered; for USED_STICKERS those the player sent last, oldest first.
std::vector<Sticker> GetStickers(STICKER_SET setID);
bool IsSticker(const Sticker& sticker);  // one that can be sent; what another device names may be anything
std::vector<Sticker> GetSoldierStickers(STICKER_SET setID);            // the six that every unit has, as those of a set
const engine::Sprite* GetAvatarStickerSprite(const Sticker& sticker);  // its small picture, or null
const engine::Sprite* GetDefaultAvatarStickerSprite(STICKER_SET stickerSetID);  // that on the cover of a set
// Loads the small pictures of a set ahead, or of all sets that the player can still buy.
void LoadStickerSetAvatar(STICKER_SET stickerSetID);
void LoadRemainStickerSetAvatar();

void AddStickerToHistories(Sticker sticker);

std::string GetSpineDataAsset(STICKER_SET setID);  // path of its skeleton; empty for the used stickers

}  // namespace StickerHelper
