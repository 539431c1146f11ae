// Who is who on the battle's screen.
#include <gtest/gtest.h>

#include <set>

#include "battle/client/IBattleScreen.h"
#include "battle/client/ShownBattle.h"

namespace {

// Two sets, one for each side, take whatever the screen is told. The same name arrives through
// several methods and is kept once.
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
    // isHome names the side that gains the star, and isCastle the building that fell on the other
    // side.
    void PlayGettingStarEffect(bool isHome, bool isCastle) override {
        (isHome ? home : enemy).insert(isCastle ? "castle" : "wall");
    }
    std::set<std::string> home, enemy;
};

TEST(Titles, StandOnTheSideThatTheyBelongTo) {
    Titles screen;
    ShownBattle shown(&screen);
    const std::string& own = shown.battle.GetClientID();
    // The enemy loses his wall, so "wall" is expected in home; the next command fells the player's
    // own castle, which gives "castle" to the enemy.
    shown.tell(PillarDestroyed{{"10", 1}});
    shown.tell(PillarDestroyed{{own, 0}});
    // The sets are compared as a whole, so a title that lands on the wrong side fails twice: it is
    // missing in one set and too much in the other.
    EXPECT_EQ(screen.home, (std::set<std::string>{"Player " + own, "I am " + own, "1000", "wall"}));
    EXPECT_EQ(screen.enemy, (std::set<std::string>{"Player 10", "I am 10", "10", "castle"}));
}

}  // namespace
