// What a unit's view makes of the host's commands.
#include <gtest/gtest.h>

#include <set>

#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/FlyingShot.h"
#include "battle/client/HealthDisplay.h"
#include "battle/client/HitPoints.h"
#include "battle/client/ShownBattle.h"
#include "battle/protocol/CommandText.h"
#include "services/AudioController.h"

namespace {

using engine::Vec2;
using engine::Vec3;

// Each test gets a battle of its own with its views, and uses world, battle, views() and tell() as
// if they were members of the test.
struct UnitView : testing::Test, ShownBattle {
    // Makes a team of level 1 and returns its first unit. The reference is good until the team is
    // removed; after that the object may serve another unit.
    ClientSoldier& add(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, Vec2 place, bool isHome = true) {
        ClientKingdom& side = isHome ? *views().HomeKingdom() : *views().EnemyKingdom();
        ClientTeamSoldier& team = side.AddNewTeam(race, soldierClass, 1, place);
        ClientSoldier& unit = *team.Soldiers.at(0);
        // The team was given the place, but the unit itself has to stand exactly there, because
        // the tests reckon with its position.
        unit.object().setPosition(place);
        return unit;
    }
    ClientSoldier& swordsman(Vec2 place, bool isHome = true) {
        return add(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN, place, isHome);
    }
    // The core lies inside the frame, so the frame's width is taken off the bar first: a core of
    // 20 in a bar of 44 gives 20 / (44 - 4) = 0.5.
    float shownHp(const ClientSoldier& unit) {  // as wide as the bar is filled, 0 to 1
        return unit.HealthDisplayController->HealthCore->size.x /
               (unit.HealthDisplayController->HealthBar->size.x - kFrame);
    }
    static constexpr float kFrame = 4;
};

TEST_F(UnitView, StrikesOnceForEachBlowOfTheHost) {
    ClientSoldier &hero = swordsman({0, 0}), &victim = swordsman({0.3f, 0}, false);
    int blows = 0;
    hero.GetSpineSkeleton().onEvent(hero.GetSpineSkeleton(),
                                    [&](const std::string& event, const auto&) { blows += event == "deal_damage"; });
    hero.SetAttackState(victim, {});
    // Long enough for several blows, so the single one shows that the view waits for the host
    // after its first.
    world.run(6);
    EXPECT_EQ(blows, 1) << "the host has not dealt it yet";
    hero.OnServerSoldierDoneAttack();
    // One pause and one whole strike, within which the blow that the host has just allowed must
    // land.
    world.run(hero.Design_Data.Attack_Speed + hero.Design_Data.AttackFrames);
    EXPECT_EQ(blows, 2);
}

TEST_F(UnitView, StrikesAsFastAsItsTalentsMakeIt) {
    ClientSoldier &hero = add(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GUNNER, {0, 0}), &victim = swordsman({1, 0}, false);
    int blows = 0;
    hero.GetSpineSkeleton().onEvent(hero.GetSpineSkeleton(),
                                    [&](const std::string& event, const auto&) { blows += event == "deal_damage"; });
    hero.Design_Data.AttackFrames /= 2;
    hero.SetAttackState(victim, {});
    // With half the frames the damage has to come after half the time. The 0.04 seconds are two
    // frames of grace, too few for a blow at the usual speed.
    world.run(hero.Design_Data.AttackDealDamageFrameIndex / 2 + 0.04f);
    EXPECT_EQ(blows, 1);
}

TEST_F(UnitView, FollowsALivingTargetAndElseGoesToThePlace) {
    ClientSoldier &hero = swordsman({-2, 0}), &victim = swordsman({-1, 0}, false);
    // The order holds a place, an offset from the target and the target itself. While the victim
    // lives, the place is not used.
    hero.SetTarget({-1, 0}, {-0.2f, 0}, &victim);
    victim.SetPositionAndVelocity({-1, 1}, {});
    world.run(5);
    // The victim stands at (-1, 1) now, and the offset of -0.2 makes it (-1.2, 1).
    EXPECT_LT(distance(hero.object().position().xy(), {-1.2f, 1}), 0.02f);
    EXPECT_TRUE(hero.CheckIsPlayingAnimation("anim_stand")) << "runs on the spot";

    victim.SetDeathState();
    world.run(0.2f);
    EXPECT_TRUE(hero.CheckIsPlayingAnimation("anim_run"));
    world.run(5);
    // With the victim dead, the place of the order counts, without the offset: (-1, 0).
    EXPECT_LT(distance(hero.object().position().xy(), {-1, 0}), 0.02f);
}

TEST_F(UnitView, LooksWhereItLookedOnItsWayAlmostStraightUp) {
    for (bool isHome : {true, false}) {
        ClientSoldier& unit = swordsman({0, 0}, isHome);
        // The way leads a little backwards for either side, 0.1 across for 1 upwards. So small a
        // step to the side must not turn the unit round.
        unit.SetTarget({isHome ? -0.1f : 0.1f, 1}, {}, nullptr);
        world.run(0.1f);
        EXPECT_GT(unit.object().position().y, 0);
        EXPECT_EQ(unit.object().worldScale().x > 0, isHome);
    }
}

TEST_F(UnitView, AMarchingTeamTurnsRoundWithWhomItFollows) {
    const ClientSoldier& unit = swordsman({0, 0});
    ClientTeamSoldier& team = *views().HomeKingdom()->Army.back();
    ClientSoldier& enemy = swordsman({2, 0}, false);
    team.SetMarchingState();
    // The team follows the enemy himself, not the place: he moves from x = 2 to -2 below without a
    // new order, and the unit at 0 has to turn.
    team.SetTarget(&enemy, {2, 0});
    world.run(0.1f);
    EXPECT_GT(unit.object().worldScale().x, 0);
    enemy.SetPositionAndVelocity({-2, 0}, {});
    world.run(0.1f);
    EXPECT_LT(unit.object().worldScale().x, 0);
}

// Both are told in one frame.
TEST_F(UnitView, StaysDeadWhenItsTeamBeginsToFight) {
    const ClientSoldier& unit = swordsman({0, 0});
    const TeamRef team{unit.ClientID, unit.TeamID};
    tell(SoldierDeath{{team.ClientID, team.TeamID, unit.SoldierID}});
    tell(TeamFighting{team});
    EXPECT_TRUE(unit.IBattleObjectIsDead());
}

TEST_F(UnitView, ATitanComesDownAmongTheOthers) {
    tell(TeamStartDeploy{"10", -1111, 8, SOLDIER_RACE::TITAN, SOLDIER_CLASS::LEAFAGON, 0, {4, 0}});
    const ClientSoldier& titan = *views().EnemyKingdom()->GetSoldierFromKingdom(8, 0);
    ClientSoldier &behind = swordsman({4, 0.5f}), &before = swordsman({4, -0.5f});
    // The titan is left out on purpose: it must have got its layer when it was deployed. No frame
    // runs here, so the other two have to be told.
    for (ClientSoldier* unit : {&behind, &before}) unit->SetZLayerForSoldier();
    // z grows with y, so the titan at 0 lies between the swordsman at 0.5 and the one at -0.5.
    EXPECT_LT(titan.Body->position().z, behind.Body->position().z);
    EXPECT_GT(titan.Body->position().z, before.Body->position().z);
}

TEST_F(UnitView, IsAsFastAsEverOnceNothingSlowsItAnyMore) {
    ClientSoldier& hero = swordsman({-4, 0});
    // The goal is 8 units away, so the unit is still walking in each of the three seconds that are
    // measured.
    hero.SetTarget({4, 0}, {}, nullptr);
    // Lets a second pass and returns how far the unit came in it, so each call continues where the
    // last one ended.
    auto way = [&] {
        const float before = hero.object().position().x;
        world.run(1);
        return hero.object().position().x - before;
    };
    const float usual = way();
    hero.StartBuffEffect("", BUFF_EFFECT_TYPE::DEBUFF_SLOW, SOLDIER_RACE::ORC, SOLDIER_CLASS::BALLOON, 1);
    EXPECT_LT(way(), usual * 0.9f);
    hero.RemoveBuffEffect(BUFF_EFFECT_TYPE::DEBUFF_SLOW);
    EXPECT_NEAR(way(), usual, 0.001f);
}

TEST_F(UnitView, StunnedItNeitherWalksNorStrikesAndStrikesRightAfterwards) {
    ClientSoldier &hero = swordsman({0, 0}), &victim = swordsman({0.3f, 0}, false);
    hero.StartBuffEffect("", BUFF_EFFECT_TYPE::DEBUFF_STUNNING, SOLDIER_RACE::ELF, SOLDIER_CLASS::DRUID, 1);
    hero.SetTarget({2, 0}, {}, nullptr);
    world.run(1);
    EXPECT_EQ(hero.object().position().x, 0);
    // Ordered while the unit is bound; the order must be kept and not dropped.
    hero.SetAttackState(victim, {});
    world.run(1);
    EXPECT_TRUE(hero.CheckIsPlayingAnimation("anim_stand"));
    hero.RemoveBuffEffect(BUFF_EFFECT_TYPE::DEBUFF_STUNNING);
    // Two frames are enough: the strike begins at once, without a new order from the host.
    world.run(0.04f);
    EXPECT_FALSE(hero.CheckIsPlayingAnimation("anim_stand"));
}

TEST_F(UnitView, EveryTeamIsHeardComingThatNobodyOnTheFieldHasSummoned) {
    const AudioController& audio = world.create("Audio").add<AudioController>();
    // Looks at all the sources, as the test does not care which of them plays the call.
    auto isHeard = [&] { return std::ranges::any_of(audio.AudioSources, [](auto* one) { return one->isPlaying(); }); };
    // The silent team has to come first, since a sound that is still playing would hide a mistake
    // here.
    tell(TeamStartDeploy{"10", -10, 7, SOLDIER_RACE::ELF, SOLDIER_CLASS::TREANT_MINION, 1, {2, 0}});
    EXPECT_FALSE(isHeard());
    tell(TeamStartDeploy{"10", -1111, 8, SOLDIER_RACE::TITAN, SOLDIER_CLASS::LEAFAGON, 0, {4, 0}});
    EXPECT_TRUE(isHeard());
}

// The short form of the command does not name the side that binds it.
TEST_F(UnitView, IsBoundByEitherFormOfTheCommand) {
    for (bool isNamed : {false, true}) {
        SCOPED_TRACE(isNamed);
        // A new unit for each form, so the binding from the first pass cannot answer for the
        // second.
        const ClientSoldier& unit = swordsman({0, 0});
        std::vector<std::string> fields{unit.ClientID, "2", "0", "1", "2", "13", "1"};
        // The long form has the side that binds, "10", at index 3, and the fields after it move up
        // by one.
        if (isNamed) fields.insert(fields.begin() + 3, "10");
        Command command = readCommand(28, fields);
        // The team was made by the view, so its id does not match the one in the text. get()
        // throws if the fields were read as another command.
        std::get<SoldierBuff>(command).Unit.TeamID = unit.TeamID;  // none that a host gives
        tell(command);
        EXPECT_TRUE(unit.IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_STUNNING));
    }
}

