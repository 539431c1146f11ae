#pragma once
// What the game's pictures are called and where they lie. The resource store loads, shares and releases them.
//
// Every lookup answers null when there is no such picture.
#include <string>
#include <string_view>

#include "engine/scene/Sprite.h"
#include "names/Enumerations.h"

namespace ResourceManager {

// ---- cards ----

// The card of a unit kind, in the colour of its side.
const engine::Sprite* GetSlotSprite(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass, bool isEnemySlot,
                                    bool isLocked, SOLDIER_SKIN_TYPE skinType);
// The large one; mind the order.
const engine::Sprite* GetLargeSlotSprite(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass,
                                         SOLDIER_SKIN_TYPE skinType, bool isEnemy, bool isLocked);
const engine::Sprite* GetSlotDetailAvatar(std::string_view slotSpriteName);

// "warriors_avatar_red_locked_gold"
std::string GetSpriteName(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass, bool isEnemySlot, bool isLocked,
                          SOLDIER_SKIN_TYPE skinType = SOLDIER_SKIN_TYPE::NORMAL);
// "warriors_avatar"; empty for a class that is no card of that race.
std::string_view GetNoneRaceSpriteName(SOLDIER_CLASS soldierClass);
std::string_view GetHumanRaceSpriteName(SOLDIER_CLASS soldierClass);
std::string_view GetElfRaceSpriteName(SOLDIER_CLASS soldierClass);
std::string_view GetOrcRaceSpriteName(SOLDIER_CLASS soldierClass);
std::string_view GetUndeadRaceSpriteName(SOLDIER_CLASS soldierClass);

// ---- by their names ----

const engine::Sprite* GetGUISprite(std::string_view name);            // battle screen
const engine::Sprite* GetFenceSprite(std::string_view name);          // battlefield
const engine::Sprite* GetMenuGUISprite(std::string_view name);        // books and chests
const engine::Sprite* GetSpriteIntoMenuAtlas(std::string_view name);  // shop and sign-in
std::string_view GetMapNameSprite(MINI_MAP mapID);                    // name of a land's small picture
const engine::Sprite* GetMiniMapSprite(std::string_view name);
inline const engine::Sprite* GetMiniMapInAtlas(std::string_view name) { return GetMiniMapSprite(name); }
inline const engine::Sprite* GetSplashScreenMini(std::string_view name) { return GetSpriteIntoMenuAtlas(name); }
const engine::Sprite* GetStickerSprite(STICKER_SET stickerSetID, std::string_view stickerAnimationID);

const engine::Sprite* GetXpTomeBookSprite(XP_TOME_BOOK xpTomeBookID);
const engine::Sprite* GetTrophyTomeBookSprite(TROPHY_TOME_BOOK trophyTomeBookID);
const engine::Sprite* GetAuthenticationIconSprite(AUTHENTICATION_METHOD authenticationMethod);

// ---- skeletons ----

// The path of a unit kind's skeleton in its colour and skin, and its pieces.
std::string GetSoldierSpineDataAssets(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass, bool isEnemy,
                                      SOLDIER_SKIN_TYPE skinType);
std::string_view GetSoldierSpineRaceDataFolderPath(SOLDIER_RACE race);
std::string_view GetSoldierClassFolderName(SOLDIER_CLASS soldierClass);
std::string_view GetSoldierSkinTypeFolderAffix(SOLDIER_SKIN_TYPE skin);
std::string_view GetSoldierTeamColorFolderName(bool isBlue);
std::string_view GetSoldierClassFileName(SOLDIER_CLASS soldierClass);
std::string_view GetSoldierSkinTypeFileAffix(SOLDIER_SKIN_TYPE skin);
std::string_view GetSoldierTeamColorFileName(bool isBlue);

}  // namespace ResourceManager
