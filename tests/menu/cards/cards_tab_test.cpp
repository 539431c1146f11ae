#include "menu/cards/CardTabGUIController.h"

#include <set>

#include "engine/controls/Canvas.h"
#include "engine/pictures/Particles.h"
#include "engine/scene/Screen.h"
#include "engine/templates/Template.h"
#include "menu/cards/FakeMenu.h"
#include "names/Cards.h"
#include "names/VornUtil.h"
#include "profile/Device.h"
#include "services/ChangingSettings.h"
#include "support/Player.h"

using namespace engine;

namespace {

constexpr CharacterSoldierKind kGunner{SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GUNNER},
    kLancer{SOLDIER_RACE::HUMAN, SOLDIER_CLASS::LANCER}, kTreant{SOLDIER_RACE::ELF, SOLDIER_CLASS::TREANT};

class Cards : public testing::Test {
protected:
    void openMenu() {
        canvas = &device.world.create("Canvas");
        Canvas& screen = canvas->add<Canvas>();
        screen.fitScreen();
        SceneObject& tabObject = load<Template>("layouts/menu/tab_cards")->spawn(canvas);
        SceneObject& layer = device.world.create("DragLayer", canvas);
        Rectangle::of(layer).setSize(canvas->rectangle()->size());
        menu.emplace(layer);
        tab = tabObject.component<CardTabGUIController>();
        menu->cards = tab;
        tab->Initialize();
        tab->Open({}, false);
        device.world.run(0.3f);
    }
    void closeMenu() {
        canvas->destroy();
        device.world.step();
        menu.reset();
    }
    void restartMenu() {
        closeMenu();
        openMenu();
    }
    // What the player reads on the cards, from left to right.
    std::vector<std::string> collection() const {
        std::vector<std::string> names;
        for (int i = 0; i < tab->CardEquipmentPnl->childCount(); ++i)
            if (SceneObject* card = tab->CardEquipmentPnl->child(i); card->isActiveSelf())
                names.emplace_back(card->component<EquippmentSlotGUI>()->SoldierName);
        return names;
    }
    std::vector<std::string> deck() const {
        std::vector<std::string> names;
        for (EquippmentSlotGUI* card : tab->EquippmentSlots) names.emplace_back(card->SoldierName);
        return names;
    }
    EquippmentSlotGUI& card(const CharacterSoldierKind& kind) const {
        for (EquippmentSlotGUI* c : tab->ScrollViewSlots)
            if (c->Kind.isSameUnit(kind)) return *c;
        throw std::runtime_error("no such card");
    }
    void own(std::initializer_list<CharacterSoldierKind> kinds) {
        for (const CharacterSoldierKind& kind : kinds) device.player.UnlockCharacterCard(kind);
    }
    // Every unit has one card, which shows while it is not in the deck, and the deck is the one that is saved.
    std::string disorder() const {
        if (tab->ScrollViewSlots.size() != device.player.UnlockSoldierKinds.size()) return "cards are missing";
        std::set<SOLDIER_CLASS> deck;
        for (const CharacterSoldierKind& kind : tab->EquippedCharacters()) deck.insert(kind.SoldierClass);
        if (deck.size() != 5) return "a unit is twice in the deck";
        const SoldierEquippedSlotDeck& saved =
            device.player.PlayerDecksData.Decks[device.player.PlayerDecksData.DeckActiveIndex];
        for (std::size_t i = 0; i < 5; ++i) {
            if (tab->EquippmentSlots[i]->Kind.SoldierClass != tab->EquippedCharacters()[i].SoldierClass)
                return "the row shows another unit";
            if (!menu->isBlocked && saved.CLASSES[i] != tab->EquippedCharacters()[i].SoldierClass)
                return "another deck is saved";
        }
        for (const EquippmentSlotGUI* card : tab->ScrollViewSlots)
            if (!menu->isBlocked && card->object().isActiveSelf() == deck.contains(card->Kind.SoldierClass))
                return join(card->SoldierName, " shows in the wrong place");
        return "";
    }
    // No picture is away from its card, and the deck's cards stand side by side.
    testing::AssertionResult isAtRest() const {
        if (tab->IsDraggingCard() || menu->isBlocked || menu->layer.childCount() > 0)
            return testing::AssertionFailure() << "something hangs in the air";
        float x = -1e9f;
        for (const EquippmentSlotGUI* card : tab->EquippmentSlots) {
            const SceneObject& o = card->object();
            if (o.localPosition().x <= x || o.localScale().x != 1 || card->CanvasGroupSlot->alpha() != 1)
                return testing::AssertionFailure() << card->SoldierName << " lies askew";
            x = o.localPosition().x;
        }
        for (const EquippmentSlotGUI* card : tab->ScrollViewSlots)
            if (card->CanvasGroupSlot->alpha() != 1 && card->object().isActiveSelf())
                return testing::AssertionFailure() << card->SoldierName << " is pale";
        return testing::AssertionSuccess();
    }
    static Vec2 middle(const EquippmentSlotGUI& card) { return card.AvatarImg->object().position().xy(); }