TEST_F(UnitView, BarSlidesToTheHitPointsAndGoesWithTheLast) {
    ClientSoldier& unit = swordsman({0, 0});
    const engine::SceneObject& bar = unit.HealthDisplayController->object();
    // A unit that has not been hurt shows no bar.
    EXPECT_FALSE(bar.isActive());
    unit.SetAttackInjure(10, SOLDIER_RACE::ORC, SOLDIER_CLASS::AXE, 40, unit.Design_Data.Hp);
    // whole holds the last width seen and starts at a full bar; share is where the bar has to end,
    // 40 hit points of the design's maximum.
    float whole = 1, share = 40.0f / static_cast<float>(unit.Design_Data.Hp);
    for (int frame = 0; frame < 20; ++frame) {  // never jumps and never grows
        // Checked before the step, so the first pass looks at the bar right after the blow, when
        // it must not have jumped yet. From frame to frame it may lose less than 0.15.
        EXPECT_LE(shownHp(unit), whole);
        EXPECT_GT(shownHp(unit), whole - 0.15f);
        whole = shownHp(unit);
        world.step();
    }
    EXPECT_TRUE(bar.isActive());
    EXPECT_NEAR(shownHp(unit), share, 0.001f);
    unit.SetDeathState();
    world.run(0.7f);
    EXPECT_FALSE(bar.isActive());
}

