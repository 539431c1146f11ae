#include "profile/StickerHelper.h"

#include <algorithm>
#include <span>
#include <string_view>

#include "engine/base/Text.h"
#include "names/AssetNames.h"
#include "profile/PlayerData.h"
#include "services/ResourceManager.h"

namespace {

using Name = STICKER_ANIM_NAME_ID;

constexpr std::string_view kText[] = {Name::GOOD_GAME, Name::GOODLUCK,    Name::LOL,
                                      Name::OKAY,      Name::WELL_PLAYED, Name::WHOOPS};
constexpr std::string_view kSoldiers[] = {Name::ANGRY, Name::BRAVO,    Name::HAPPY,
                                          Name::CRY,   Name::SURPRISE, Name::TAUNT};
constexpr std::string_view kQueen[] = {Name::CHANH_CHOE, Name::LO_SO,   Name::BUC_MINH,
                                       Name::KE_BAY,     Name::LA_LANG, Name::NU_QUYEN};

struct Set {
    std::span<const std::string_view> names;
    std::string_view cover, skeleton;
};
Set setOf(STICKER_SET id) {
    switch (id) {
        case STICKER_SET::USED_STICKERS: return {{}, SPRITE_NAME_RESOURCE::USED_STICKER, ""};
        case STICKER_SET::TEXT: return {kText, Name::GOODLUCK, GAME_PATH::STICKER_TEXT_SPINE_DATA};
        case STICKER_SET::GUNNER: return {kSoldiers, Name::ANGRY, GAME_PATH::STICKER_GUNNER_SPINE_DATA};
        case STICKER_SET::TREANT: return {kSoldiers, Name::ANGRY, GAME_PATH::STICKER_TREANT_SPINE_DATA};
        case STICKER_SET::AXE: return {kSoldiers, Name::ANGRY, GAME_PATH::STICKER_AXE_SPINE_DATA};
        case STICKER_SET::QUEEN: return {kQueen, Name::CHANH_CHOE, GAME_PATH::STICKER_QUEEN_SPINE_DATA};
    }
    return {};
}

std::vector<Sticker> stickers(STICKER_SET set, std::span<const std::string_view> names) {
    std::vector<Sticker> all;
    for (std::string_view name : names) all.push_back({set, std::string(name)});
    return all;
}

}  // namespace

std::vector<Sticker> StickerHelper::GetStickers(STICKER_SET setID) {
    if (setID == STICKER_SET::USED_STICKERS) return PlayerData::Instance->PlayerDataFile.UsedStickers;
    return stickers(setID, setOf(setID).names);
}
bool StickerHelper::IsSticker(const Sticker& sticker) {
    return std::ranges::count(setOf(sticker.SetID).names, sticker.AnimNameID) > 0;
}
std::vector<Sticker> StickerHelper::GetSoldierStickers(STICKER_SET setID) { return stickers(setID, kSoldiers); }

const engine::Sprite* StickerHelper::GetAvatarStickerSprite(const Sticker& sticker) {
    return ResourceManager::GetStickerSprite(sticker.SetID, sticker.AnimNameID);
}

const engine::Sprite* StickerHelper::GetDefaultAvatarStickerSprite(STICKER_SET stickerSetID) {
    return ResourceManager::GetStickerSprite(stickerSetID, setOf(stickerSetID).cover);
}

// One picture brings the whole set.
void StickerHelper::LoadStickerSetAvatar(STICKER_SET stickerSetID) { GetDefaultAvatarStickerSprite(stickerSetID); }

void StickerHelper::LoadRemainStickerSetAvatar() {
    const std::vector<STICKER_SET>& owned = PlayerData::Instance->PlayerDataFile.UnlockableStickerSets;
    for (STICKER_SET set :
         {STICKER_SET::AXE, STICKER_SET::GUNNER, STICKER_SET::QUEEN, STICKER_SET::TEXT, STICKER_SET::TREANT})
        if (std::find(owned.begin(), owned.end(), set) == owned.end()) LoadStickerSetAvatar(set);
}

// By value: it may be one of the history itself.
void StickerHelper::AddStickerToHistories(Sticker sticker) {
    if (sticker.SetID == STICKER_SET::USED_STICKERS) return;
    std::vector<Sticker>& used = PlayerData::Instance->PlayerDataFile.UsedStickers;
    std::erase(used, sticker);
    used.push_back(sticker);
    if (used.size() > GAME_SETTING::MAX_SAVE_USED_STICKER) used.erase(used.begin());
    PlayerData::Instance->SavePlayerData();
}

std::string StickerHelper::GetSpineDataAsset(STICKER_SET setID) {
    std::string_view skeleton = setOf(setID).skeleton;
    return skeleton.empty() ? std::string() : engine::join(skeleton, GAME_PATH::SPINE_SKELETON_DATA_AFFIX);
}
