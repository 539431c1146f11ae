// What each unit class does that no other does.
#include <gtest/gtest.h>

#include <set>

#include "battle/model/units/UnitFactory.h"
#include "design/DesignHelper.h"
#include "names/UnitClass.h"
#include "support/HostBattle.h"

using engine::enumName;
using engine::Vec3;
using enum SOLDIER_CLASS;

namespace {

// The race follows from the class, so callers name the class alone. Left out, the three branches
// are zero.
Ser_Soldier designOf(SOLDIER_CLASS soldierClass, int level = 1, std::array<int, 3> branches = {}) {
    Ser_Soldier design = DesignHelper::GetDesignSoldierData(unitClass(soldierClass).Race, soldierClass, level,
                                                            branches[0], branches[1], branches[2]);
    design.Race = unitClass(soldierClass).Race;
    design.JobClass = soldierClass;
    return design;
}

// Stands and takes it.
Ser_Soldier victim(SOLDIER_TYPE type) {
    // 9999 hit points outlast the longest story. Without speed and without target types it neither
    // comes nearer nor strikes back, so what is told about blows is the doing of the own unit.
    Ser_Soldier design = plainUnit();
    design.Hp = 9999;
    design.Speed = 0;
    design.Target_Types = {};
    design.SoldierType = type;
    return design;
}

// A battle that retells the host's commands as short words, so that a whole fight can be compared
// with one line of text.
class Fight : public HostBattle {
public:
    // The order of the calls gives the letters: each victim is a team of its own, and the first
    // one added is A.
    ServerSoldier& addVictim(Vec3 place, SOLDIER_TYPE type = SOLDIER_TYPE::GROUND) {
        return add(enemy, victim(type), place);
    }

    // Steps for so long and tells what happened to the victims A, B … and what the own unit did: "A60" it took 60 from
    // A, "/" its attack round is over, "calls27" a team of that class.
    std::string story(float time) {
        // Reading uses the commands up, so two stories in a row never tell the same event twice. A
        // time of 0 reads what is there already.
        std::string story;
        run(time);
        for (const std::string& command : engine::split(told(), ';')) {
            // Commands without a short form come back empty and are left out.
            const std::string event = shortly(engine::split(engine::trim(command), ' '));
            if (!event.empty()) story += (story.empty() ? "" : " ") + event;
        }
        return story;
    }

private:
    static std::string shortly(const std::vector<std::string>& words) {
        using enum COMMAND_ID;
        // The first two teams of a side are the archers on its wall.
        const auto who = [&] {
            // The victims' teams start at number 2, so team 2 becomes A and team 3 becomes B.
            // Whatever belongs to side "1" is "own".
            return words[1] == "1" ? "own" : std::string(1, static_cast<char>('A' + std::stoi(words[2]) - 2));
        };
        // With nothing told, the first word is empty and std::stoi would throw on it. The 0 in its
        // place leads to the empty default.
        switch (static_cast<COMMAND_ID>(words[0].empty() ? 0 : std::stoi(words[0]))) {
            // In "25 2 2 0 70" the word at index 4 is the damage, which gives "A70".
            case CLIENT_SET_SOLDIER_INJURE_STATE: return who() + words[4];
            case CLIENT_SET_PILLAR_INJURE_STATE: return (words[2] == "0" ? "castle" : "wall") + words[3];
            case CLIENT_SET_SOLDIER_BUFF_EFFECT:
                return (words[4] == "1" ? "stun " : words[4] == "2" ? "weaken " : "slow ") + who();
            case CLIENT_SET_SOLDIER_FETCHER_TARGETS:
            // A target takes two words. Ten words make 10 / 2 - 2 = 3 shots.
            case CLIENT_SET_SOLDIER_HUNTRESS_TARGETS: return "volley" + std::to_string(words.size() / 2 - 2);
            case CLIENT_SET_SOLDIER_SKILL_STATE: return "skill";
            case CLIENT_SET_SOLDIER_END_SKILL_STATE: return "calm";
            case CLIENT_SET_SOLDIER_LOSE_TARGET: return "look";
            case CLIENT_SET_SOLDIER_SPEARMAN_RESET_CHAINS: return "rest";
            case CLIENT_SET_SOLDIER_DONE_ATTACK: return "/";
            case CLIENT_SET_SOLDIER_DEATH_STATE: return "dies";
            // The word at index 5 is the class of the new team, as a number.
            case CLIENT_SET_TEAM_START_DEPLOY: return "calls" + words[5];
            default: return "";
        }
    }
};

}  // namespace

