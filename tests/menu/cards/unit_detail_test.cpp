/*
 * Opens the unit dialog from its layout under a fake menu and checks what it tells, changes and
 * sells. The fixture fills the dialog through the same sequence of calls for each unit and touches
 * its buttons at their positions on the screen. Results are read from the texts, from the player's
 * profile and from the fake menu, which keeps the talent offer and the shop section it was asked
 * for. The told values are compared with armies raised in a real battle, and a long random run
 * balances the money against the purchases.
 */
#include <set>

#include "design/DesignHelper.h"
#include "engine/controls/Canvas.h"
#include "engine/templates/Template.h"
#include "menu/cards/CharacterDetailDialogController.h"
#include "menu/cards/FakeMenu.h"
#include "names/Cards.h"
#include "names/UnitClass.h"
#include "profile/Device.h"
#include "profile/IAPManagerController.h"
#include "support/HostBattle.h"
#include "support/Player.h"

using namespace engine;

namespace {

constexpr CharacterSoldierKind kSwordsman{SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN},
    kGunner{SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GUNNER}, kTreant{SOLDIER_RACE::ELF, SOLDIER_CLASS::TREANT};

// Keeps one dialog for the whole test, so units follow each other in it as they do in the menu.
// The order of the fields matters: the canvas is created in the world of the device, and the menu
// is built on the canvas.
class UnitDetail : public testing::Test {
protected:
    // Initialize() runs once here, and the dialog is then switched off, so that open() starts from
    // the same state as after close().
    void SetUp() override {
        device.services.add<IAPManagerController>();
        canvas.add<Canvas>().fitScreen();
        dialog =
            load<Template>("layouts/menu/unit_detail")->spawn(&canvas).component<CharacterDetailDialogController>();
        dialog->Initialize();
        dialog->SetActiveDialogGUI(false);
    }
    // The dialog is switched on before it gets its data, and prepared before it is shown. With 0
    // seconds the caller sees it as it is at the first moment, before its motion has run.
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
        // The value of the skin is also the index of its button, so the order of SkinBtnImages has
        // to follow the enum.
        player::press(dialog->SkinBtnImages[static_cast<std::size_t>(skin)]->object().position().xy());
    }
    void pressTree(std::size_t tree) {
        player::press(dialog->TalentTreeController->TalentSelectBtns[tree]->object().position().xy());
    }
    // Reads the saved data and not the profile in memory, after one step of the world. A swordsman
    // without an entry counts as wearing NORMAL.
    SOLDIER_SKIN_TYPE savedSkin() {
        device.world.step();
        for (const CharacterSoldierKind& kind : device.saved().EquippedSkinTypes)
            if (kind.isSameUnit(kSwordsman)) return kind.SoldierSkinType;
        return SOLDIER_SKIN_TYPE::NORMAL;
    }

    ::Device device;
    // A reference into the player of the device: what a test writes here is what the dialog finds.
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
    // The second unit is opened without closing the first, so rows hidden for the swordsman have
    // to come back for the treant.
    open(kTreant);
    EXPECT_TRUE(dialog->SummonNumberTxt->object().isActive());
    player::press("DetailInfoBtn");
    device.world.run(0.6f);
    EXPECT_EQ(player::text("NameTitleTxt"), "Bush");
    // This touch aims at a bare point of the screen and not at a named button, and it has to close
    // the panel.
    player::press(Vec2{300, 300});
    device.world.run(0.6f);
    EXPECT_FALSE(dialog->SummonDetailPnl->object().isActive());
}