    ::Device device;
    SceneObject* canvas = nullptr;
    std::optional<FakeMenu> menu;
    CardTabGUIController* tab = nullptr;
};

using Names = std::vector<std::string>;

}  // namespace

TEST_F(Cards, ShowWhatTheNewPlayerHasAndCanGet) {
    openMenu();
    EXPECT_EQ(collection(), Names());
    EXPECT_FALSE(tab->TitleCardCollectionPnl->isActive() || tab->LineCatelogyTitlePnl->isActive());
    EXPECT_EQ(tab->ScrollViewHideSlots.size(), ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS.size() - 5);
    EXPECT_EQ(player::text("AverageTxt"), "3.4");
}

TEST_F(Cards, SayWhatStillBringsThem) {
    device.player.PlayerDataFile.Level = 3;
    openMenu();
    for (const EquippmentHideSlotGUI* locked : tab->ScrollViewHideSlots) {
        const std::string marker = locked->MarkerTxt->text();
        if (locked->SoldierKind.SoldierClass == SOLDIER_CLASS::HORDE) EXPECT_EQ(marker, "1200") << "level 3 has passed";
        if (locked->SoldierKind.SoldierClass == SOLDIER_CLASS::ANGEL) EXPECT_EQ(marker, "Level up");
    }
}

TEST_F(Cards, StandByCostWithTheNewestFirst) {
    openMenu();
    for (const auto& kind : {kGunner, kLancer}) {
        device.player.UnlockCharacterCard(kind);
        tab->UnlockHideCardSlot(kind);
    }
    EXPECT_EQ(collection(), (Names{"Lancer", "Gunner"}));
    EXPECT_EQ(tab->CardEquipmentPnl->findAll<ParticleSystem>().size(), 2u);
    EXPECT_TRUE(card(kGunner).NewLabelImg->object().isActive());
    for (const EquippmentHideSlotGUI* locked : tab->ScrollViewHideSlots)
        EXPECT_EQ(locked->object().isActive(),
                  !locked->SoldierKind.isSameUnit(kGunner) && !locked->SoldierKind.isSameUnit(kLancer));
    tab->DisplayNewUnitEffect(false);
    EXPECT_FALSE(device.player.HasNewUnit()) << "he has seen them";
    device.world.run(1.1f);
    EXPECT_EQ(tab->CardEquipmentPnl->findAll<ParticleSystem>().size(), 0u);
    restartMenu();
    EXPECT_EQ(collection(), (Names{"Gunner", "Lancer"}));
}