TEST(UnitClasses, FightInTheirOwnWay) {
    // Ground units A, C and D on the right and E on the left, B flies on the right; for those that attack only
    // buildings the wall, with A on it. First the size of a team and the hit points of a unit. Only titans are all
    // alike.
    const std::pair<SOLDIER_CLASS, const char*> cases[] = {
        {BOW_MAN, "1x100 B56 / B56"},
        {SWORDMAN, "4x105 A44 / A44"},
        {GUNNER, "2x85 B47 / B47"},
        {GIANT, "1x2800 wall300 / wall300"},
        {CAVALRY, "1x750 A220 / A220"},
        {PRIEST, "1x140 B59 / B59"},
        {LANCER, "2x315 A40 / A40"},
        {BALLOON, "1x1050 wall460 / wall460"},
        {GLADIATOR, "2x520 A55 / A55"},
        {HUNTRESS, "1x35 B59 / B59"},
        {CENTAURUS, "1x840 A72 C72 D72 / A72"},
        {TREANT, "1x1250 wall213 / wall213 / skill calls14"},
        {DRUID, "1x210 B0 stun B / look A0 stun A / look B70 / look"},
        {TREANT_MINION, "2x245 wall66 / wall66"},
        {GROVE, "3x245 wall66 / wall66"},
        {ANGEL, "1x425 B285 / B285"},
        {BEAST, "1x3500 A425 C52 D52 E52 /"},
        {SPEARMAN, "1x295 B59 rest B59 skill B59 B59 / B59 B59 / B59 B59 calm rest B59 skill"},
        {SHAMAN, "1x105 B0 weaken B / look A0 weaken A C0 weaken C D0 weaken D E0 weaken E / look"},
        {RIDER, "1x840 wall225 / wall225"},
        {AXE, "1x240 A60 C60 / A60 C60"},
        {HORDE, "3x75 B40 / B40"},
        {WINGS_RIDER, "3x14 B45 / B45"},
        {SKELETON, "8x15 A50 / A50"},
        {FLETCHER, "1x175 volley3 B60 B60 B60 /"},
        {NECROMANCER, "1x560 A122 / A122 / A122 / A122 / skill calls27"},
        {NECROMANCER_MINION, "4x15 A50 / A50"},
        {DRAGON, "1x2560 / A458 C100 D100 E100 / /"},
        {BOMB_BAT, "3x35 B65 slow B A65 slow A C65 slow C D65 slow D E65 slow E dies"},
        {BOMB_SHIP, "1x3250 B476 slow B / B476"},
        {BOMB_SHIP_MINION, "8x35 B65 slow B A65 slow A C65 slow C D65 slow D E65 slow E dies"},
        {LEAFAGON, "1x3300 wall333 / wall333"},
        {SKELEGON, "1x3300 wall333 / wall333"},
        {FREEZAGON, "1x3300 wall333 / wall333"},
        {MAGMAGON, "1x3300 wall333 / wall333"},
    };
    // Holds the expected texts, not the ones played, to find two classes that are described alike.
    std::set<std::string> stories;
    for (const auto& [soldierClass, expected] : cases) {
        Fight fight;
        const Ser_Soldier design = designOf(soldierClass);
        // The class's own design decides the scene: a unit that cannot attack ground units is put
        // near the enemy's wall instead.
        const bool fightsUnits = design.Target_Types.contains(SOLDIER_TYPE::GROUND);
        const ServerSoldier& unit = fight.add(fight.home, design, {fightsUnits ? 0 : 2.55f, 0.6f});
        if (fightsUnits) {
            // These calls must keep their order, since it makes the unit at 0.25 A, the flyer B,
            // those at 0.45 and 0.5 C and D, and the one on the left E.
            fight.addVictim({0.25f, 0.6f});
            fight.addVictim({0.4f, 0.6f}, SOLDIER_TYPE::AIR);
            for (float x : {0.45f, 0.5f, -0.3f}) fight.addVictim({x, 0.6f});
        } else {
            fight.addVictim({2.9f, 0.6f});
        }
        // Four swordmen with 105 hit points begin with "4x105". Only the beginning of the nine
        // seconds is compared, so the expected text may stop once the class has shown its way.
        const std::string story = engine::join(design.Size, "x", design.Hp, " ", fight.story(9));
        EXPECT_TRUE(story.starts_with(expected)) << enumName(soldierClass) << ": " << story;
        // insert() reports false for a text that is there already. Some classes, such as
        // TREANT_MINION and GROVE, differ in the size of the team alone.
        EXPECT_TRUE(stories.insert(expected).second || unit.Race == SOLDIER_RACE::TITAN) << enumName(soldierClass);
        EXPECT_EQ(unit.JobClass, soldierClass);
        EXPECT_EQ(unit.Race, unitClass(soldierClass).Race);
    }
}