// In the colours of the levels, or once where all agree.
TEST_F(UnitDetail, TellsWhatABattleMakesOfEveryUnit) {
    // Reduces a row to its bare values by dropping the tags and the letter s of the seconds. The
    // flag is cleared only after the character was judged, so the closing bracket is dropped too:
    // "<b>3s</b>" becomes "3".
    auto told = [](const TextControl& row) {
        std::string plain;
        bool isTag = false;
        for (char c : row.text()) {
            if (c == '<') isTag = true;
            if (!isTag && c != 's') plain += c;
            if (c == '>') isTag = false;
        }
        return plain;
    };
    std::size_t units = 0;
    for (const CharacterSoldierKind& card : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS) {
        // Each unit is told twice, first with the talents the player has from the start and then
        // with a chosen tree. The order matters, since the choice stays in the profile.
        for (const std::optional<TalentTree>& chosen : {std::optional<TalentTree>(), {{0, 1, 0}}}) {
            SCOPED_TRACE(join(card.SoldierClass, chosen ? " with chosen talents" : ""));
            auto inUse = [&] {
                return device.player.GetDataSoldierTalentBranchIndices(card.SoldierRace, card.SoldierClass);
            };
            if (chosen) {
                device.player.UnlockTalentTreeForSoldier(card.SoldierRace, card.SoldierClass, *chosen);
                device.player.ChangeDataSoldierTalentBranchIndices(card.SoldierRace, card.SoldierClass, *chosen);
            }
            // Remembered before the dialog opens, because merely looking at a unit must not change
            // its talents. The battle below fights with the same ones.
            const TalentTree before = inUse();
            open({card.SoldierRace, card.SoldierClass}, 0);
            EXPECT_EQ(inUse(), before);

            std::vector<std::string> cost, health, damage, number, deployTime, minions;
            HostBattle battle;
            battle.home.Deck[0] = card;
            battle.home.Deck[0].TalentBranchSelectedIndices = before;
            for (int level = 1; level <= 3; ++level) {
                const auto& team = *battle.home.AddNewArmy(card.SoldierRace, card.SoldierClass, level, {});
                const ServerSoldier& unit = *team.Soldiers.at(0);
                const bool falls = card.SoldierClass == SOLDIER_CLASS::WINGS_RIDER;  // and fights on
                cost.push_back(text(unit.Design_Data.Cost));
                // A wings rider goes on fighting after its fall with further hit points, so the
                // dialog is expected to tell the sum of both.
                health.push_back(
                    text(unit.GetCurrentHP() + (falls ? DesignHelper::GetDesignWingsRiderFalldownHP(level) : 0)));
                damage.push_back(text(unit.Damage));
                // Only the first level carries the "x ", as the row has it once at its beginning:
                // four soldiers at all levels give "x 4", "4" and "4".
                number.push_back(join(level == 1 ? "x " : "", team.Soldiers.size()));
                deployTime.push_back(text(team.DeployTime));
                const UnitClass& minion = unitClass(unitClass(card.SoldierClass).Minion);
                // Stays empty for units with other minions or none, and the summon row is then not
                // compared.
                if (minion.Class == SOLDIER_CLASS::TREANT_MINION || minion.Class == SOLDIER_CLASS::NECROMANCER_MINION)
                    minions.push_back(
                        text(battle.home.AddNewArmy(minion.Race, minion.Class, level, {})->Soldiers.size()));
            }
            auto expected = [](const std::vector<std::string>& levels) {
                // The x is taken away for the comparison only. "x 4", "4", "4" give "x 4", while
                // "x 4", "5", "6" give "x 4/5/6".
                const bool isSame = trim(replaceAll(levels[0], "x", "")) == levels[1] && levels[1] == levels[2];
                return isSame ? levels[0] : join(levels[0], '/', levels[1], '/', levels[2]);
            };
            EXPECT_EQ(told(*dialog->StaminaTxt), expected(cost));
            EXPECT_EQ(told(*dialog->HitPointsTxt), expected(health));
            const std::string single = told(*dialog->DamageTxt);
            // A unit that strikes an area has "0" in the row for single damage, and its value is
            // then looked for in the other row.
            EXPECT_EQ(single == "0" ? told(*dialog->AreaDamageTxt) : single, expected(damage));
            EXPECT_EQ(told(*dialog->CountTxt), expected(number));
            EXPECT_EQ(told(*dialog->DeployTimeTxt), expected(deployTime));
            if (!minions.empty()) {
                EXPECT_EQ(told(*dialog->SummonNumberTxt), expected(minions));
            }
            ++units;
        }
    }
    // Makes sure that both rounds took place for all the cards.
    EXPECT_EQ(units, 2 * ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS.size());
}

