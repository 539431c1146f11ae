// Castle, wall and cannon as the player sees them, with the templates of the game.
#include <gtest/gtest.h>

#include "battle/client/BackgroundController.h"
#include "battle/client/ClientCannon.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/FlyingShot.h"
#include "battle/client/HealthDisplay.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/client/LevelUpLooks.h"
#include "battle/client/PillarDamageEffectController.h"
#include "battle/client/PoolingSystemHelper.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkServerController.h"
#include "engine/base/Log.h"
#include "engine/templates/Template.h"
#include "services/PoolingSystem.h"

using namespace engine;

namespace {

// Both sides have joined; the host's commands are made up by the tests. The own side is "1", on the left.
class Buildings : public testing::Test {
protected:
    // Does by hand what the inactive battle does not: sets the host's role and the home ID, then
    // gives each join to Sides and to the client. The home ID comes before the joins, so that it
    // is known by then which of the two is the own side.
    Buildings() {
        world.create("Pool").add<PoolingSystem>();
        world.create("Client").add<KingdomManagerClient>();
        battle.NetworkServer_GC->Role = NETWORK_ROLE::HOST;
        battle.Sides.setHomeID("1");
        for (const char* id : {"1", "2"}) {
            KingdomJoin join;
            join.ClientID = id;
            join.Name = id;
            battle.Sides.apply(join);
            client().OnExecuteCommands(0, join);
        }
    }
    KingdomManagerClient& client() { return *KingdomManagerClient::current(); }
    ClientCastle& castle() { return *client().HomeKingdom()->GetMainCastle(); }
    ClientWall& wall(const char* id = "1") { return dynamic_cast<ClientWall&>(*client().GetKingdom(id)->GetWall()); }
    // hp is what the building has left, not what the blow takes away: 3150 leaves a wall of 4200
    // with three quarters.
    static void hit(ClientPillar& building, int hp) {
        building.Injure(1, hp, building.MaxHp, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN);
    }
    // Walls and cannons are moved on by hand, before each step of the world, since the battle is
    // inactive. Both cannons must exist: once a castle has fallen, a test has to step the world
    // itself.
    void run(float seconds) {
        for (float t = 0; t < seconds; t += kStep) {
            for (const char* id : {"1", "2"}) {
                wall(id).UpdatePillar(kStep);
                client().GetKingdom(id)->Cannon->UpdateCannon(kStep);
            }
            battle.IFreeGameObjetList.clear();  // shots in flight are nobody's business here
            world.step();
        }
    }

    log::Capture log;
    World world;
    World::Use use{world};
    GameManagerController& battle = [this]() -> GameManagerController& {
        SceneObject& root = world.create("Battle");
        root.setActive(false);  // the battle itself never starts
        return root.add<GameManagerController>();
    }();
};

}  // namespace

TEST_F(Buildings, GateOpensForWhoComesFromTheCastleAndClosesBehindHim) {
    struct Case {
        const char* id;
        SOLDIER_CLASS soldierClass;
        TEAM_STATE state;
        float ahead;  // of the wall, towards the enemy
        bool opens;
    };
    // The gate opens for who is half a unit behind it, marching or fighting. It stays shut for who
    // is already outside, too far behind at -0.8, still being deployed, or a balloon.
    const Case cases[] = {{"1", SOLDIER_CLASS::SWORDMAN, TEAM_STATE::MARCHING, -0.5f, true},
                          {"1", SOLDIER_CLASS::SWORDMAN, TEAM_STATE::MARCHING, 0.5f, false},
                          {"1", SOLDIER_CLASS::SWORDMAN, TEAM_STATE::MARCHING, -0.8f, false},
                          {"1", SOLDIER_CLASS::SWORDMAN, TEAM_STATE::DEPLOY, -0.5f, false},
                          {"1", SOLDIER_CLASS::BALLOON, TEAM_STATE::MARCHING, -0.5f, false},
                          {"2", SOLDIER_CLASS::SWORDMAN, TEAM_STATE::FIGHTING, -0.5f, true}};
    for (const Case& c : cases) {
        SCOPED_TRACE(join(c.id, " ", enumName(c.soldierClass), " ", enumName(c.state), " ", c.ahead));
        ClientKingdom& side = *client().GetKingdom(c.id);
        // Turns ahead into the side's own direction: for side 2, which goes left, -0.5 is a place
        // 0.5 to the right of its gate.
        const float forward = side.IsHome() ? 1.0f : -1.0f;
        const Vec3 gate = wall(c.id).object().position();
        ClientTeamSoldier& team =
            side.AddNewTeam(SOLDIER_RACE::HUMAN, c.soldierClass, 1, gate.xy() + Vec2{c.ahead * forward, 0});
        ASSERT_FALSE(team.Soldiers.empty());
        team.State = c.state;
        for (ClientSoldier* soldier : team.Soldiers) soldier->object().setX(gate.x + c.ahead * forward);
        run(0.1f);
        // A tenth of a second finds the gate moving and one more second finds it open; where it
        // should stay shut, neither state may be seen.
        EXPECT_EQ(wall(c.id).GateState() == ClientWall::GATE_STATE::ANIMATING, c.opens);
        run(1);
        EXPECT_EQ(wall(c.id).GateState() == ClientWall::GATE_STATE::OPEN, c.opens);

        for (ClientSoldier* soldier : team.Soldiers) soldier->object().setX(gate.x + forward);
        run(1);
        EXPECT_EQ(wall(c.id).GateState(), ClientWall::GATE_STATE::CLOSE);
        // Cases share a wall, and a team left behind could have a say in what the gate does next.
        side.RemoveTeamFromKingdom(team.TeamID);
    }
}