// Titans are stronger than their design says, and the bar must not run out of its frame.
TEST_F(UnitView, BarOfAStrongerTitanStaysInItsFrame) {
    ClientSoldier& titan = add(SOLDIER_RACE::TITAN, SOLDIER_CLASS::LEAFAGON, {0, 0});
    // 4000 of 5000 is 0.8. The maximum has to be the one that came with the blow, not the one in
    // the titan's design.
    titan.SetAttackInjure(10, SOLDIER_RACE::ORC, SOLDIER_CLASS::AXE, 4000, 5000);
    world.run(1);
    EXPECT_NEAR(shownHp(titan), 0.8f, 0.001f);
}

TEST_F(UnitView, RisesWithItsKingdomAndItsCastle) {
    const ClientSoldier& unit = swordsman({0, 0});
    const ClientKingdom& home = *views().HomeKingdom();
    const int before = home.pillar(0)->MaxHp;
    // One command has to reach both the units on the field and the castle, pillar 0.
    tell(KingdomUpgraded{home.ClientID(), 2});
    world.run(0.1f);
    EXPECT_EQ(unit.Design_Data.Level, 2);
    EXPECT_GT(home.pillar(0)->MaxHp, before);
}

TEST_F(UnitView, UpgradeKeepsTheShareOfHitPoints) {
    ClientSoldier& unit = swordsman({0, 0});
    // The blow is told as 1 hit point left of 3, so the unit is wounded before it is upgraded.
    unit.SetAttackInjure(1, SOLDIER_RACE::ORC, SOLDIER_CLASS::AXE, 1, 3);
    Ser_Soldier better = unit.Design_Data;
    better.Hp = unit.Design_Data.Hp * 4 / 3;
    int before = unit.GetCurrentHp();
    unit.Upgrade(better);
    // The maximum grows by a third and the hit points with it: 100 become 133.33, and the
    // tolerance of 0.5 leaves room for rounding.
    EXPECT_NEAR(unit.GetCurrentHp(), before * 4.0f / 3, 0.5f);
}

