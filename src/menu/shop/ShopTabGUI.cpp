/*
 * Builds the shop's list from the design records and the player's profile, trims it as things sell
 * out, and scrolls it to a trade. Initialize makes seven groups through addGroup, each with a
 * head, a box of slots and a line under ShopItemContent, and then drops those that came out empty.
 * ItemGroups holds plain pointers to these scene objects, so whatever destroys an object also has
 * to take it out of the lists. Slots that sell out stay in place until RefreshItemGroups runs,
 * which OnClose sees to. The heads of the two trades are kept apart, as the targets for scrolling.
 */
#include "menu/shop/ShopTabGUI.h"

#include <algorithm>

#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Resources.h"
#include "names/TextIds.h"
#include "profile/PlayerData.h"

using namespace engine;

namespace {

// The scroll position runs from 0 to 1, so the way from one end to the other takes half a second.
constexpr float kScrollSpeed = 2;  // lengths of the list a second

template <class List, class Value>
bool holds(const List& list, const Value& value) {
    return std::ranges::find(list, value) != std::ranges::end(list);
}

// The head must have a child of this name. An empty id hides the field instead of looking up a
// text, which is how the trades go without a description.
void setTextOf(SceneObject& head, std::string_view name, std::string_view textID) {
    SceneObject& field = *head.child(name);
    field.setActive(!textID.empty());
    if (!textID.empty()) field.component<TextControl>()->setText(upperCase(DesignHelper::GetDesignText(textID)));
}

}  // namespace

// Initialize fills this by position, so the order of the fields matters. The views own nothing,
// and addGroup uses them only during its call.
struct ShopTabGUI::Shelf {
    SHOP_GROUP id;
    std::string_view title, description;  // text ids
    const char* slot;                     // template of an item
};

// The object goes first, because erasing drops the only pointer the group has to it. Later slots
// move down by one, so a caller that removes several has to walk from the end.
void ShopItemGroupGUI::RemoveItem(std::size_t index) {
    ShopItems[index]->object().destroy();
    ShopItems.erase(ShopItems.begin() + static_cast<std::ptrdiff_t>(index));
}

// Leaves the three pointers dangling, so the group must leave ItemGroups right afterwards.
void ShopItemGroupGUI::Destroy() {
    for (SceneObject* part : {ShopGroupName, ShopGroupItem, ShopGroupLine}) part->destroy();
}

// Spawns head, box and line in the order in which they follow each other in the list. It returns
// the head and not the group, since ItemGroups may move its elements when it grows, while the
// scene object stays where it is.
template <class Slot, class Items>
SceneObject* ShopTabGUI::addGroup(const Shelf& shelf, const Items& items) {
    auto spawn = [](const char* path, SceneObject* parent) { return &load<Template>(path)->spawn(parent); };
    ShopItemGroupGUI group{shelf.id};
    group.ShopGroupName = spawn("layouts/shop/group_name", ShopItemContent);
    setTextOf(*group.ShopGroupName, "TitleTxt", shelf.title);
    setTextOf(*group.ShopGroupName, "DescriptionTxt", shelf.description);
    group.ShopGroupItem = spawn("layouts/shop/group_items", ShopItemContent);
    for (const auto& item : items) {
        auto slot = spawn(shelf.slot, group.ShopGroupItem)->template component<Slot>();
        slot->Initialize(item);
        group.ShopItems.push_back(slot);
    }
    group.ShopGroupLine = spawn("layouts/shop/group_line", ShopItemContent);
    ItemGroups.push_back(std::move(group));
    return ItemGroups.back().ShopGroupName;
}

void ShopTabGUI::Initialize() {
    using Text = LANGUAGE_TEXT_ID;
    TabGUI::Initialize();
    const PlayerData& player = *PlayerData::Instance;
    const SavedPlayerData& profile = player.PlayerDataFile;

    // The order of these calls is the order of the groups in the shop.
    addGroup<ShopTrophyTomeBookItemSlot>({SHOP_GROUP::TROPHY_TOME_BOOK, Text::SHOP_TAB_TITLE_BOOK_OF_TROPHY_ID,
                                          Text::SHOP_TAB_TITLE_DESC_TROPHY_BOOK, "layouts/shop/book_slot"},
                                         DesignHelper::GetDesignAllShopTrophyItems());

    // A copy, so that erasing leaves the design data untouched; stickers, skins and maps below are
    // filtered in the same way.
    auto chests = DesignHelper::GetDesignAllShopTreasureBookItems();
    std::erase_if(chests, [](const auto& chest) { return chest.IsXp; });  // there are no books of knowledge to use
    addGroup<ShopTreasureTomeBookSlot>({SHOP_GROUP::TREASURE_TOME_BOOK, Text::SHOP_TAB_TITLE_TREASURE_OF_BOOK_ID,
                                        Text::SHOP_TAB_TITLE_DESC_TREASURE_TOME_BOOK, "layouts/shop/chest_slot"},
                                       chests);

    auto stickers = DesignHelper::GetDesignAllShopStickerItems();
    std::erase_if(stickers, [&](const auto& item) { return holds(profile.UnlockableStickerSets, item.StickerSetID); });
    addGroup<ShopStickerSlot>({SHOP_GROUP::STICKER, Text::SHOP_TAB_TITLE_STICKER_ID, Text::SHOP_TAB_TITLE_DESC_STICKER,
                               "layouts/shop/sticker_slot"},
                              stickers);

    auto skins = DesignHelper::GetDesignAllShopAvatarSkinItem();
    // Skins are matched by isSameUnit and not by holds(), so an owned skin counts as soon as the
    // unit is the same, whatever else the two records contain.
    std::erase_if(skins, [&](const auto& item) {
        return std::ranges::any_of(profile.UnlockGoldenSkinTypes,
                                   [&](const auto& owned) { return owned.isSameUnit(item.Kind); });
    });
    addGroup<ShopAvatarSlot>({SHOP_GROUP::GOLDEN_AVATAR_SKIN, Text::SHOP_TAB_TITLE_GOLDEN_AVATAR_ID,
                              Text::SHOP_TAB_TITLE_DESC_AVATAR, "layouts/shop/skin_slot"},
                             skins);

    auto maps = DesignHelper::GetDesignAllMapItems();
    std::erase_if(maps, [&](const auto& item) { return holds(player.UnlockMap, item.ID); });
    addGroup<ShopMapItemSlot>(
        {SHOP_GROUP::MAP, Text::SHOP_TAB_TITLE_TERRAIN_ID, Text::SHOP_TAB_TITLE_DESC_TERRAIN, "layouts/shop/map_slot"},
        maps);

    // Both trades carry the same group id, so GetShopItemGroup finds the coins for it. Only the
    // returned heads tell the two apart.
    coins_ = addGroup<ShopPremiumTradingItemSlot>(
        {SHOP_GROUP::PREMIUM_TRADING, Text::SHOP_TAB_TITLE_DESC_COIN, "", "layouts/shop/trade_slot"},
        DesignHelper::GetDesignAllShopCoinItems());
    talentStones_ = addGroup<ShopPremiumTradingItemSlot>(
        {SHOP_GROUP::PREMIUM_TRADING, Text::SHOP_TAB_TITLE_DESC_TALENT_STONE, "", "layouts/shop/trade_slot"},
        DesignHelper::GetDesignAllShopTalentStoneItems());
    // A player who owns every map, for example, would otherwise see a title with nothing under it.
    RefreshItemGroups();
    RefreshPrices();
}