TEST_F(Cards, AllStandInTheirOrder) {
    openMenu();
    std::vector<int> levels, costs;
    for (int i = 0; i < tab->ScrollViewHideContent->childCount(); ++i)
        levels.push_back(tab->ScrollViewHideContent->child(i)->component<EquippmentHideSlotGUI>()->RequireLevel);
    EXPECT_GT(levels.size(), 1u);
    EXPECT_TRUE(std::ranges::is_sorted(levels));
    for (const CharacterSoldierKind& kind : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS)
        if (std::ranges::none_of(tab->EquippedCharacters(), [&](const auto& own) { return own.isSameUnit(kind); }))
            device.player.UnlockCharacterCard(kind);
    restartMenu();
    for (int i = 0; i < tab->CardEquipmentPnl->childCount(); ++i)
        costs.push_back(tab->CardEquipmentPnl->child(i)->component<EquippmentSlotGUI>()->CostNumber);
    EXPECT_EQ(costs.size(), ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS.size());
    EXPECT_TRUE(std::ranges::is_sorted(costs));
    EXPECT_FALSE(tab->TitleHiddenCardPnl->isActive() || tab->LineCatelogyTitlePnl->isActive());
}

TEST_F(Cards, OfOneCostHaveTheirOwnOrder) {
    std::vector<std::pair<char, int>> cards{{'A', 1}, {'B', 2}, {'C', 1}, {'D', 2}};
    VornUtil::ExchangeSort(cards, [](auto a, auto b) { return a.second > b.second; });
    std::string order;
    for (auto [name, cost] : cards) order += name;
    EXPECT_EQ(order, "BDCA");
}

TEST_F(Cards, AreExchangedByDropping) {
    own({kGunner, kLancer});
    openMenu();
    player::drag(middle(card(kLancer)), middle(*tab->EquippmentSlots[1]));
    EXPECT_EQ(deck(), (Names{"Swordsman", "Lancer", "Giant", "Cavalry", "Huntress"}));
    EXPECT_EQ(collection(), (Names{"Gunner", "Axe"}));
    EXPECT_EQ(player::text("AverageTxt"), "3.8");
    device.world.run(0.3f);
    player::drag(middle(*tab->EquippmentSlots[1]), middle(card(kGunner)));
    EXPECT_EQ(deck()[1], "Gunner");
    EXPECT_EQ(collection(), (Names{"Lancer", "Axe"}));
    device.world.run(0.3f);
    EXPECT_TRUE(isAtRest());
    restartMenu();
    EXPECT_EQ(deck()[1], "Gunner");
}

TEST_F(Cards, HalfBehindTheDeckRowTakeNone) {
    const auto& all = ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS;
    device.player.UnlockSoldierKinds.assign(all.begin(), all.end());
    openMenu();
    const Names before = deck();
    const float edge = tab->BottomEquipmentCardPnl->worldBounds().max.y;
    const Vec2 from = middle(*tab->EquippmentSlots[1]), to{from.x, edge + 10};
    ASSERT_TRUE(std::ranges::any_of(tab->ScrollViewSlots, [&](const EquippmentSlotGUI* card) {
        const Rect place = card->object().rectangle()->worldBounds();
        return card->object().isActiveSelf() && place.contains(to) && place.center().y < edge;
    }));
    player::drag(from, to);
    EXPECT_EQ(deck(), before);
    device.world.run(0.3f);
    EXPECT_TRUE(isAtRest());
}

TEST_F(Cards, OfTheDeckTradePlacesUnderTheFinger) {
    openMenu();
    auto& input = device.world.system<Input>();
    const Vec2 from = middle(*tab->EquippmentSlots[0]), to = middle(*tab->EquippmentSlots[1]);
    EquippmentSlotGUI& dragged = *tab->EquippmentSlots[0];
    input.press(0, from);
    device.world.step();
    input.move(0, to);
    device.world.step();
    EXPECT_EQ(middle(dragged), to);  // in the same frame
    EXPECT_EQ(deck(), (Names{"Axe", "Swordsman", "Giant", "Cavalry", "Huntress"}));
    input.cancelAll();
    device.world.run(0.3f);
    EXPECT_TRUE(isAtRest());
    EXPECT_EQ(middle(dragged), to);
    EXPECT_EQ(GameDataHelper::LoadPlayerEquipmentDeckCard()->Decks[0].CLASSES[1], SOLDIER_CLASS::SWORDMAN);
}