// Who shoots what, from how far away; a shot aims at any point of its target. No "arc" is a straight flight.
struct ShotCase {
    SOLDIER_RACE race;
    SOLDIER_CLASS shooter;
    // Where the target stands along x; a negative value means a shot to the left.
    float way;
    const char* shot;
    // How long the picture of the shot can be seen.
    float seconds;
    bool isArc;
};
constexpr ShotCase kShots[] = {
    {SOLDIER_RACE::HUMAN, SOLDIER_CLASS::PRIEST, 1.5f, "PriestAttackEff", 0.25f, false},
    {SOLDIER_RACE::HUMAN, SOLDIER_CLASS::PRIEST, 0.02f, "PriestAttackEff", 0.125f, false},
    {SOLDIER_RACE::ELF, SOLDIER_CLASS::DRUID, 1.6f, "DruidMagic", 0.2f, false},
    {SOLDIER_RACE::ELF, SOLDIER_CLASS::DRUID, 1.9f, "DruidMagic", 0.5f, false},
    {SOLDIER_RACE::ELF, SOLDIER_CLASS::HUNTRESS, 2, "HuntressArrow_BLUE", 0.35f, true},
    {SOLDIER_RACE::ORC, SOLDIER_CLASS::HORDE, 1.2f, "HarpoonSmall", 0.3f, true},
    {SOLDIER_RACE::ORC, SOLDIER_CLASS::HORDE, -1.2f, "HarpoonSmall", 0.3f, true},
    {SOLDIER_RACE::UNDEAD, SOLDIER_CLASS::DRAGON, -1.5f, "DragonFireBullet", 0.2f, false},
};

// As another device may tell them.
TEST(HitPoints, StayWithinTheirMaximum) {
    constexpr int kMost = std::numeric_limits<int>::max(), kLeast = std::numeric_limits<int>::min();
    struct {
        int maximum, carried, carriedMaximum, result;
    } cases[] = {{300, 50, 100, 150},  {100, 40, 100, 40},    {300, 120, 100, 300}, {300, -5, 100, 0},
                 {300, kMost, 1, 300}, {300, kLeast, 100, 0}, {300, kMost, 0, 300}, {300, kMost, kLeast, 300}};
    // The share is carried over: 50 of 100 becomes 150 of 300. Too much ends at the maximum and
    // less than nothing at 0. The largest int times 300 does not fit an int, and a carried maximum
    // of 0 or below cannot be divided by; with hit points left, both must give the full 300.
    for (const auto& c : cases) EXPECT_EQ(ofMaximum(c.maximum, c.carried, c.carriedMaximum), c.result) << c.carried;
}