void ShopTabGUI::RefreshPrices() {
    for (ShopItemGroupGUI& group : ItemGroups)
        for (ShopItemSlot* item : group.ShopItems) item->RefreshPrice();
}

void ShopTabGUI::OnClose() {
    TabGUI::OnClose();
    RefreshItemGroups();
}

// The pointer leads into ItemGroups and is good only until a group is added or removed.
ShopItemGroupGUI* ShopTabGUI::GetShopItemGroup(SHOP_GROUP groupID) {
    auto group = std::ranges::find(ItemGroups, groupID, &ShopItemGroupGUI::ID);
    return group == ItemGroups.end() ? nullptr : &*group;
}

void ShopTabGUI::RefreshItemGroups() {
    // Backwards, because RemoveItem closes the gap. With slots 1 and 2 of four sold out, the walk
    // 3, 2, 1, 0 removes both; forwards, slot 2 would move to place 1 and be skipped. The
    // decrement inside the test ends the loop after 0 and never enters an empty group.
    for (ShopItemGroupGUI& group : ItemGroups)
        for (std::size_t i = group.ShopItems.size(); i-- > 0;)
            if (group.ShopItems[i]->IsOutOfStock()) group.RemoveItem(i);
    // Erasing the record would not remove anything from the scene, so the objects are destroyed
    // while their pointers are still at hand.
    std::erase_if(ItemGroups, [](ShopItemGroupGUI& group) {
        if (group.ShopItems.empty()) group.Destroy();
        return group.ShopItems.empty();
    });
}

// ---- scrolling ----

void ShopTabGUI::scrollTo(const SceneObject* head) {
    // Otherwise an earlier scroll still under way would pull the list towards another place.
    scrolling_.stop();
    scrolling_ = start(ScrollToItemGroup(head));
}

// Waits, measures once, then moves a step each frame. The head has to live until the measuring is
// done.
Routine ShopTabGUI::ScrollToItemGroup(const SceneObject* head) {
    co_await until([this] { return IsActive; });  // before, the list has no length
    // It is longer or shorter with what the player has, so the place is measured.
    const Rect list = ShopItemContent->rectangle()->worldBounds();
    const Rect window = ShopScrollRect->object().rectangle()->worldBounds();
    const float hidden = list.size().y - window.size().y;
    // A list that fits has nowhere to go, and the division below needs a positive length.
    if (hidden <= 0) co_return;
    const float above = list.max.y - head->rectangle()->worldBounds().max.y;
    // Position 1 is the top and 0 the bottom. With a list of 3000 and a window of 1000, 2000 are
    // hidden: a head 500 below the top gives 1 - 500 / 2000 = 0.75. One 2500 below would give
    // -0.25 and is clamped to 0, the furthest the list can go.
    const float des = clamp01(1 - above / hidden);
    float value = ShopScrollRect->normalizedPosition().y;
    // The comparison can be exact, because the last step assigns des itself. A player who takes
    // hold of the list ends the scroll.
    while (value != des && !ShopScrollRect->isHeld()) {
        co_await nextFrame();
        // A frame of 0.02 s moves 0.04. From 1 to 0.75 the value falls to 0.76 in six frames, and
        // in the seventh the remaining 0.01 is less than a step, so it lands on 0.75 without
        // overshooting.
        const float step = kScrollSpeed * world().deltaTime(), way = des - value;
        value = std::abs(way) <= step ? des : value + std::copysign(step, way);
        ShopScrollRect->setNormalizedPosition({0, value});
    }
}

COMPONENT(ShopTabGUI) {
    EXTENDS(TabGUI);
    NEEDS(ShopScrollRect, ShopItemContent);
}
