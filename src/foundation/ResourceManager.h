#pragma once
// What the game's pictures are called and where they lie. The resource store loads, shares and releases them.
//
// Every lookup answers null when there is no such picture.
#include <string>
#include <string_view>

#include "engine/Sprite.h"
#include "foundation/Enumerations.h"

namespace ResourceManager {

// The card of a unit kind, in the colour of its side.
const engine::Sprite* GetSlotSprite(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass, bool isEnemySlot,
                                    bool isLocked, SOLDIER_SKIN_TYPE skinType);

// ---- by their names ----

const engine::Sprite* GetGUISprite(std::string_view name);            // battle screen
const engine::Sprite* GetFenceSprite(std::string_view name);          // battlefield
const engine::Sprite* GetMenuGUISprite(std::string_view name);        // books and chests
const engine::Sprite* GetSpriteIntoMenuAtlas(std::string_view name);  // shop, sign-in, previews of loading screens
const engine::Sprite* GetMiniMapSprite(std::string_view name);
const engine::Sprite* GetStickerSprite(STICKER_SET stickerSetID, std::string_view stickerAnimationID);

const engine::Sprite* GetXpTomeBookSprite(XP_TOME_BOOK xpTomeBookID);
const engine::Sprite* GetTrophyTomeBookSprite(TROPHY_TOME_BOOK trophyTomeBookID);
const engine::Sprite* GetAuthenticationIconSprite(AUTHENTICATION_METHOD authenticationMethod);

// ---- skeletons ----

// The path of a unit kind's skeleton in its colour and skin.
std::string GetSoldierSpineDataAssets(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass, bool isEnemy,
                                      SOLDIER_SKIN_TYPE skinType);
// That of a sticker set; empty for the used stickers, which come from all sets.
std::string GetStickerSpineDataAsset(STICKER_SET stickerSetID);

}  // namespace ResourceManager