TEST(UnitClasses, AreMadeOnlyUnderTheirOwnRace) {
    EXPECT_TRUE(CreateSoldier(SOLDIER_RACE::ELF, HUNTRESS));
    EXPECT_FALSE(CreateSoldier(SOLDIER_RACE::HUMAN, HUNTRESS));
    // The right race is not enough for every class, and numbers outside both enums give no unit
    // either.
    EXPECT_FALSE(CreateSoldier(SOLDIER_RACE::ELF, SENTRY));
    EXPECT_FALSE(CreateSoldier(SOLDIER_RACE::NONE, SWORDMAN));
    EXPECT_FALSE(CreateSoldier(static_cast<SOLDIER_RACE>(6), static_cast<SOLDIER_CLASS>(99)));
}

// All shoot at A, far away, and have turned to B when it lands, or to nobody.
TEST(UnitClasses, ProjectilesKnowWhomTheyHit) {
    struct Case {
        SOLDIER_CLASS soldierClass;
        // Empty texts mean the shot is lost when the thrower turns away. A in both means it keeps
        // to the one it was thrown at. B and then nothing, as for WINGS_RIDER, means it strikes
        // whomever the thrower faces when it lands.
        const char *whenTurned, *whenAlone;
    };
    const Case cases[] = {
        {BOW_MAN, "", ""},
        {HUNTRESS, "", ""},
        {HORDE, "", ""},
        {DRUID, "", ""},
        {PRIEST, "A59", "A59"},
        {SHAMAN, "A0 weaken A", "A0 weaken A"},
        {SPEARMAN, "A59 rest", "A59 rest"},
        {FLETCHER, "volley3 A60 A60 A60", "volley3 A60 A60 A60"},
        {WINGS_RIDER, "B45", ""},
        {DRAGON, "/ B458 A100", "/ A100"},
        {BALLOON, "B460 A460", ""},
    };
    for (const auto& [soldierClass, whenTurned, whenAlone] : cases) {
        for (bool isAlone : {false, true}) {
            Fight fight;
            ServerSoldier& unit = *fight.addTeam(fight.home, designOf(soldierClass), {0, 0.6f}).Soldiers[0];
            ServerSoldier& a = fight.addVictim({2.15f, 0.6f});
            ServerSoldier& b = fight.addVictim({-2, 0.6f});
            unit.SetTeamTarget(&a);
            // The callback belongs to hits at close range. A stands 2.15 away, so it must not be
            // called.
            unit.Attack([] { ADD_FAILURE() << "only for near shots"; });
            // The shot is still in the air here. Turning before Attack would only change whom it
            // is thrown at.
            unit.SetTeamTarget(isAlone ? nullptr : &b);
            EXPECT_EQ(fight.story(0.6f), isAlone ? whenAlone : whenTurned) << enumName(soldierClass);
        }
    }
}