TEST_F(Buildings, BurnOnlyBelowTheirShareOfHitPoints) {
    // The limit itself does not burn yet: of 5600 hit points, 2800 stays dark and 2799 burns.
    hit(castle(), castle().MaxHp / 2);
    EXPECT_FALSE(castle().PillarDamageEffect->IsPlaying());
    hit(castle(), castle().MaxHp / 2 - 1);
    EXPECT_TRUE(castle().PillarDamageEffect->IsPlaying());

    hit(wall(), 3150);  // of 4200: three quarters
    EXPECT_FALSE(wall().PillarDamageEffect->IsPlaying());
    hit(wall(), 3149);
    EXPECT_TRUE(wall().PillarDamageEffect->IsPlaying());
}

TEST_F(Buildings, KeepTheirShareOfHitPointsWhenTheyLevelUp) {
    // 3000 of 5600 is the same share as 3750 of 7000, and the text has to follow without a frame
    // being run.
    hit(castle(), 3000);
    castle().Upgrade(2);
    EXPECT_EQ(castle().MaxHp, 7000);
    EXPECT_EQ(castle().GetCurrentHp(), 3750);
    EXPECT_EQ(castle().HealthDisplayController->HealthGUIText->text(), "3750");

    // Half of 4200 becomes half of 5600. The wall's number is read from a soldier of the first
    // team in the army, not from the wall itself.
    hit(wall(), 2100);
    wall().Upgrade(2);
    const ClientSoldier& archer = *client().HomeKingdom()->Army[0]->Soldiers[0];
    EXPECT_EQ(dynamic_cast<HealthTextDisplay&>(*archer.HealthDisplayController).HealthGUIText->text(), "2800");
}

// The crown decides battles: who has it is seen from afar, in every land.
TEST_F(Buildings, CastleStandsHigherAtEachLevel) {
    for (const MINI_MAP land : {MINI_MAP::HOLLY, MINI_MAP::ICE, MINI_MAP::SMUG, MINI_MAP::VOLCANO})
        for (const bool isHome : {true, false}) {
            float before = 0;
            for (int level = 1; level <= 3; ++level) {
                // The home castle's body wears each picture in turn, the enemy's too, so its place
                // stays the same and only the picture moves the top.
                LevelUpLooks::change(*castle().Body, LevelUpLooks::GetCastlePath(isHome, level, land), false);
                const float top = castle().Body->worldBounds().max.y;
                EXPECT_GT(top, before + 0.05f) << "level " << level << " in land " << static_cast<int>(land);
                before = top;
            }
        }
}

TEST_F(Buildings, WallShakesOneBlowAtATimeAndComesToRestWhereItStood) {
    SceneObject& gate = wall().Gate->object();
    const Vec3 place = gate.localPosition();
    wall().ShakeGate(1);
    world.step();
    world.step();
    EXPECT_FALSE(gate.localPosition() == place);
    // The second blow falls while the gate is still out of place. If it took that place for its
    // rest, the gate would end up beside where it stood.
    wall().ShakeGate(1);
    run(0.2f);
    EXPECT_TRUE(gate.localPosition() == place);
}

TEST_F(Buildings, AWallFlashesFromEndToEndAndItsRuinDoesNot) {
    SceneObject& field = world.create("Field");
    const auto& land = *load<Template>("layouts/battle/background")->spawn(&field).component<BackgroundController>();
    field.add<FieldController>().Initialize();
    const auto flashing = [&] {
        return std::ranges::count_if(land.FenceParts, [](const SpriteRenderer* part) { return part->fillPhase > 0; });
    };
    hit(wall(), 4000);
    EXPECT_EQ(flashing(), 2);
    // No frame runs between the blow and the fall, so the wall dies with both parts still lit, and
    // they have to go out all the same.
    wall().Die();
    run(0.5f);
    EXPECT_EQ(flashing(), 0);
}