TEST_F(Cards, ShowTheirUnitOnAShortTap) {
    own({kGunner});
    openMenu();
    const Vec2 place = middle(card(kGunner));
    auto& input = device.world.system<Input>();
    auto touch = [&](float seconds, Vec2 end) {
        menu->dialogLayer.details.clear();
        input.press(0, place);
        device.world.run(seconds);
        input.move(0, end);
        input.release(0, end);
        device.world.run(0.5f);
        return menu->dialogLayer.details.size();
    };
    EXPECT_EQ(touch(0.1f, place), 1u);
    EXPECT_EQ(touch(0.4f, place), 0u);
    EXPECT_EQ(touch(0.1f, place + Vec2{0, 30}), 0u);
    player::press("InfoBtn");
    EXPECT_EQ(menu->dialogLayer.details.size(), 1u);
}

TEST_F(Cards, KeepTheirSkinWhenTheDeckChanges) {
    device.player.ChangeDataSoldierSkin(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GIANT, SOLDIER_SKIN_TYPE::GOLDEN);
    openMenu();
    player::press(tab->DeckActiveImgs[2]->object().position().xy() + Vec2{30, 40});  // beside it
    EXPECT_TRUE(menu->isBlocked);
    device.world.run(1);
    EXPECT_FALSE(menu->isBlocked);
    EXPECT_TRUE(isAtRest());
    EXPECT_EQ(tab->SelectedDeckIndex, 2);
    EXPECT_EQ(device.player.PlayerDecksData.DeckActiveIndex, 2);
    tab->ChangeBottomDeck(0, false);
    EXPECT_EQ(tab->EquippedCharacters()[2].SoldierSkinType, SOLDIER_SKIN_TYPE::GOLDEN);
}

TEST_F(Cards, OnLoanLeaveOnlyTheDecksThatHoldThem) {
    device.player.PlayerDataFile.RotationHeroes = {kGunner, kLancer};
    openMenu();
    EXPECT_EQ(collection(), (Names{"Gunner", "Lancer"}));
    EXPECT_EQ(card(kGunner).RotationHeroesTxt->color().a, 1);
    player::drag(middle(*tab->EquippmentSlots[0]), middle(*tab->EquippmentSlots[4]));  // another order to keep
    const Names kept = deck();
    tab->ChangeBottomDeck(1, false);
    device.world.run(0.3f);
    player::drag(middle(card(kGunner)), middle(*tab->EquippmentSlots[0]));

    device.player.UnlockCharacterCard(kLancer);  // bought while it is lent
    tab->UnlockHideCardSlot(kLancer);
    EXPECT_EQ(std::ranges::count(collection(), "Lancer"), 1);
    EXPECT_EQ(card(kLancer).RotationHeroesTxt->color().a, 0);

    tab->UpdateUnlockRotationHeroes({kTreant});
    device.player.UpdateNewRotationHeroes(std::array{kTreant});
    EXPECT_EQ(std::ranges::count(collection(), "Gunner"), 0);
    EXPECT_EQ(std::ranges::count(collection(), "Treant"), 1);
    EXPECT_EQ(std::ranges::count(deck(), "Gunner"), 0);
    tab->ChangeBottomDeck(0, false);
    EXPECT_EQ(deck(), kept);
}

