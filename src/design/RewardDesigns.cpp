// Prices, shop items and rewards.
#include <stdexcept>

#include "design/DesignHelper.h"
#include "design/tables/DesignTable.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/base/Vec.h"
#include "names/UnitClass.h"

namespace {

using enum SHOP_ITEM_ID;

constexpr int number(SHOP_ITEM_ID id) { return static_cast<int>(id); }

// The rows follow the ids, without the maps that every player has and with one row for a subscription.
int shopRow(SHOP_ITEM_ID id) {
    if (id <= TREASURE_OF_GLORY) return number(id);
    return id < HANDFUL_OF_COINS ? number(id) - 4 : number(id) - 3;
}

// Whose skins they are, in the order of their ids.
constexpr SOLDIER_CLASS kGoldenSkins[] = {
    SOLDIER_CLASS::SWORDMAN,  SOLDIER_CLASS::AXE,     SOLDIER_CLASS::CAVALRY,   SOLDIER_CLASS::GIANT,
    SOLDIER_CLASS::HUNTRESS,  SOLDIER_CLASS::LANCER,  SOLDIER_CLASS::GLADIATOR, SOLDIER_CLASS::BOMB_BAT,
    SOLDIER_CLASS::GUNNER,    SOLDIER_CLASS::DRUID,   SOLDIER_CLASS::RIDER,     SOLDIER_CLASS::SKELETON,
    SOLDIER_CLASS::HORDE,     SOLDIER_CLASS::BALLOON, SOLDIER_CLASS::PRIEST,    SOLDIER_CLASS::WINGS_RIDER,
    SOLDIER_CLASS::FLETCHER,  SOLDIER_CLASS::SHAMAN,  SOLDIER_CLASS::GROVE,     SOLDIER_CLASS::NECROMANCER,
    SOLDIER_CLASS::SPEARMAN,  SOLDIER_CLASS::DRAGON,  SOLDIER_CLASS::TREANT,    SOLDIER_CLASS::ANGEL,
    SOLDIER_CLASS::CENTAURUS, SOLDIER_CLASS::BEAST,   SOLDIER_CLASS::BOMB_SHIP,
};
constexpr SHOP_ITEM_ID kLastSkin{number(STICKER_SET_AXE) - 1};
static_assert(std::size(kGoldenSkins) == number(kLastSkin) - number(GOLDEN_SWORDMAN_AVATAR_SKIN) + 1);

// What each sort of item has beyond name, price and value.
template <class Item>
void addOwn(Item&, int) {}
void addOwn(TreasureTomeBookShopItem& item, int) { item.IsXp = item.ShopItemID == TREASURE_OF_KNOWLEDGE; }
void addOwn(AvatarShopItem& item, int) { item.Kind = DesignHelper::ConvertSoldierKindFromIAPDesign(item.ShopItemID); }
void addOwn(StickerShopItem& item, int) {
    item.StickerSetID = item.ShopItemID == STICKER_SET_AXE      ? STICKER_SET::AXE
                        : item.ShopItemID == STICKER_SET_TREANT ? STICKER_SET::TREANT
                                                                : STICKER_SET::QUEEN;
}
void addOwn(MapShopItem& item, int) {  // all lands but the first are for sale
    item.ID = static_cast<MINI_MAP>(number(item.ShopItemID) - number(MAP_FROZEN_LAND) + 1);
}
void addOwn(TradingShopItem& item, int value) {
    (item.ShopItemID < HANDFUL_OF_TALENT_STONES ? item.CoinValue : item.TalentStoneValue) = value;
}

template <class Item>
Item shopItem(SHOP_ITEM_ID id) {
    const auto& row = designTable<DesignRows::iap>().at(shopRow(id));
    Item item;
    item.ShopItemID = id;
    item.Name = row.name;
    if constexpr (requires { item.GemCost; })
        item.GemCost = engine::roundToInt(row.price);
    else
        item.Price = engine::roundToInt(row.price);
    if constexpr (requires { item.Value; }) item.Value = row.value;
    addOwn(item, row.value);
    return item;
}

template <class Item>
std::vector<Item> shopItems(SHOP_ITEM_ID first, SHOP_ITEM_ID last) {
    std::vector<Item> items;
    for (int id = number(first); id <= number(last); ++id)
        items.push_back(shopItem<Item>(static_cast<SHOP_ITEM_ID>(id)));
    return items;
}

template <class Row>
CardPrice priceOf(SOLDIER_CLASS soldierClass) {
    for (const Row& row : designTable<Row>())
        if (DesignHelper::ConvertDesignNameToClassName(row.name).SoldierClass == soldierClass)
            return {row.coin, row.talent_stone, row.gem, row.dollar};
    return {};
}

const DesignRows::Land_Name* landOf(MINI_MAP map) {
    int place = DesignHelper::GetDesignMapOrderID(map);
    return place < 0 ? nullptr : &designTable<DesignRows::Land_Name>().at(place);
}

const DesignRows::Achievement* achievementRow(int id) {
    const auto& table = designTable<DesignRows::Achievement>();
    return id >= 0 && id < table.size() ? &table.at(id) : nullptr;
}

DropRate dropRate(int currency) {
    const auto& row = designTable<DesignRows::Drop_Rate>().at(currency);
    return {row.Rate, row.Min_Value, row.Max_Value};
}

float titanParameter(int row) {
    const std::string& value = designTable<DesignRows::titan_parameters>().at(row).value;
    if (auto parsed = engine::parseFloat(value)) return *parsed;
    throw std::runtime_error(
        engine::join("design table titan_parameters, row ", row, ": \"", value, "\" is no number"));
}

// Percent of each level in a chest of books.
std::array<int, 5> bookChances(int firstRow) {
    std::array<int, 5> chances;
    for (int i = 0; i < 5; ++i) chances[i] = designTable<DesignRows::treasure_tome_chance>().at(firstRow + i).chance;
    return chances;
}

float achievementTreasure(int row) { return designTable<DesignRows::achievement_treasure>().at(row).chance; }

}  // namespace