TEST(UnitClasses, AProjectileDoesNotWakeItsDeadThrower) {
    Fight fight;
    ServerSoldier& priest = *fight.addTeam(fight.home, designOf(PRIEST), {4, 0.5f}).Soldiers[0];
    priest.SetTeamTarget(&fight.enemy.GetMainPillar());
    priest.Attack({});
    // The death comes after the throw, so "dies" is told before the castle loses its 59.
    priest.SetDeath();
    EXPECT_EQ(fight.story(1), "dies castle59");
    EXPECT_EQ(priest.State, SOLDIER_STATE::DEATH);
}

// Its clock would stand still for ever if only the frenzy started it.
TEST(UnitClasses, ASpearmanWithASingleSpearThrowsAgainAndAgain) {
    Fight fight;
    Ser_Soldier design = designOf(SPEARMAN);
    design.NumberShoots = 1;
    const ServerSoldier& unit = fight.add(fight.home, design, {0, 0.5f});
    ServerSoldier& enemy = fight.addVictim({0.5f, 0.5f});
    // Each throw is followed by its own "rest", not just the first of a series.
    EXPECT_TRUE(fight.story(5).ends_with("A59 rest A59 rest A59 rest"));
    enemy.SetDeath();
    fight.run(2);
    // A dead enemy has to be let go, or the spearman would be stuck with it.
    EXPECT_NE(unit.GetEnemyTarget(), &enemy);
}

TEST(UnitClasses, SummonersStandStillWhileTheyCall) {
    struct {
        SOLDIER_CLASS summoner;
        float calls, ends;  // seconds after the beginning
    } cases[] = {{TREANT, 0.4f, 2.05f}, {NECROMANCER, 0.415f, 2.33f}};
    for (const auto& c : cases) {
        Fight fight;
        ServerSoldier& unit = fight.add(fight.home, designOf(c.summoner), {-2, 0.5f});
        // Looks after each step and uses up what was told, so the next search starts behind the
        // event found. Returns the seconds that passed.
        const auto secondsUntil = [&](const char* event) {
            const float begin = fight.seconds;
            EXPECT_TRUE(fight.runUntil([&] { return fight.story(0).find(event) != std::string::npos; })) << event;
            return fight.seconds - begin;
        };
        // Only brings the battle to the start of the call; the times in the table count from here.
        secondsUntil("skill");
        const float x = unit.GetPosition().x;
        unit.SetCurrentHp(0);  // even death has to wait
        const float calls = secondsUntil("calls");
        EXPECT_NEAR(calls, c.calls, 0.021f);
        EXPECT_EQ(fight.home.TeamSoldiers.back()->TeamRace, unit.Race);
        // The end is the sum of both parts: for TREANT about 0.4 to the call and 1.65 more until
        // it is calm, 2.05 together.
        EXPECT_NEAR(calls + secondsUntil("calm"), c.ends, 0.021f);
        EXPECT_EQ(unit.GetPosition().x, x);
        // With no hit points since the start of the call, the summoner dies only now that the call
        // is over.
        EXPECT_EQ(fight.story(0.1f), "dies");
    }
}

TEST(UnitClasses, ABombShipLeavesItsBats) {
    Fight fight;
    fight.add(fight.home, designOf(BOMB_SHIP), {1, 0.5f}).SetCurrentHp(0);
    // The bats are called before the ship is told dead.
    EXPECT_EQ(fight.story(0.02f), "calls31 dies");
    const ServerTeamSoldier& bats = *fight.home.TeamSoldiers.back();
    EXPECT_EQ(bats.Soldiers.size(), 8u);
    EXPECT_EQ(bats.TeamClass, BOMB_SHIP_MINION);
    // They come out in a ring of radius 0.5 around the place of the ship.
    for (const ServerSoldier* bat : bats.Soldiers) EXPECT_NEAR(distance(bat->GetPosition(), {1, 0.5f}), 0.5f, 0.05f);
}

