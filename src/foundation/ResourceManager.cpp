/*
 * Turns game values such as unit class, side, skin or sticker set into the names of pictures and
 * skeletons. Pictures go through find(), which joins set and name and asks the resource store;
 * skeleton functions only return a path and load nothing. The names are put together from parts,
 * so each part must match the resource names exactly.
 */
#include "foundation/ResourceManager.h"

#include "engine/Resources.h"
#include "engine/Text.h"
#include "foundation/UnitClass.h"

namespace {

using engine::join;
using engine::Sprite;

// An empty set or name gives null without asking the store, so callers may pass on what filesOf()
// returns for an unknown set.
const Sprite* find(std::string_view set, std::string_view name) {
    return set.empty() || name.empty() ? nullptr : engine::load<Sprite>(join(set, '/', name));
}

// The look goes into the name of a card's set, folder and file into the path of a skeleton.
struct Skin {
    std::string_view look, folder, file;
};
// The table is in the order of the enum's values. A number that is no skin takes entry 0, whose
// empty parts leave the names unchanged.
const Skin& skinOf(SOLDIER_SKIN_TYPE type) {
    static constexpr Skin kSkins[] = {{}, {".golden", "_Golden", "_Gold"}, {".ultimate", "_Ultimate", "_Ultimate"}};
    int number = static_cast<int>(type);
    return kSkins[engine::enumHas<SOLDIER_SKIN_TYPE>(number) ? number : 0];
}

struct StickerFiles {
    std::string_view avatars, skeleton;
};
// Used stickers have pictures in the battle screen's set but no skeleton. An unknown set gives two
// empty names, hence no picture and no path.
StickerFiles filesOf(STICKER_SET set) {
    switch (set) {
        case STICKER_SET::USED_STICKERS: return {"Images/GUI/Gameplay/GUIData", ""};
        case STICKER_SET::TEXT: return {"Images/Stickers/Text/TextStickers", "Spines/Stickers/Text/emotion_text"};
        case STICKER_SET::GUNNER:
            return {"Images/Stickers/Gunner/GunnerStickers", "Spines/Stickers/HumanGunner/emoticons_human"};
        case STICKER_SET::TREANT:
            return {"Images/Stickers/Treant/TreantStickers", "Spines/Stickers/ElfTreant/emoticons_elf"};
        case STICKER_SET::AXE: return {"Images/Stickers/Axe/AxeStickers", "Spines/Stickers/OrcAxe/emoticons_orc"};
        case STICKER_SET::QUEEN: return {"Images/Stickers/Queen/QueenStickers", "Spines/Stickers/Queen/sticky_queen"};
    }
    return {};
}

}  // namespace

const Sprite* ResourceManager::GetSlotSprite(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass, bool isEnemySlot,
                                             bool isLocked, SOLDIER_SKIN_TYPE skinType) {
    const UnitClass& unit = unitClass(soldierClass);
    // A class that is no card, or a race that is not the class's own, has no picture.
    if (!unit.isCard() || unit.Race != soldierRace) return nullptr;
    // The side comes before the skin: a card sprite abc of the enemy, with skin number 1 and
    // locked, is cards/abc.red.golden/locked.
    return find(join("cards/", unit.CardSprite, isEnemySlot ? ".red" : "", skinOf(skinType).look),
                isLocked ? "locked" : "card");
}

const Sprite* ResourceManager::GetGUISprite(std::string_view name) { return find("Images/GUI/Gameplay/GUIData", name); }
const Sprite* ResourceManager::GetFenceSprite(std::string_view name) { return find("Images/Field/FieldData", name); }
const Sprite* ResourceManager::GetMenuGUISprite(std::string_view name) {
    return find("Images/GUI/Menu/Equip_Data", name);
}
const Sprite* ResourceManager::GetSpriteIntoMenuAtlas(std::string_view name) {
    return find("Images/GUI/Menu/MenuAtlas", name);
}
const Sprite* ResourceManager::GetMiniMapSprite(std::string_view name) {
    return find("Images/GUI/Menu/Background_Mini", name);
}

const Sprite* ResourceManager::GetStickerSprite(STICKER_SET stickerSetID, std::string_view stickerAnimationID) {
    return find(filesOf(stickerSetID).avatars, stickerAnimationID);
}

// The enum counts from 0 and the pictures from 1, so value 0 is book_xp_01. The fixed 0 gives two
// digits up to value 8.
const Sprite* ResourceManager::GetXpTomeBookSprite(XP_TOME_BOOK xpTomeBookID) {
    return GetMenuGUISprite(join("book_xp_0", static_cast<int>(xpTomeBookID) + 1));
}

const Sprite* ResourceManager::GetTrophyTomeBookSprite(TROPHY_TOME_BOOK trophyTomeBookID) {
    return GetMenuGUISprite(join("book_trophy_0", static_cast<int>(trophyTomeBookID) + 1));
}

const Sprite* ResourceManager::GetAuthenticationIconSprite(AUTHENTICATION_METHOD authenticationMethod) {
    switch (authenticationMethod) {
        case AUTHENTICATION_METHOD::ANONYMOUS: return GetSpriteIntoMenuAtlas("guest_mini");
        case AUTHENTICATION_METHOD::EMAIL_PASSWORD: return GetSpriteIntoMenuAtlas("mail_mini");
        case AUTHENTICATION_METHOD::GOOGLE: return GetSpriteIntoMenuAtlas("playstore_mini");
        case AUTHENTICATION_METHOD::FACEBOOK: return GetSpriteIntoMenuAtlas("face_mini");
        default: return nullptr;
    }
}

std::string ResourceManager::GetSoldierSpineDataAssets(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass,
                                                       bool isEnemy, SOLDIER_SKIN_TYPE skinType) {
    // Indexed by the race's number, so a new race needs its entry here at the same place. Numbers
    // that are no race use None.
    constexpr std::string_view kRaces[] = {"None", "Human", "Elf", "Orc", "Undead", "Titan"};
    int race = static_cast<int>(soldierRace);
    const UnitClass& unit = unitClass(soldierClass);
    const Skin& skin = skinOf(skinType);
    std::string_view side = isEnemy ? "Red" : "Blue", end = "_Ske_SkeletonData";
    // The skeletons of these classes end differently from the rest.
    if (soldierClass == SOLDIER_CLASS::GIANT || soldierClass == SOLDIER_CLASS::TREANT) end = "_Skel_SkeletonData";
    if (soldierClass == SOLDIER_CLASS::BEAST) end = "_Orc_Skel_SkeletonData";
    // With race 2, skin number 1, folder F and file f on the own side, this gives
    // Spines/Chars/Elf/F_Golden/Blue/f_Gold_Blue_Ske_SkeletonData.
    return join("Spines/Chars/", kRaces[engine::enumHas<SOLDIER_RACE>(race) ? race : 0], '/', unit.SkeletonFolder,
                skin.folder, '/', side, '/', unit.SkeletonFile, skin.file, '_', side, end);
}

std::string ResourceManager::GetStickerSpineDataAsset(STICKER_SET stickerSetID) {
    std::string_view base = filesOf(stickerSetID).skeleton;
    // The check keeps a set without a skeleton from yielding a bare _SkeletonData.
    return base.empty() ? std::string() : join(base, "_SkeletonData");
}
