// Which card the computer plays next, and where.
#include <gtest/gtest.h>

#include "battle/ai/BotBattle.h"
#include "battle/ai/BotDeck.h"
#include "battle/ai/SimpleAIs.h"
#include "battle/model/FieldGeometry.h"

namespace {

using enum SOLDIER_CLASS;
using engine::Vec2;
using SOLDIER_RACE::ELF, SOLDIER_RACE::HUMAN, SOLDIER_RACE::ORC, SOLDIER_RACE::UNDEAD;
using Kinds = std::vector<CharacterSoldierKind>;

std::vector<SOLDIER_CLASS> classes(const Kinds& kinds) {
    std::vector<SOLDIER_CLASS> all;
    for (const CharacterSoldierKind& kind : kinds) all.push_back(kind.SoldierClass);
    return all;
}

TEST(CounterDeck, AnswersEachCardOnceAndFillsUpFromWhatIsLeft) {
    engine::Random dice;
    const Kinds player = {{HUMAN, SWORDMAN}, {HUMAN, SWORDMAN}, {HUMAN, GIANT}, {}, {ORC, SHAMAN}};
    // Swordman and axe answer a swordman, the skeleton a giant; nobody here answers a shaman.
    const Kinds pool = {{ELF, DRUID}, {UNDEAD, SKELETON}, {ORC, AXE}, {HUMAN, SWORDMAN}, {ELF, ANGEL}, {ELF, GROVE}};
    const std::vector<SOLDIER_CLASS> deck = classes(counterDeck(player, pool, dice));
    ASSERT_EQ(deck.size(), 5u);
    EXPECT_EQ(std::vector(deck.begin(), deck.begin() + 3), (std::vector{SWORDMAN, AXE, SKELETON}));
    EXPECT_NE(deck[3], deck[4]);
    for (std::size_t i = 3; i < 5; ++i) EXPECT_TRUE(deck[i] == DRUID || deck[i] == ANGEL || deck[i] == GROVE);

    EXPECT_EQ(classes(counterDeck(player, {{ELF, GROVE}}, dice)), std::vector{GROVE});
}

TEST(CardChoice, NeverFallsOnAnEmptySlot) {
    BotBattle<RivurazeAI_P4> run;
    ASSERT_TRUE(run.untilFight());
    run.ai->EquippedSlots = {{{}, {}, {HUMAN, GIANT}, {}, {}}};
    EXPECT_EQ(run.ai->GetLowestEnergyMeleeUnitIndex(), 2);
    const int archers = run.bot().TeamCount;
    run.ai->setState(AI_STATE::DEFEND);
    EXPECT_TRUE(run.until([&] { return run.bot().TeamCount >= archers + 2; }, 40));
    run.ai->EquippedSlots = {};
    run.play(5);  // nothing to play, and nothing goes wrong
    EXPECT_EQ(engine::log::failureCount(), 0);
}

// A dragon costs more than the first level's stamina can grow to.
TEST(CardChoice, NeverWaitsForWhatItCannotPay) {
    BotBattle<RivurazeAI_P4> run;
    ASSERT_TRUE(run.untilFight());
    run.ai->EquippedSlots = {{{UNDEAD, DRAGON}, {UNDEAD, DRAGON}, {UNDEAD, DRAGON}, {UNDEAD, DRAGON}, {ORC, AXE}}};
    run.ai->setState(AI_STATE::DEFEND);
    const int archers = run.bot().TeamCount;
    EXPECT_TRUE(run.until([&] { return run.bot().TeamCount >= archers + 2; }, 50));
}

struct Unit {
    SOLDIER_RACE race;
    SOLDIER_CLASS soldierClass;
    float x = 0;
};

TEST(CardChoice, AnswersTheAttackerThatItAlreadyFightsFirst) {
    struct {
        std::vector<Unit> player, bot;
        SOLDIER_CLASS answered;
    } const cases[] = {
        {{}, {}, SOLDIER_CLASS::NONE},
        {{{HUMAN, SWORDMAN}, {HUMAN, GIANT}}, {}, SWORDMAN},                      // nobody is fought: the first
        {{{HUMAN, SWORDMAN}, {HUMAN, GIANT}}, {{UNDEAD, SKELETON}}, GIANT},       // a strong attacker
        {{{ELF, DRUID}, {HUMAN, GUNNER}, {HUMAN, GIANT}}, {{ORC, AXE}}, GUNNER},  // an ordinary one
        {{{SOLDIER_RACE::TITAN, LEAFAGON}, {ELF, DRUID}}, {{ORC, AXE}}, DRUID},   // nothing answers a titan
    };
    for (const auto& c : cases) {
        BotBattle<RivurazeAI_P4> run;
        ASSERT_TRUE(run.untilFight());
        for (const Unit& unit : c.player) run.put(run.player(), unit.race, unit.soldierClass, {-1, 0.5f});
        for (const Unit& unit : c.bot) run.put(run.bot(), unit.race, unit.soldierClass, {1, 0.5f});
        EXPECT_EQ(run.ai->FindEnemySoldierToCounter().SoldierClass, c.answered);
    }
}

TEST(Front, FollowsTheFirstUnitsOfBothSides) {
    constexpr float kNone = 99;
    const FieldGeometry& field = FieldGeometry::get();
    struct {
        float own, enemy;  // x of the first unit
        bool hasWall, hasEnemyWall;
        float front;
    } const cases[] = {
        {kNone, kNone, true, true, 0},
        {-1, kNone, true, true, -1},
        {-4, kNone, true, true, -field.MaxLimitPos},
        {-5, kNone, true, false, -field.MaxCastleLimitPos},
        {kNone, 1.5f, true, true, 1.5f},  // the enemy has come past the middle
        {2, 1.5f, true, true, 1.5f},
        {1, 1.5f, true, true, 0},
        {-1, 1.5f, true, true, -1},
        {2, -1, true, true, 0},
        {kNone, 4, true, true, 2.9f},  // he is past the wall
        {kNone, kNone, false, true, 2.9f},
        {kNone, 1, false, true, 2.9f},
    };
    for (const auto& c : cases) {
        BotBattle<RivurazeAI_P4> run;
        ASSERT_TRUE(run.untilFight());
        if (c.own != kNone) run.put(run.bot(), HUMAN, GIANT, {c.own, 0.5f});
        if (c.enemy != kNone) run.put(run.player(), HUMAN, GIANT, {c.enemy, 0.5f});
        if (!c.hasWall) run.bot().GetWallPillar().State = PILLAR_STATE::DEATH;
        if (!c.hasEnemyWall) run.player().GetWallPillar().State = PILLAR_STATE::DEATH;
        EXPECT_NEAR(run.ai->GetFurthestPosition().x, c.front, 0.01f) << c.own << " " << c.enemy;
    }
}

TEST(Place, LiesBehindTheFrontAndClearOfFencesAndCastles) {
    const FieldGeometry& field = FieldGeometry::get();
    const Kinds cards = {{HUMAN, SWORDMAN}, {HUMAN, GUNNER}, {HUMAN, GIANT}, {ELF, HUNTRESS},
                         {UNDEAD, DRAGON},  {ORC, SHAMAN},   {ELF, ANGEL},   {UNDEAD, FLETCHER}};
    BotBattle<RivurazeAI_P4> run;
    ASSERT_TRUE(run.untilFight());
    run.put(run.player(), HUMAN, GIANT, {2, 0.5f});
    for (float x : {-1.0f, 1.0f, 3.5f}) {
        run.put(run.bot(), HUMAN, SWORDMAN, {x, 0.5f});
        for (AI_STATE state : {AI_STATE::BEGINNING, AI_STATE::ATTACK, AI_STATE::DEFEND, AI_STATE::RUSH_ATTACK}) {
            run.ai->setState(state);
            for (const CharacterSoldierKind& card : cards) {
                const Vec2 place = run.ai->GetSoldierPosition(card);
                EXPECT_GE(place.x, run.ai->GetFurthestPosition().x);
                EXPECT_TRUE(field.BoxField.contains(place));
                EXPECT_FALSE(field.fenceAt(engine::Rect::around(place, {0.1f, 0.1f})));
                EXPECT_TRUE(state != AI_STATE::BEGINNING || place == field.BotRight);
            }
        }
    }
}

TEST(PhaseState, FollowsNumbersAndPrices) {
    struct {
        std::vector<Unit> player, bot;
        bool isUpgradeNear;
        AI_STATE state;
    } const cases[] = {
        {{}, {}, false, AI_STATE::ATTACK},
        {{}, {}, true, AI_STATE::WAIT_UPGRADE},
        {{}, {{HUMAN, GIANT}}, true, AI_STATE::RUSH_ATTACK},
        {{{HUMAN, GIANT}, {HUMAN, GIANT}, {HUMAN, GIANT}}, {{HUMAN, GIANT}}, false, AI_STATE::RUSH_DEFEND},
        {{{HUMAN, GIANT}, {HUMAN, GIANT}}, {{HUMAN, GIANT}}, false, AI_STATE::DEFEND},
    };
    for (const auto& c : cases) {
        BotBattle<RivurazeAI_P2> run;
        ASSERT_TRUE(run.untilFight());
        for (const Unit& unit : c.player) run.put(run.player(), unit.race, unit.soldierClass, {-2, 0.5f});
        for (const Unit& unit : c.bot) run.put(run.bot(), unit.race, unit.soldierClass, {2, 0.5f});
        if (c.isUpgradeNear) run.bot().UpgradeManager.SetCooldownUpgrade(1);
        run.world.step();
        EXPECT_EQ(run.ai->state(), c.state);
    }
}

}  // namespace