TEST(UnitClasses, BatsSpreadOverTheirEnemies) {
    Fight fight;
    ServerTeamSoldier& flock = fight.addTeam(fight.home, designOf(BOMB_BAT), {0, 0.5f}, 3);
    for (float x : {0.8f, 0.9f, 1.0f}) fight.addVictim({x, 0.5f});
    flock.SetFightState(false);
    fight.step();
    std::set<const IServerBattleObject*> targets;
    // The set keeps different targets only. Had two bats chosen the same victim, fewer than three
    // would be left.
    for (const ServerSoldier* bat : flock.Soldiers) targets.insert(bat->GetEnemyTarget());
    EXPECT_EQ(targets.size(), 3u);
}

TEST(UnitClasses, ABatThatIsShotDownStillGoesOff) {
    Fight fight;
    ServerSoldier& bat = fight.add(fight.home, designOf(BOMB_BAT), {0, 0.5f});
    fight.addVictim({0.3f, 0.5f});
    // Losing the last hit point starts the bat's skill instead of its death. The 9 that follow
    // leave no "own9" in the story, and A still gets the 65.
    bat.SetCurrentHp(0);
    fight.step();
    bat.Injure({.Power = 9});  // nothing hurts it any more
    EXPECT_EQ(fight.story(1), "skill A65 slow A dies");
}

TEST(UnitClasses, AWingsRiderFightsOnWithoutItsMount) {
    Fight fight;
    ServerSoldier& rider = fight.add(fight.home, designOf(WINGS_RIDER), {0, 0.5f});
    BuffEffect stun;
    stun.Buff_Type = BUFF_EFFECT_TYPE::DEBUFF_STUNNING;
    stun.Duration = 9;
    rider.AddBuff(stun, SOLDIER_RACE::NONE, SOLDIER_CLASS::NONE, 1);
    // The first death takes only the mount: "dies" is told, yet the unit stands up again with 140
    // hit points and a strike of 40.
    rider.SetCurrentHp(0);
    EXPECT_EQ(fight.story(0.4f), "stun own dies");
    EXPECT_EQ(rider.State, SOLDIER_STATE::STAND);
    EXPECT_EQ(rider.GetCurrentHP(), 140);
    EXPECT_EQ(rider.Damage, 40);  // a goblin's
    fight.run(0.1f);
    // The stun of 9 seconds is gone with the mount, or the rider could not look for enemies after
    // half a second.
    EXPECT_EQ(rider.State, SOLDIER_STATE::FIND);
    // The second time there is no mount left to lose, and the death is final.
    rider.SetCurrentHp(0);
    EXPECT_EQ(fight.story(0.1f), "dies");
    EXPECT_EQ(rider.State, SOLDIER_STATE::DEATH);
}

// Near arrows all end in the target.
TEST(UnitClasses, ASplitArrowHitsANeighbourFromAfar) {
    // At 1.2 both arrows hit A. At 2.4 the second one goes to B, who stands 0.3 behind.
    for (const auto& [x, expected] : {std::pair{1.2f, "volley2 A50 A50"}, {2.4f, "volley2 A50 B50"}}) {
        Fight fight;
        ServerSoldier& huntress = *fight.addTeam(fight.home, designOf(HUNTRESS, 3, {0, 0, 1}), {0, 0.5f}).Soldiers[0];
        // The target has to be added before its neighbour, so that it is A in the story.
        huntress.SetTeamTarget(&fight.addVictim({x, 0.5f}));
        fight.addVictim({x + 0.3f, 0.5f});
        huntress.Attack([] { ADD_FAILURE() << "the volley takes its place"; });
        EXPECT_EQ(fight.story(0.5f), expected);
    }
}

TEST(UnitClasses, TitansGrowWithEveryPair) {
    Fight fight;
    // Has to be set before the titan is added. 3300 x 1.15 = 3795 hit points, and 333 x 1.15 =
    // 382.95 is rounded to 383.
    fight.powerOfTitans = 0.15f;
    const ServerSoldier& titan = fight.add(fight.home, designOf(MAGMAGON), {0, 0.5f});
    EXPECT_EQ(titan.GetCurrentHP(), 3795);
    EXPECT_EQ(titan.Damage, 383);
}