TEST_F(UnitView, BlowsLeaveAnArcOrALineTowardsTheirTarget) {
    std::set<std::string> seen;
    for (int blow = 0; blow < 12; ++blow) {
        // Even blows go to the left and odd ones to the right, so both directions are tried with
        // new units each time.
        const float way = blow % 2 ? 0.5f : -0.5f;
        ClientSoldier &striker = swordsman({0, 0}, true), &target = swordsman({way, 0}, false);
        striker.SetAttackState(target, {});
        const engine::SceneObject* trace = nullptr;
        for (int frame = 0; frame < 100 && !trace; ++frame) {
            world.step();
            // Sparks may appear as well, but they are not the trace of the blow and are passed
            // over.
            for (IFreeGameObject* effect : battle.IFreeGameObjetList)
                if (auto& object = dynamic_cast<FlyingShot*>(effect)->object(); object.name() != "BlowSparks")
                    trace = &object;
        }
        ASSERT_TRUE(trace);
        world.step();
        seen.insert(trace->name());
        // Both are drawn to the right.
        EXPECT_GT(trace->transform().applyDirection({1, 0}).x * way, 0) << trace->name() << " to " << way;
        views().HomeKingdom()->RemoveTeamFromKingdom(striker.TeamID);
        views().EnemyKingdom()->RemoveTeamFromKingdom(target.TeamID);
        // Gives the effects time to end, or the next pass could take an old trace for its own.
        world.run(2);
    }
    // Both kinds of trace have to turn up within the twelve blows.
    EXPECT_EQ(seen, (std::set<std::string>{"BlowSwing", "BlowThrust"}));
}

TEST_F(UnitView, NothingThatArrivesLeavesTheRangeOfHitPoints) {
    const ClientSoldier& unit = swordsman({0, 0});
    ClientKingdom& home = *views().HomeKingdom();
    const UnitRef name{home.ClientID(), home.Army.back()->TeamID, 0};
    const ClientPillar& wall = *home.GetWall();
    const ClientSoldier& archer = *home.Army.front()->Soldiers[0];
    ASSERT_EQ(archer.JobClass, SOLDIER_CLASS::BOW_MAN);
    // The archer on the wall carries the label with the wall's hit points, so it must show the
    // same limited number as the wall.
    const auto& archersSay = *dynamic_cast<HealthTextDisplay&>(*archer.HealthDisplayController).HealthGUIText;
    // One value lies far above any maximum and one below 0; both reach the unit and the wall
    // through the three commands that carry hit points.
    for (int hp : {1'000'000, -5}) {
        const int whole = hp > 0 ? unit.Design_Data.Hp : 0, wholeWall = hp > 0 ? wall.MaxHp : 0;
        tell(RefreshHp{name, hp});
        EXPECT_EQ(unit.GetCurrentHp(), whole);
        tell(CannonBallDropped{"10", {{name, hp}}});
        EXPECT_EQ(unit.GetCurrentHp(), whole);
        // Here the maximum of 100 is told along with the value, so a million of 100 still has to
        // end at the wall's own maximum.
        tell(PillarInjure{{home.ClientID(), 1}, 30, true, SOLDIER_RACE::ORC, SOLDIER_CLASS::AXE, hp, 100});
        EXPECT_EQ(wall.GetCurrentHp(), wholeWall);
        EXPECT_EQ(archersSay.text(), engine::text(wholeWall));
    }
}