TEST_F(UnitDetail, LetsThePlayerDreamOfASkin) {
    open(kSwordsman);
    // The skin is not owned yet: the portrait changes, but nothing is saved, and the next opening
    // begins with the old portrait again. Once it is unlocked, the same touch is saved.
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
    // The place is taken while the button is still there, because it disappears with the purchase
    // and the later touch has to land on the same spot.
    const Vec2 buy = player::placeOf("InstantBuyBtn");
    for (int i = 0; i < 3; ++i) player::press(buy);
    device.world.run(1);
    // Three touches without any time between them pay once: 5000 less 1200 leaves 3800. The gunner
    // is the sixth unit after the five owned from the start.
    EXPECT_EQ(profile.Coin, 3800);
    EXPECT_EQ(device.player.UnlockSoldierKinds.size(), 6u);
    EXPECT_FALSE(dialog->InstantBuyBtn->object().isActive());
    player::press(buy);
    EXPECT_EQ(profile.Coin, 3800);

    // Too little for the treant, so the touch leaves the coins alone and leads to the coins in the
    // shop, without sliding there.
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
    // The offer is accepted twice, but 200 stones less 180 leave 20, and the second call neither
    // pays nor buys.
    for (int i = 0; i < 2; ++i) menu.dialogLayer.talentOffer->OnBought();
    EXPECT_EQ(profile.TalentStone, 20);
    // Buying a tree only makes it NORMAL. It takes a further touch to select it, which turns the
    // former one from SELECTED to NORMAL.
    EXPECT_EQ(states(), (std::vector{LOCKED, SELECTED, NORMAL, LOCKED}));
    const std::string before = dialog->DamageTxt->text();
    device.world.run(1);  // until the offer has gone
    pressTree(2);
    EXPECT_EQ(states(), (std::vector{LOCKED, NORMAL, SELECTED, LOCKED}));
    EXPECT_NE(dialog->DamageTxt->text(), before);
    EXPECT_EQ(device.player.GetDataSoldierTalentBranchIndices(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN),
              (TalentTree{0, 1, 0}));
    // The 20 stones left do not pay for another tree, so accepting this offer takes nothing and
    // opens the shop at the talent stones.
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
    const auto& cards = ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS;
    open(kGunner, 0);
    for (int i = 0; i < 3000; ++i) {
        // Of a hundred throws about four reopen the dialog with any card, and four accept a talent
        // offer. Without an offer those four touch a button like all the rest.
        const int action = dice.below(0, 100);
        if (action < 4) {
            close();
            open(cards[static_cast<std::size_t>(dice.below(0, static_cast<int>(cards.size())))], 0);
        } else if (action < 8 && menu.dialogLayer.talentOffer) {
            menu.dialogLayer.talentOffer->OnBought();
        } else if (const auto buttons = canvas.findAll<Button>(); !buttons.empty()) {
            const Button& button = *buttons[static_cast<std::size_t>(dice.below(0, static_cast<int>(buttons.size())))];
            player::press(button.object().position().xy());
        }
        // Less than a third of a second passes, so many touches meet a dialog that is still
        // moving.
        device.world.run(dice.real(0, 0.3f));
    }
    int coins = kCoins, stones = kStones;
    std::set<SOLDIER_CLASS> owned;
    // The first five units were there from the start. Those after them were bought, and their
    // prices are added up from the design data, independently of the dialog.
    for (std::size_t i = 5; i < device.player.UnlockSoldierKinds.size(); ++i) {
        const CharacterSoldierKind& kind = device.player.UnlockSoldierKinds[i];
        coins -= DesignHelper::GetDesignUnlockCharacterPrice(kind.SoldierRace, kind.SoldierClass).coins;
        EXPECT_TRUE(owned.insert(kind.SoldierClass).second);
    }
    // One tree of each unit is free, hence the 1 taken off: a list of three trees was paid for
    // twice.
    for (const SoldierTalentData& trees : profile.TalentUnlockableDataList)
        stones -= static_cast<int>(trees.TalentTreeUnlockableList.size() - 1) *
                  DesignHelper::GetDesignUnlockCharacterPrice(trees.SoldierRace, trees.SoldierClass).talentStones;
    // Without enough purchases the balance would prove nothing, so more than five units and at
    // least one tree must have been bought.
    EXPECT_GT(owned.size(), 5u);
    EXPECT_EQ(profile.Coin, coins);
    EXPECT_LT(stones, kStones);
    EXPECT_EQ(profile.TalentStone, stones);
}