TEST_F(Cards, AreForSaleOnce) {
    device.player.AddGems(100);
    openMenu();
    EXPECT_FALSE(tab->BuyHideCard(kGunner, 101));
    EXPECT_TRUE(tab->BuyHideCard(kGunner, 60));
    EXPECT_FALSE(tab->BuyHideCard(kGunner, 40));
    EXPECT_EQ(device.player.PlayerDataFile.Money, 40);
    EXPECT_EQ(collection(), Names{"Gunner"});
}

TEST_F(Cards, OfTheLessonFillTheEmptyPlace) {
    GAME_SETTING::GAME_MODE = GAME_MODE::TUTORIAL;
    openMenu();
    FakeLesson lesson;
    menu->currentLesson = &lesson;
    EXPECT_EQ(collection(), Names{"Cavalry"});
    EXPECT_EQ(tab->LessonBanners->color().a, 1);
    const Vec2 card = middle(*tab->lesson().Card->component<EquippmentSlotGUI>()),
               seat = middle(*tab->EquippmentSlots[4]);
    player::drag(card, seat);
    EXPECT_EQ(tab->SelectedDeckIndex, -1);  // not yet
    player::press("InfoBtn");
    EXPECT_EQ(lesson.step, 2);
    lesson.step = 3;
    player::drag(card, {300, 700});
    EXPECT_TRUE(lesson.isShown);
    device.world.run(0.3f);
    player::drag(card, seat);
    device.world.run(1.1f);
    EXPECT_EQ(lesson.step, 4);
    EXPECT_EQ(collection(), Names());
    EXPECT_EQ(tab->LessonBanners->color().a, 0);
    EXPECT_EQ(GameDataHelper::LoadPlayerEquipmentDeckCard()->Decks[0].CLASSES,
              (std::array{SOLDIER_CLASS::GIANT, SOLDIER_CLASS::SWORDMAN, SOLDIER_CLASS::AXE, SOLDIER_CLASS::HUNTRESS,
                          SOLDIER_CLASS::CAVALRY}));
}

// Whatever several fingers do, in whatever moment: every unit stays in one place, and that is what is saved.
TEST_F(Cards, StayInOnePlaceWhateverTheFingersDo) {
    own({kGunner, kLancer, kTreant});
    openMenu();
    Random dice(3);
    const auto& all = ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS;
    auto somewhere = [&]() -> Vec2 {
        if (dice.below(0, 10) == 0) return {dice.real(0, 1334), dice.real(0, 750)};
        if (dice.below(0, 2)) return middle(*tab->EquippmentSlots[static_cast<std::size_t>(dice.below(0, 5))]);
        return middle(*tab->ScrollViewSlots[static_cast<std::size_t>(
            dice.below(0, static_cast<int>(tab->ScrollViewSlots.size())))]);
    };
    for (int i = 0; i < 10'000; ++i) {
        auto& input = device.world.system<Input>();
        const int finger = dice.below(0, 2), action = dice.below(0, 1000);
        if (action < 300)
            input.press(finger, somewhere());
        else if (action < 700)
            input.move(finger, somewhere());
        else if (action < 950)
            input.release(finger, somewhere());
        else if (action < 960)
            input.cancelAll();
        else if (action < 985)
            tab->OnDeckPressed(dice.below(0, 3));
        else if (action < 990)
            screen() = Screen::of(1334, dice.below(0, 2) ? 750 : 1000);
        else if (action < 995)
            restartMenu();
        else if (const auto& kind = all[static_cast<std::size_t>(dice.below(0, static_cast<int>(all.size())))];
                 std::ranges::none_of(device.player.UnlockSoldierKinds, [&](auto& k) { return k.isSameUnit(kind); })) {
            device.player.UnlockCharacterCard(kind);
            tab->UnlockHideCardSlot(kind);
        }
        device.world.step();
        ASSERT_EQ(disorder(), "") << "after action " << i;
        if (i % 100 != 99) continue;
        input.cancelAll();
        device.world.run(1);
        ASSERT_TRUE(isAtRest()) << "after action " << i;
    }
}