TEST_F(Buildings, CannonShootsInRoundsAtWhatTheHostNames) {
    ClientCannon& cannon = *client().HomeKingdom()->Cannon.get();
    ClientSoldier& target =
        *client().EnemyKingdom()->AddNewTeam(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GIANT, 1, {0, 0.4f}).Soldiers[0];
    std::vector<float> shots;
    // Moves on only the cannon, not the world. The list is emptied in every frame, so that a shot
    // counts once, and the time begins at 0 with each call.
    auto watch = [&](float seconds) {
        for (float t = 0; t < seconds; t += kStep) {
            cannon.UpdateCannon(kStep);
            if (!battle.IFreeGameObjetList.empty()) shots.push_back(t);
            battle.IFreeGameObjetList.clear();
        }
    };
    cannon.SetFindingState();
    watch(3);
    EXPECT_TRUE(shots.empty());

    cannon.SetAttackState(target);
    // Long enough for three shots: the first comes near 1.1 and, with even pauses of 2.5, the
    // third near 6.1, while a fourth would need 8.6.
    watch(6.5f);
    ASSERT_EQ(shots.size(), 3u);
    EXPECT_NEAR(shots[0], 1.1f, 0.05f);  // at once, when the fuse has burnt down
    EXPECT_NEAR(shots[2] - shots[1], 2.5f, 0.05f);

    // The cannon is not told. Three seconds are more than its pause of 2.5, so a shot at the dead
    // target would fall due in this time.
    target.DestroySoldier();
    watch(3);  // the host has not noticed yet
    EXPECT_EQ(shots.size(), 3u);
}

TEST_F(Buildings, CannonHidesTheBallFromWhoStandsBelowIt) {
    ClientCannon& cannon = *client().HomeKingdom()->Cannon.get();
    const float x = cannon.object().position().x;
    // A giant 1 away gets a hidden ball, one 3 away a visible one; the 2 below only tells these
    // cases apart and is not the cannon's own limit.
    for (float way : {1.0f, 3.0f}) {
        ClientKingdom& enemy = *client().EnemyKingdom();
        ClientTeamSoldier& team = enemy.AddNewTeam(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GIANT, 1, {x + way, 0.4f});
        cannon.SetAttackState(*team.Soldiers[0]);
        auto& flying = battle.IFreeGameObjetList;
        // If no shot comes within 300 frames the wait ends, and the check of the size fails
        // instead of the loop going on for ever.
        for (int frame = 0; frame < 300 && flying.empty(); ++frame) cannon.UpdateCannon(kStep);
        ASSERT_EQ(flying.size(), 1u);
        const auto& ball = dynamic_cast<FlyingShot&>(*flying[0]).object();
        EXPECT_EQ(ball.component<SpriteRenderer>()->isEnabled(), way > 2);
        flying.clear();
        enemy.RemoveTeamFromKingdom(team.TeamID);
    }
}

TEST_F(Buildings, CastleTakesItsCannonWithIt) {
    Ref<ClientCannon> cannon(client().HomeKingdom()->Cannon);
    castle().Die();
    EXPECT_TRUE(castle().IBattleObjectIsDead());
    // Not run(): that one reaches for the cannons of both sides, and this one is about to go. The
    // Ref does not keep it alive and turns false once it is destroyed.
    for (int i = 0; i < 100; ++i) world.step();
    EXPECT_FALSE(cannon);

    // The other player's program may go on as if nothing had happened.
    battle.Sides.home()->upgrade();
    // With no cannon left, the upgrade, both commands and the update must pass without a crash and
    // without bringing a new one.
    client().OnExecuteCommands(1, CannonFinding{"1"});
    client().OnExecuteCommands(1, KingdomStartBattle{"1"});
    client().HomeKingdom()->UpdateKingdom(kStep);
    EXPECT_FALSE(client().HomeKingdom()->Cannon);
}

TEST_F(Buildings, AHitFromBeforeAnUpgradeCountsAsAShare) {
    const int before = castle().MaxHp;
    castle().Upgrade(2);
    ASSERT_GT(castle().MaxHp, before);
    // The blow is told as 2800 of 5600, but the castle now has 7000: taken as a share it leaves
    // about 3500, taken as a plain number it would leave 2800. The 1 allows for rounding.
    castle().Injure(1, before / 2, before, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN);
    EXPECT_NEAR(castle().GetCurrentHp(), castle().MaxHp / 2, 1);
}

TEST_F(Buildings, PoolKnowsWhatEachClassNeeds) {
    using Names = std::vector<std::string>;
    EXPECT_EQ(PoolingSystemHelper::GetPrefabNameForUnit(SOLDIER_CLASS::SWORDMAN, true), Names{"Swordman_BLUE"});
    EXPECT_EQ(PoolingSystemHelper::GetPrefabNameForUnit(SOLDIER_CLASS::DRUID, false),
              (Names{"Druid_RED", "DruidMagic", "DruidMagicRope_RED"}));
    EXPECT_EQ(PoolingSystemHelper::GetPrefabNameForUnit(SOLDIER_CLASS::TREANT, true),
              (Names{"Treant_BLUE", "TreantMinion_BLUE"}));
    EXPECT_TRUE(PoolingSystemHelper::GetPrefabNameForUnit(SOLDIER_CLASS::NONE, true).empty());

    // A name the pool does not know gives null, and the complaint is the last line in the log.
    EXPECT_EQ(PoolingSystemHelper::GetGameObjectFromPool("Nothing"), nullptr);
    EXPECT_EQ(log.lines().back().text, "<>----Pooling Error Get Game Object: Nothing");
}
