#include "design/StickerHelper.h"

#include <algorithm>
#include <span>
#include <string_view>

#include "design/PlayerData.h"
#include "foundation/ResourceManager.h"

namespace {

constexpr std::string_view kText[] = {"goodgame", "goodluck", "lol", "okay", "wellplayed", "Whoops"};
constexpr std::string_view kSoldiers[] = {"angry", "bravo", "happy", "cry", "surprise", "taunt"};
constexpr std::string_view kQueen[] = {"01_chanhchoe", "02_loso", "03_bucminh", "04_kebay", "05_lalang", "06_nuquyen"};

struct Set {
    std::span<const std::string_view> names;
    std::string_view cover;
};
Set setOf(STICKER_SET id) {
    switch (id) {
        case STICKER_SET::USED_STICKERS: return {{}, "clock"};
        case STICKER_SET::TEXT: return {kText, "goodluck"};
        case STICKER_SET::GUNNER:
        case STICKER_SET::TREANT:
        case STICKER_SET::AXE: return {kSoldiers, "angry"};
        case STICKER_SET::QUEEN: return {kQueen, "01_chanhchoe"};
    }
    return {};
}

}  // namespace

std::vector<Sticker> StickerHelper::GetStickers(STICKER_SET setID) {
    if (setID == STICKER_SET::USED_STICKERS) return PlayerData::Instance->PlayerDataFile.UsedStickers;
    std::vector<Sticker> stickers;
    for (std::string_view name : setOf(setID).names) stickers.push_back({setID, std::string(name)});
    return stickers;
}

const engine::Sprite* StickerHelper::GetAvatarStickerSprite(const Sticker& sticker) {
    return ResourceManager::GetStickerSprite(sticker.SetID, sticker.AnimNameID);
}

const engine::Sprite* StickerHelper::GetDefaultAvatarStickerSprite(STICKER_SET stickerSetID) {
    return ResourceManager::GetStickerSprite(stickerSetID, setOf(stickerSetID).cover);
}

void StickerHelper::AddStickerToHistories(const Sticker& sticker) {
    if (sticker.SetID == STICKER_SET::USED_STICKERS) return;
    std::vector<Sticker>& used = PlayerData::Instance->PlayerDataFile.UsedStickers;
    std::erase(used, sticker);
    used.push_back(sticker);
    if (used.size() > GAME_SETTING::MAX_SAVE_USED_STICKER) used.erase(used.begin());
}
