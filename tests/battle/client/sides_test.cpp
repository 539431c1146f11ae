// Who is who in a battle.
#include <gtest/gtest.h>

#include <set>

#include "battle/client/BackgroundController.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/HealthDisplay.h"
#include "battle/client/IBattleScreen.h"
#include "battle/client/LevelUpLooks.h"
#include "battle/client/ShownBattle.h"
#include "engine/pictures/SpriteSet.h"
#include "engine/scene/Screen.h"

namespace {

// Sorts what the screen is told by the side it belongs to. The sets forgive a name that is told
// for several labels, but a text on the wrong side makes a set differ from the expected one.
struct Titles : IBattleScreen {
    void SetPlayerNameTxt(const std::string& name) override { home.insert(name); }
    void SetPlayerTrophyTxt(int trophies) override { home.insert(engine::text(trophies)); }
    void SetStartBattleHomeName(const std::string& name) override { home.insert(name); }
    void SetStartBattleHomeSlogan(const std::string& slogan) override { home.insert(slogan); }
    void SetEnemyNameTxt(const std::string& name) override { enemy.insert(name); }
    void SetEnemyTrophyTxt(int trophies) override { enemy.insert(engine::text(trophies)); }
    void SetStartBattleVisitorName(const std::string& name) override { enemy.insert(name); }
    void SetStartBattleVisitorSlogan(const std::string& slogan) override { enemy.insert(slogan); }
    void SetStarPanelNames(const std::string& own, const std::string& other) override {
        home.insert(own);
        enemy.insert(other);
    }
    void PlayGettingStarEffect(bool isHome, bool isCastle) override {
        // insert() reports false in second if the entry is already there, so a star given twice
        // for one building fails here.
        EXPECT_TRUE((isHome ? home : enemy).insert(isCastle ? "castle" : "wall").second) << "nothing falls twice";
    }
    void UpdateNexTitanTime(const std::string& time) override { untilTitans = time; }
    std::set<std::string> home, enemy;
    std::string untilTitans;
};

TEST(Sides, HaveTheirTitles) {
    Titles screen;
    ShownBattle shown(&screen);
    const std::string& own = shown.battle.GetClientID();
    // A star goes to the opponent of the side that loses the building: pillar 1 of "10" puts
    // "wall" into home, and the player's own pillar 0 puts "castle" into enemy. The first loss is
    // told twice and may count once.
    for (const PillarRef& fallen : {PillarRef{"10", 1}, {"10", 1}, {own, 0}}) shown.tell(PillarDestroyed{fallen});
    EXPECT_EQ(screen.home, (std::set<std::string>{"Player " + own, "I am " + own, "1000", "wall"}));
    EXPECT_EQ(screen.enemy, (std::set<std::string>{"Player 10", "I am 10", "10", "castle"}));
}

TEST(Sides, HaveTheirLandsColoursAndSkins) {
    ShownBattle shown;
    const BackgroundController& land = *shown.world.findAll<BackgroundController>().at(0);
    // Looks up the picture of the same name for the given land, so the answer depends on the land
    // and not on which piece of ground it is.
    const auto isIn = [](const engine::SpriteRenderer& ground, MINI_MAP map) {
        return ground.sprite == LevelUpLooks::inLand("scenery/field", ground.sprite->name, map);
    };
    EXPECT_TRUE(isIn(*land.HomeLand[0], MINI_MAP::HOLLY) && isIn(*land.EnemyLand[0], MINI_MAP::VOLCANO));

    // Changed before the units are made, and in the home deck alone: the same swordsman on the
    // other side must not turn golden.
    for (CharacterSoldierKind& card : shown.battle.Sides.home()->Deck) card.SoldierSkinType = SOLDIER_SKIN_TYPE::GOLDEN;
    for (ClientKingdom* side : {&*shown.views().HomeKingdom(), &*shown.views().EnemyKingdom()}) {
        ClientSoldier& unit = *side->AddNewTeam(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN, 1, {0, 0}).Soldiers[0];
        // Blue outweighs red in the bar and the rim of the home side's units, and does not in
        // those of the enemy.
        const engine::Color bar = unit.HealthDisplayController->HealthCore->color(), rim = unit.GetSpineSkeleton().rim;
        EXPECT_EQ(bar.b > bar.r, side->IsHome());
        EXPECT_EQ(rim.b > rim.r, side->IsHome());
        EXPECT_EQ(unit.GetSpineSkeleton().look()->name.find("golden") != std::string::npos, side->IsHome());
    }
    shown.tell(PillarDestroyed{{"10", 1}});
    // Full red means that this part of the fence has not been darkened; the loss of one wall must
    // leave the other side's fence as it was.
    EXPECT_EQ(land.FenceParts[0]->color().r, 1);
    EXPECT_LT(land.FenceParts[2]->color().r, 1) << "his wall has burnt";
}

TEST(Land, FillsScreensThatAreNearlyAsHighAsWide) {
    ShownBattle shown;
    // Half of the screen's size is also its centre, where the view below puts the origin of the
    // world.
    const auto high = engine::Screen::of(820, 800).size() / 2;
    const engine::Affine view{engine::kPixelsPerUnit, 0, 0, engine::kPixelsPerUnit, high.x, high.y};
    engine::DrawList list;
    list.clear({{0, 0}, high * 2});
    shown.world.findAll<BackgroundController>().at(0)->HomeLand[0]->paint({list, view, 1 / engine::kPixelsPerUnit});
    // Begins as a single point in the centre and grows with each painted corner. The ground fills
    // the screen if the result reaches both the first and the last corner of it.
    engine::Rect painted{high, high};
    for (const engine::Vertex& corner : list.vertices()) painted.include({corner.x, corner.y});
    EXPECT_TRUE(painted.contains({0, 0}) && painted.contains(high * 2));
}

TEST(TitanClock, RunsFromTheFirstTitansOn) {
    Titles screen;
    ShownBattle shown(&screen);
    // 45 seconds left at 150 and 35 at 160 both count down to 195. The case without a clock comes
    // first, because untilTitans keeps what was last written to it.
    for (auto [seconds, left] : {std::pair(149.0f, ""), {150.0f, "00:45"}, {160.0f, "00:35"}}) {
        // Sets the clock by hand instead of playing for minutes; the short run after it lets the
        // battle tell the screen.
        shown.battle.Pace.BattleTimeManager.BattleTime = seconds;
        shown.world.run(0.1f);
        EXPECT_EQ(screen.untilTitans, left) << seconds;
    }
}

}  // namespace
