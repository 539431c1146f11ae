#include <set>

#include "design/DesignHelper.h"
#include "engine/controls/Canvas.h"
#include "engine/templates/Template.h"
#include "menu/cards/CharacterDetailDialogController.h"
#include "menu/cards/FakeMenu.h"
#include "names/Cards.h"
#include "profile/Device.h"
#include "profile/IAPManagerController.h"
#include "support/Player.h"

using namespace engine;

namespace {

constexpr CharacterSoldierKind kSwordsman{SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN},
    kGunner{SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GUNNER}, kTreant{SOLDIER_RACE::ELF, SOLDIER_CLASS::TREANT};

class UnitDetail : public testing::Test {
protected:
    void SetUp() override {
        device.services.add<IAPManagerController>();
        canvas.add<Canvas>().fitScreen();
        dialog =
            load<Template>("layouts/menu/unit_detail")->spawn(&canvas).component<CharacterDetailDialogController>();
        dialog->Initialize();
        dialog->SetActiveDialogGUI(false);
    }
    void open(const CharacterSoldierKind& kind, float seconds = 1.5f) {
        dialog->SetActiveDialogGUI(true);
        dialog->AssignData({kind});
        dialog->PrepareShowDialog();
        dialog->ShowDialog({}, true);
        device.world.run(seconds);
    }
    void close() {
        dialog->HideDialog({}, true);
        dialog->SetActiveDialogGUI(false);
    }
    void pressSkin(SOLDIER_SKIN_TYPE skin) {
        player::press(dialog->SkinBtnImages[static_cast<std::size_t>(skin)]->object().position().xy());
    }
    void pressTree(std::size_t tree) {
        player::press(dialog->TalentTreeController->TalentSelectBtns[tree]->object().position().xy());
    }
    SOLDIER_SKIN_TYPE savedSkin() {
        device.world.step();
        for (const CharacterSoldierKind& kind : device.saved().EquippedSkinTypes)
            if (kind.isSameUnit(kSwordsman)) return kind.SoldierSkinType;
        return SOLDIER_SKIN_TYPE::NORMAL;
    }

    ::Device device;
    SavedPlayerData& profile = device.player.PlayerDataFile;
    SceneObject& canvas = device.world.create("Canvas");
    FakeMenu menu{canvas};
    CharacterDetailDialogController* dialog = nullptr;
};

}  // namespace

TEST_F(UnitDetail, ShowsOnlyWhatTheUnitDoes) {
    open(kSwordsman);
    EXPECT_EQ(player::text("NameTxt"), "Swordsman");
    EXPECT_FALSE(dialog->AreaDamageTxt->object().isActive() || dialog->SummonNumberTxt->object().isActive());
    EXPECT_TRUE(dialog->DamageTxt->object().isActive());
    open(kTreant);
    EXPECT_TRUE(dialog->SummonNumberTxt->object().isActive());
    player::press("DetailInfoBtn");
    device.world.run(0.6f);
    EXPECT_EQ(player::text("NameTitleTxt"), "Bush");
    player::press(Vec2{300, 300});
    device.world.run(0.6f);
    EXPECT_FALSE(dialog->SummonDetailPnl->object().isActive());
}

TEST_F(UnitDetail, LetsThePlayerDreamOfASkin) {
    open(kSwordsman);
    pressSkin(SOLDIER_SKIN_TYPE::GOLDEN);
    device.world.run(1.5f);
    EXPECT_EQ(dialog->AvatarImg->sprite, load<Sprite>("portraits/warriors_avatar.golden/card"));
    EXPECT_EQ(savedSkin(), SOLDIER_SKIN_TYPE::NORMAL);
    close();
    profile.UnlockGoldenSkinTypes = {kSwordsman};
    open(kSwordsman);
    EXPECT_EQ(dialog->AvatarImg->sprite, load<Sprite>("portraits/warriors_avatar/card"));
    pressSkin(SOLDIER_SKIN_TYPE::GOLDEN);
    EXPECT_EQ(savedSkin(), SOLDIER_SKIN_TYPE::GOLDEN);
}