TEST_F(UnitView, ShotsLeaveWithTheBlowAndArriveInTheirTime) {
    for (const ShotCase& c : kShots) {
        SCOPED_TRACE(engine::join(c.shot, " from ", c.way));
        ClientSoldier &shooter = add(c.race, c.shooter, {0, 0}), &target = swordsman({c.way, 0}, false);
        auto& flying = battle.IFreeGameObjetList;
        bool hasStruck = false;
        shooter.GetSpineSkeleton().onEvent(shooter.GetSpineSkeleton(), [&](const std::string& event, const auto&) {
            hasStruck |= event == "deal_damage";
        });
        shooter.SetAttackState(target, {});
        for (int frame = 0; frame < 200 && flying.empty(); ++frame) {
            // Checked before each step while nothing flies yet: if the blow came in one frame and
            // the shot only in a later one, this would fail.
            EXPECT_FALSE(hasStruck);
            world.step();
        }
        ASSERT_EQ(flying.size(), 1u);
        auto* shot = dynamic_cast<FlyingShot*>(flying[0]);
        const engine::SceneObject& object = shot->object();
        EXPECT_EQ(object.name(), c.shot);
        float start = object.position().y, highest = start, age = 0;
        const auto picture = object.component<engine::SpriteRenderer>();
        // Counts the steps until the picture is switched off. The limit of one second ends the
        // loop for a shot that never arrives.
        for (; picture->isEnabled() && age < 1; age += engine::kStep) {
            const Vec2 place = object.position().xy(), tip = object.transform().applyDirection({1, 0});
            highest = std::max(highest, place.y);
            world.step();
            const Vec2 way = object.position().xy() - place;
            // The product of the tip's direction and the last step is negative when they point
            // apart. It is 0 when the shot did not move, which is allowed.
            EXPECT_GE(tip.x * way.x + tip.y * way.y, 0) << "flies tail first";
        }
        EXPECT_NEAR(age, c.seconds, engine::kStep * 1.5f);
        EXPECT_LT(distance(object.position().xy(), target.object().position().xy()), 0.4f);
        // An arc rises more than 0.05 above the higher of its two ends; a straight flight does
        // not, even when it climbs.
        EXPECT_EQ(c.isArc, highest > std::max(start, object.position().y) + 0.05f);
        // The shooter stops attacking before it is removed, so no second shot joins the one that
        // is being watched.
        shooter.SetFindState();
        views().HomeKingdom()->RemoveTeamFromKingdom(shooter.TeamID);
        views().EnemyKingdom()->RemoveTeamFromKingdom(target.TeamID);
        world.run(2);
        // A shot that has arrived may stay in the list for a while after its picture is gone,
        // hence the two seconds before.
        EXPECT_TRUE(flying.empty()) << "it goes back to the pool when nothing of it can be seen";
    }
}

// The target is gone, and somebody else may use its object by the time the blow lands.
TEST_F(UnitView, BuildingsKnowWhatTheyAimAtWhileItIsThere) {
    const ClientPillar& wall = *views().HomeKingdom()->GetWall();
    const int team = swordsman({0, 0}, false).TeamID;
    auto aim = [&] { tell(PillarFoundTarget{{wall.ClientID, wall.PillarID}, {"10", team, 0}}); };
    aim();
    // The command names the target by side, team and number; the wall has to turn that into the
    // unit that is on the field.
    EXPECT_EQ(wall.EnemyTarget(), views().EnemyKingdom()->GetSoldierFromKingdom(team, 0));
    tell(PillarLostTarget{{wall.ClientID, wall.PillarID}});
    EXPECT_FALSE(wall.EnemyTarget());
    aim();
    // Nobody tells the wall that it has lost its target this time. It has to find out by itself
    // that the unit's life is over.
    views().EnemyKingdom()->RemoveTeamFromKingdom(team);
    EXPECT_FALSE(wall.EnemyTarget());
}

TEST_F(UnitView, ShootsNobodyInTheNextLifeOfItsTarget) {
    ClientSoldier& shooter = add(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::PRIEST, {0, 0});
    ClientSoldier* target = &swordsman({1, 0}, false);
    shooter.SetAttackState(*target, {});
    // Ends before the priest's blow lands, so the shot has not left when the target is taken away.
    world.run(0.1f);
    views().EnemyKingdom()->RemoveTeamFromKingdom(target->TeamID);
    // The pool has to give the same object to the new swordsman; otherwise the shooter could not
    // mistake him for its target.
    ASSERT_EQ(&swordsman({2, 0}, false), target);
    world.run(1.5f);
    // In 1.5 seconds no shot may have been made, although the address that the shooter aimed at is
    // in use again.
    EXPECT_TRUE(battle.IFreeGameObjetList.empty());
}

}  // namespace
