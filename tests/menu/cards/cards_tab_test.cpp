#include "menu/cards/CardTabGUIController.h"

#include "design/DesignHelper.h"
#include "engine/controls/Canvas.h"
#include "engine/templates/Template.h"
#include "menu/cards/FakeMenu.h"
#include "names/GameSettings.h"
#include "profile/Device.h"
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
    static Vec2 middle(const EquippmentSlotGUI& card) { return card.AvatarImg->object().position().xy(); }

    Device device;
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
    EXPECT_EQ(tab->ScrollViewHideSlots.size(), 22u);
    EXPECT_EQ(player::text("AverageTxt"), "3.4");
}

TEST_F(Cards, StandByCostWithTheNewestFirst) {
    openMenu();
    for (const auto& kind : {kGunner, kLancer}) {
        device.player.UnlockCharacterCard(kind);
        tab->UnlockHideCardSlot(kind);
    }
    EXPECT_EQ(collection(), (Names{"Lancer", "Gunner"}));
    restartMenu();
    EXPECT_EQ(collection(), (Names{"Gunner", "Lancer"}));
}