TEST_F(UnitDetail, SellsTheUnitOnce) {
    profile.Coin = 5000;
    open(kGunner);
    const Vec2 buy = player::placeOf("InstantBuyBtn");
    for (int i = 0; i < 3; ++i) player::press(buy);
    device.world.run(1);
    EXPECT_EQ(profile.Coin, 3800);
    EXPECT_EQ(device.player.UnlockSoldierKinds.size(), 6u);
    EXPECT_FALSE(dialog->InstantBuyBtn->object().isActive());
    player::press(buy);
    EXPECT_EQ(profile.Coin, 3800);

    profile.Coin = 100;
    open(kTreant);
    player::press("InstantBuyBtn");
    EXPECT_EQ(profile.Coin, 100);
    EXPECT_EQ(menu.selected, TAB_GUI::SHOP);
    EXPECT_FALSE(menu.isSliding);
    EXPECT_EQ(menu.shop.shown, "coins");
}

TEST_F(UnitDetail, BeginsWithOneTalentTreeAndSellsTheOthers) {
    profile.TalentStone = 200;
    open(kSwordsman);
    player::press("TalentBtn");
    device.world.run(1);
    using enum TALENT_BRANCH_BUTTON_STATE;
    auto states = [&] {
        std::vector<TALENT_BRANCH_BUTTON_STATE> all;
        for (auto* button : dialog->TalentTreeController->TalentSelectBtns) all.push_back(button->State());
        return all;
    };
    EXPECT_EQ(states(), (std::vector{LOCKED, SELECTED, LOCKED, LOCKED}));
    EXPECT_EQ(dialog->TalentTreeController->TalentDescriptionsAtLevel2[0]->text(), "+ 12 health.");
    pressTree(2);
    ASSERT_TRUE(menu.dialogLayer.talentOffer);
    EXPECT_EQ(menu.dialogLayer.talentOffer->Price, 180);
    for (int i = 0; i < 2; ++i) menu.dialogLayer.talentOffer->OnBought();
    EXPECT_EQ(profile.TalentStone, 20);
    EXPECT_EQ(states(), (std::vector{LOCKED, SELECTED, NORMAL, LOCKED}));
    pressTree(2);
    EXPECT_EQ(states(), (std::vector{LOCKED, NORMAL, SELECTED, LOCKED}));
    EXPECT_EQ(device.player.GetDataSoldierTalentBranchIndices(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN),
              (TalentTree{0, 1, 0}));
    pressTree(3);
    menu.dialogLayer.talentOffer->OnBought();
    EXPECT_EQ(profile.TalentStone, 20);
    EXPECT_EQ(menu.shop.shown, "talent stones");
}

// Opening, closing and touching in every moment: what is paid is what was bought, and nothing is bought twice.
TEST_F(UnitDetail, NeverLosesMoney) {
    constexpr int kCoins = 100'000, kStones = 100'000;
    profile.Coin = kCoins;
    profile.TalentStone = kStones;
    Random dice(5);
    open(kGunner, 0);
    for (int i = 0; i < 3000; ++i) {
        const int action = dice.below(0, 100);
        if (action < 4) {
            close();
            open(ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS[static_cast<std::size_t>(dice.below(0, 27))], 0);
        } else if (action < 8 && menu.dialogLayer.talentOffer) {
            menu.dialogLayer.talentOffer->OnBought();
        } else if (const auto buttons = canvas.findAll<Button>(); !buttons.empty()) {
            const Button& button = *buttons[static_cast<std::size_t>(dice.below(0, static_cast<int>(buttons.size())))];
            player::press(button.object().position().xy());
        }
        device.world.run(dice.real(0, 0.3f));
    }
    int coins = kCoins, stones = kStones;
    std::set<SOLDIER_CLASS> owned;
    for (std::size_t i = 5; i < device.player.UnlockSoldierKinds.size(); ++i) {
        const CharacterSoldierKind& kind = device.player.UnlockSoldierKinds[i];
        coins -= DesignHelper::GetDesignUnlockCharacterPrice(kind.SoldierRace, kind.SoldierClass).coins;
        EXPECT_TRUE(owned.insert(kind.SoldierClass).second);
    }
    for (const SoldierTalentData& trees : profile.TalentUnlockableDataList)
        stones -= static_cast<int>(trees.TalentTreeUnlockableList.size() - 1) *
                  DesignHelper::GetDesignUnlockCharacterPrice(trees.SoldierRace, trees.SoldierClass).talentStones;
    EXPECT_GT(owned.size(), 5u);
    EXPECT_EQ(profile.Coin, coins);
    EXPECT_LT(stones, kStones);
    EXPECT_EQ(profile.TalentStone, stones);
}