namespace DesignHelper {

std::vector<InAppPurchaseShopItem> GetDesignAllIAP() {
    std::vector<InAppPurchaseShopItem> items;
    for (int id = number(HANDFUL_OF_GEMS); id <= number(MEGA_CHEST_OF_GEMS); ++id) {
        const auto& row = designTable<DesignRows::iap>().at(id);
        items.push_back({static_cast<SHOP_ITEM_ID>(id), row.id_store, row.name, row.price, row.value});
    }
    return items;
}
std::vector<TomeBookShopItem> GetDesignAllShopXpItems() {
    return shopItems<TomeBookShopItem>(TOME_OF_KNOWLEDGE_1, TOME_OF_KNOWLEDGE_5);
}
std::vector<TomeBookShopItem> GetDesignAllShopTrophyItems() {
    return shopItems<TomeBookShopItem>(TOME_OF_GLORY_1, TOME_OF_GLORY_5);
}
std::vector<TreasureTomeBookShopItem> GetDesignAllShopTreasureBookItems() {
    return shopItems<TreasureTomeBookShopItem>(TREASURE_OF_KNOWLEDGE, TREASURE_OF_GLORY);
}
std::vector<AvatarShopItem> GetDesignAllShopAvatarSkinItem() {
    return shopItems<AvatarShopItem>(GOLDEN_SWORDMAN_AVATAR_SKIN, kLastSkin);
}
std::vector<StickerShopItem> GetDesignAllShopStickerItems() {
    return {shopItem<StickerShopItem>(STICKER_SET_AXE), shopItem<StickerShopItem>(STICKER_SET_QUEEN),
            shopItem<StickerShopItem>(STICKER_SET_TREANT)};
}
std::vector<MapShopItem> GetDesignAllMapItems() { return shopItems<MapShopItem>(MAP_FROZEN_LAND, MAP_FIRELAND); }
std::vector<TradingShopItem> GetDesignAllShopCoinItems() {
    return shopItems<TradingShopItem>(HANDFUL_OF_COINS, MEGA_CHEST_OF_COINS);
}
std::vector<TradingShopItem> GetDesignAllShopTalentStoneItems() {
    return shopItems<TradingShopItem>(HANDFUL_OF_TALENT_STONES, MEGA_CHEST_OF_TALENT_STONES);
}

CharacterSoldierKind ConvertSoldierKindFromIAPDesign(SHOP_ITEM_ID skin) {
    int i = number(skin) - number(GOLDEN_SWORDMAN_AVATAR_SKIN);
    if (i < 0 || i >= static_cast<int>(std::size(kGoldenSkins))) return {};
    return {unitClass(kGoldenSkins[i]).Race, kGoldenSkins[i]};
}

CardPrice GetDesignUnlockHumanCharacterPrice(SOLDIER_CLASS c) { return priceOf<DesignRows::human_price>(c); }
CardPrice GetDesignUnlockElfCharacterPrice(SOLDIER_CLASS c) { return priceOf<DesignRows::elf_price>(c); }
CardPrice GetDesignUnlockOrcCharacterPrice(SOLDIER_CLASS c) { return priceOf<DesignRows::orc_price>(c); }
CardPrice GetDesignUnlockUndeadCharacterPrice(SOLDIER_CLASS c) { return priceOf<DesignRows::undead_price>(c); }

CardPrice GetDesignUnlockCharacterPrice(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    switch (race) {
        case SOLDIER_RACE::HUMAN: return GetDesignUnlockHumanCharacterPrice(soldierClass);
        case SOLDIER_RACE::ELF: return GetDesignUnlockElfCharacterPrice(soldierClass);
        case SOLDIER_RACE::ORC: return GetDesignUnlockOrcCharacterPrice(soldierClass);
        case SOLDIER_RACE::UNDEAD: return GetDesignUnlockUndeadCharacterPrice(soldierClass);
        default: return {};
    }
}

int GetDesignMapOrderID(MINI_MAP map) {
    int place = static_cast<int>(map);
    return engine::enumHas<MINI_MAP>(place) ? place : -1;
}
int GetDesignTotalMiniMap() { return designTable<DesignRows::Land_Name>().size(); }

std::string_view GetDesignMapName(MINI_MAP map) {
    const auto* land = landOf(map);
    return land ? std::string_view(land->English) : std::string_view();
}

int GetDesignMapMoney(MINI_MAP map) {
    const auto* land = landOf(map);
    return land ? land->price : 0;
}

int GetTrophyTomeBookBonus(TROPHY_TOME_BOOK book) {
    return designTable<DesignRows::Tome>().at(static_cast<int>(book)).trophy;
}

float GetXpTomeBookBonus(XP_TOME_BOOK book) {
    return 1 + static_cast<float>(designTable<DesignRows::Tome>().at(static_cast<int>(book)).xp) * 0.01f;
}

std::array<int, 5> GetDesignShopTrophyTreasureBookItems() { return bookChances(5); }
std::array<int, 5> GetDesignShopXpTreasureBookItems() { return bookChances(0); }

float GetDesignAchievementTreasureTomeBundlePercent() { return achievementTreasure(0); }
float GetDesignAchievementTreasureAvatarBundlePercent() { return achievementTreasure(1); }
float GetDesignAchievementTreasureTomeOfXpPercent() { return achievementTreasure(2); }
float GetDesignAchievementTreasureTomeOfTrophyPercent() { return achievementTreasure(3); }

CharacterSoldierKind GetDesignAchievementBonusCharacterAvatar(int achievementID) {
    return ConvertDesignNameToClassName(designTable<DesignRows::Achievement>().at(achievementID).avatar_hero);
}

std::vector<AchievementData> GetDesignAllAchievementData() {
    std::vector<AchievementData> all;
    for (const auto& row : designTable<DesignRows::Achievement>()) all.emplace_back().AchievementID = row.id;
    return all;
}

Achievement GetDesignAchievementData(int achievementID, int starLevel) {
    Achievement achievement;
    const auto* row = achievementRow(achievementID);
    if (!row) return achievement;
    achievement.AchievementID = row->id;
    achievement.AchievementName = row->name;
    achievement.Description = row->desc;
    achievement.StarLevel = starLevel;
    achievement.GotReward = starLevel >= Achievement::MAX_LEVEL;
    if (starLevel < 0 || achievement.GotReward) return achievement;
    achievement.MaxRequireProcess = std::array{row->lv1, row->lv2, row->lv3}[starLevel];
    achievement.GemeReward = std::array{row->Gem_1, row->Gem_2, row->Gem_3}[starLevel];
    return achievement;
}

AchievementGoals GetDesignAchivementDescription(int achievementID) {
    const auto* row = achievementRow(achievementID);
    if (!row) return {};
    return {row->desc, {row->lv1, row->lv2, row->lv3}};
}

std::vector<DailyReward> GetDesignAllDailyReward() {
    std::vector<DailyReward> days;
    for (const auto& row : designTable<DesignRows::Daily_Reward>())
        days.push_back(
            {row.Talent_Stone,
             row.Coin,
             row.Gem,
             {row.Tome_Trophy_1, row.Tome_Trophy_2, row.Tome_Trophy_3, row.Tome_Trophy_4, row.Tome_Trophy_5}});
    return days;
}

int GetMaxTournamentDaily() {
    engine::log::info("<>==### We Discard this GetMaxTournamentDaily Method");
    return 0;
}
CharacterSoldierKind GetDesignTournamentDailyUltimateCardReward(int) {
    engine::log::info("<>==### We Discard this GetDesignTournamentDailyUltimateCardReward Method");
    return {SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN, SOLDIER_SKIN_TYPE::ULTIMATE};
}

DropRate GetLuckyLeafDropRateDesign() { return dropRate(0); }
DropRate GetCoinDropRateDesign() { return dropRate(1); }
DropRate GetTalentStoneDropRateDesign() { return dropRate(2); }

float GetTitanTimeSpawn() { return titanParameter(0); }
float GetTitanStateUpgrade() { return titanParameter(1); }
float GetTitanTimeBeginSpawn() { return titanParameter(2); }
int GetDesignWingsRiderFalldownHP(int level) { return designTable<DesignRows::Wings_Rider>().at(level - 1).hit_point; }

}  // namespace DesignHelper
