// What only one unit class does, as players see it.
#include <gtest/gtest.h>

#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/ShownBattle.h"
#include "engine/pictures/SpriteRenderer.h"
#include "engine/scene/Resources.h"
#include "names/UnitClass.h"
#include "services/AudioController.h"

namespace {

using engine::Vec2;

struct UnitVisuals : testing::Test, ShownBattle {
    // Returns the first unit of a new team on the chosen side. The race is looked up from the
    // class, and at(0) throws if the team came without units.
    ClientSoldier& add(SOLDIER_CLASS soldierClass, Vec2 place, bool isHome = true) {
        ClientKingdom& side = isHome ? *views().HomeKingdom() : *views().EnemyKingdom();
        ClientSoldier& unit = *side.AddNewTeam(unitClass(soldierClass).Race, soldierClass, 1, place).Soldiers.at(0);
        // Sets the unit itself on the exact place, because the tests reckon with the distances
        // between units.
        unit.object().setPosition(place);
        return unit;
    }
    // The animation of its first attack at that target.
    std::string attack(ClientSoldier& unit, ClientSoldier& target) {
        // The unit attacks from where it stands now, which matters for one that has been running.
        unit.SetAttackState(target, unit.object().position());
        // One step only: the name read next is then the animation the attack opens with, not a
        // later one.
        world.step();
        return unit.GetSpineSkeleton().current()->name;
    }
    // Things thrown or shot stay in this list only while they fly, so the number falls again and
    // is no total.
    std::size_t shots() const { return battle.IFreeGameObjetList.size(); }
    // Adds up the live particles of all effects below the unit. An effect that is there but gives
    // off nothing counts as 0.
    static int sparks(const ClientSoldier& unit) {
        int count = 0;
        for (engine::ParticleSystem* effect : unit.object().findAll<engine::ParticleSystem>()) count += effect->count();
        return count;
    }
};

TEST_F(UnitVisuals, EveryClassHasItsTemplateInBothColours) {
    // Starts at 1, so the enum's value 0 is not looked up.
    for (int i = 1; i < engine::enumCount<SOLDIER_CLASS>; ++i) {
        const UnitClass& row = unitClass(static_cast<SOLDIER_CLASS>(i));
        for (std::string_view side : {"_BLUE", "_RED"}) {
            if (row.Prefab.empty()) continue;
            auto unit = engine::load<engine::Template>(engine::join("Prefabs/Pool/", row.Prefab, side));
            ASSERT_TRUE(unit) << row.Prefab;
            // Table and template must name the same class; a template copied from another class
            // with its old JobClass would be caught here.
            EXPECT_EQ(unit->find<ClientSoldier>()->JobClass, row.Class);
        }
    }
}

TEST_F(UnitVisuals, AttackGoesByTheTargetAndTheWayToIt) {
    ClientSoldier &onFoot = add(SOLDIER_CLASS::SWORDMAN, {1, 0}, false),
                  &inTheAir = add(SOLDIER_CLASS::DRAGON, {1, 0.5f}, false);
    // Same class, same spot: only the target differs, a flyer first and then one on foot.
    EXPECT_EQ(attack(add(SOLDIER_CLASS::ANGEL, {0, 0}), inTheAir), "anim_attack_1");
    EXPECT_EQ(attack(add(SOLDIER_CLASS::ANGEL, {0, 0}), onFoot), "anim_attack_2");
    // The distance decides here: 1 from x 0 to x 1 gives attack 1, and 2 from x -1 gives attack 3.
    EXPECT_EQ(attack(add(SOLDIER_CLASS::HUNTRESS, {0, 0}), onFoot), "anim_attack_1");
    EXPECT_EQ(attack(add(SOLDIER_CLASS::HUNTRESS, {-1, 0}), onFoot), "anim_attack_3");

    EXPECT_EQ(attack(add(SOLDIER_CLASS::CAVALRY, {0, 0}), onFoot), "anim_attack_1");
    ClientSoldier& charging = add(SOLDIER_CLASS::CAVALRY, {0, 0});
    // Unlike the rider before, this one is on the run towards x 0.7 when it gets the order, and
    // that alone changes its attack.
    charging.SetTarget({0.7f, 0}, {}, nullptr);
    world.run(1);
    EXPECT_EQ(attack(charging, onFoot), "anim_attack_2");
}

TEST_F(UnitVisuals, SpearmanThrowsInChains) {
    ClientSoldier &spearman = add(SOLDIER_CLASS::SPEARMAN, {0, 0}),
                  &target = add(SOLDIER_CLASS::GIANT, {0.8f, 0}, false);
    // A chain of two throws. However often the attack is taken up again, the count must stop at 2
    // until the chain is reset.
    spearman.Design_Data.NumberShoots = 2;
    spearman.SetAttackState(target, {});
    // Counts throws over a time while playing the host's part. It counts the steps in which the
    // list grew, not its length, since spears also leave it: 0, 1, 0, 1 makes two throws.
    auto thrownIn = [&](float seconds) {
        std::size_t thrown = 0, before = shots();
        for (float t = 0; t < seconds; t += engine::kStep) {
            world.step();
            // Without this report after each attack he would wait for the host, and the chain
            // could not go on to its next throw.
            if (spearman.CheckIsPlayingAnimation("anim_stand") || spearman.GetSpineSkeleton().current()->isEnded)
                spearman.OnServerSoldierDoneAttack();
            thrown += shots() > before;
            before = shots();
        }
        return thrown;
    };
    EXPECT_EQ(thrownIn(8), 2u);
    // The reset alone opens a new chain, so two more spears fly.
    spearman.ResetChainsShot();
    EXPECT_EQ(thrownIn(8), 2u);
    // A skill begun and ended in between must not work like a reset: the used-up chain stays used
    // up.
    spearman.StartSkill({});
    spearman.EndSkill({});
    EXPECT_EQ(thrownIn(4), 0u) << "he rests until the next chain";
}

TEST_F(UnitVisuals, FletcherShootsWhereTheHostSaysOnly) {
    ClientSoldier &fletcher = add(SOLDIER_CLASS::FLETCHER, {0, 0}), &target = add(SOLDIER_CLASS::GIANT, {1, 0}, false);
    fletcher.SetAttackState(target, {});
    // An attack by itself lets no arrow fly; each one needs its own call with a place.
    world.run(2);
    EXPECT_EQ(shots(), 0u);
    // No step passes between the three calls and the count, so no arrow can have landed yet.
    for (float x : {1.0f, 1.3f, 2.5f}) fletcher.ShotArrowToTargetPositions({x, 0.2f});
    EXPECT_EQ(shots(), 3u);
}

TEST_F(UnitVisuals, ArrowBurnsAsLongAsItLiesOnTheString) {
    ClientSoldier& fletcher = add(SOLDIER_CLASS::FLETCHER, {-3, 0});
    world.run(0.5f);
    EXPECT_EQ(sparks(fletcher), 0) << "he isn't there yet";
    // Once he looks for enemies the arrow is lit; a new order to run must put it out again.
    fletcher.SetFindState();
    world.run(0.5f);
    EXPECT_GT(sparks(fletcher), 0);
    fletcher.SetTarget({-1.5f, 0}, {}, nullptr);
    world.run(0.5f);
    // Makes sure that the missing sparks are those of a running man and not of some other state.
    ASSERT_TRUE(fletcher.CheckIsPlayingAnimation("anim_run"));
    EXPECT_EQ(sparks(fletcher), 0) << "he runs without an arrow";
}

TEST_F(UnitVisuals, AxeIsSeenAtCloseRangeAndBeforeAFlyer) {
    ClientSoldier &spearman = add(SOLDIER_CLASS::SPEARMAN, {0, 0}),
                  &dragon = add(SOLDIER_CLASS::DRAGON, {0.3f, 0}, false),
                  &giant = add(SOLDIER_CLASS::GIANT, {0.3f, 0}, false);
    for (ClientSoldier* target : {&dragon, &giant}) {
        // Ends the attack on the target before, so that the next order starts a new one.
        spearman.OnServerSoldierDoneAttack();
        spearman.SetAttackState(*target, {});
        // Stops in the step in which the axe appears. The limit of 200 steps makes a missing throw
        // fail below instead of hanging.
        for (int frame = 0; frame < 200 && shots() == 0; ++frame) world.step();
        ASSERT_EQ(shots(), 1u);
        const engine::SceneObject& axe = dynamic_cast<VornGameObject*>(battle.IFreeGameObjetList[0])->object();
        EXPECT_TRUE(axe.component<engine::SpriteRenderer>()->isEnabled());
        // The smaller z lies in front, so the target does not cover the axe.
        EXPECT_LT(axe.position().z, target->object().position().z);
        while (shots() > 0) world.step();
    }
}

TEST_F(UnitVisuals, SummonerHoldsItsTeamUntilTheSpellIsOver) {
    for (SOLDIER_CLASS summoner : {SOLDIER_CLASS::TREANT, SOLDIER_CLASS::NECROMANCER}) {
        ClientSoldier& unit = add(summoner, {0, 0});
        // No step passes between the calls and the checks: the hold begins and ends with the calls
        // themselves, not with an animation.
        unit.StartSkill({});
        EXPECT_TRUE(unit.IsInStateNeedStopMarching());
        unit.EndSkill({});
        EXPECT_FALSE(unit.IsInStateNeedStopMarching());
    }
}

TEST_F(UnitVisuals, SummonedUnitsRiseOutOfTheGround) {
    for (SOLDIER_CLASS minion : {SOLDIER_CLASS::TREANT_MINION, SOLDIER_CLASS::NECROMANCER_MINION}) {
        // The class number serves as team number, so the two minions get different teams and each
        // is found by its own.
        const int team = static_cast<int>(minion);
        tell(TeamStartDeploy{battle.GetClientID(), -1111, team, unitClass(minion).Race, minion, 1, {-1, 0}});
        const engine::Skeleton& figure =
            views().HomeKingdom()->GetTeamSoldierFromKingdom(team)->Soldiers.at(0)->GetSpineSkeleton();
        auto height = [&] { return figure.worldBounds().size().y; };
        // Taken before the first step as the full height. The loop then waits until the figure is
        // no longer transparent, the first moment a player could see it too tall.
        const float standing = height();
        while (figure.color().a == 0 && height() > 0) world.step();
        EXPECT_LT(height(), standing / 2) << "it stood there already";
        world.run(2);
        EXPECT_GT(height(), standing / 2);
    }
}

TEST_F(UnitVisuals, BatsComeOutOfTheirShip) {
    constexpr int kTeam = 9;
    constexpr engine::Vec2 kShip{-1, 0};
    tell(TeamStartDeploy{battle.GetClientID(), -1111, kTeam, SOLDIER_RACE::UNDEAD, SOLDIER_CLASS::BOMB_SHIP_MINION, 1,
                         kShip});
    const auto& bats = views().HomeKingdom()->GetTeamSoldierFromKingdom(kTeam)->Soldiers;
    ASSERT_EQ(bats.size(), 8u);
    // How far the outermost bat is from the ship, by the place where it is shown.
    auto farthest = [&] {
        float way = 0;
        for (const ClientSoldier* bat : bats) way = std::max(way, distance(bat->GetShownPlace().xy(), kShip));
        return way;
    };
    while (bats[0]->GetSpineSkeleton().color().a == 0) world.step();
    for (int frame = 0; frame < 50; ++frame) {
        const float before = farthest();
        world.step();
        // The outermost bat may gain less than 0.1 in a step: from 0.2 to 0.29 is flying, from 0.2
        // to 0.35 is a jump. Coming closer is allowed.
        EXPECT_LT(farthest(), before + 0.1f) << "they jump in frame " << frame;
    }
}

TEST_F(UnitVisuals, SigilGoesOutWithItsNecromancer) {
    ClientSoldier& unit = add(SOLDIER_CLASS::NECROMANCER, {0, 0});
    unit.StartSkill({});
    world.run(0.5f);
    EXPECT_GT(sparks(unit), 0);
    unit.PlayOnDeathAnim();
    // Checked without a step after the death, so the sparks must be gone at once and may not burn
    // out slowly.
    EXPECT_EQ(sparks(unit), 0);
}

TEST_F(UnitVisuals, BombBatAttacksOnceAndIsThereUntilTheHostEndsIt) {
    // The Ref turns false once the unit is gone, which the checks below rely on; a plain reference
    // could not tell.
    engine::Ref<ClientSoldier> bat = add(SOLDIER_CLASS::BOMB_BAT, {0, 0});
    ClientSoldier& target = add(SOLDIER_CLASS::GIANT, {0.3f, 0}, false);
    EXPECT_EQ(attack(*bat.get(), target), "anim_attack_2");
    world.run(1);
    ASSERT_TRUE(bat) << "a stun may keep it alive after the bang";
    EXPECT_FALSE(bat->IBattleObjectIsDead());
    bat->SetDeathState();
    world.run(0.1f);
    EXPECT_FALSE(bat) << "it leaves no body";

    bat = add(SOLDIER_CLASS::BOMB_BAT, {0, 0});
    attack(*bat.get(), target);
    // No death order comes this time; losing in the middle of the attack must be enough to remove
    // the bat.
    bat->Lose();
    world.run(2);
    EXPECT_FALSE(bat) << "nor when the battle is lost meanwhile";
}

TEST_F(UnitVisuals, WindRiderFightsOnWithoutHisAnimal) {
    ClientSoldier& rider = add(SOLDIER_CLASS::WINGS_RIDER, {0, 0});
    ClientSoldier& target = add(SOLDIER_CLASS::GIANT, {0.8f, 0}, false);
    // How high the figure hangs above the unit's own place: over 0.5 in flight, 0 on foot.
    auto height = [&] { return rider.GetSpineSkeleton().object().position().y - rider.object().position().y; };
    world.step();
    EXPECT_GT(height(), 0.5f);
    // The first death takes only the animal. He counts as being on foot at once, though the figure
    // needs time to come down; the second death is his own.
    rider.SetDeathState();
    EXPECT_FALSE(rider.IBattleObjectIsDead());
    EXPECT_FALSE(rider.isFlying());
    world.run(0.5f);
    EXPECT_EQ(height(), 0);
    rider.SetAttackState(target, {});
    for (int frame = 0; frame < 200 && shots() == 0; ++frame) world.step();
    EXPECT_TRUE(rider.CheckIsPlayingAnimation("anim_attack_1"));
    rider.SetDeathState();
    EXPECT_TRUE(rider.IBattleObjectIsDead());

    views().HomeKingdom()->RemoveTeamFromKingdom(rider.TeamID);
    world.run(1);
    // The removed unit is used again, at the same address, so anything left over from the fallen
    // rider would show in the new one. With another object the check below would prove nothing.
    ASSERT_EQ(&add(SOLDIER_CLASS::WINGS_RIDER, {0, 0}), &rider);
    world.run(0.1f);
    EXPECT_GT(height(), 0.5f) << "the next one flies again";
}

TEST_F(UnitVisuals, WhoStrikesTurnsWithHisTarget) {
    for (SOLDIER_CLASS striker : {SOLDIER_CLASS::SWORDMAN, SOLDIER_CLASS::WINGS_RIDER}) {
        ClientSoldier &unit = add(striker, {0, 0}), &target = add(SOLDIER_CLASS::GIANT, {0.5f, 0}, false);
        attack(unit, target);
        EXPECT_GT(unit.object().worldScale().x, 0);
        target.object().setPosition({-0.5f, 0});
        // No new attack order is given: the unit has to notice by itself that its target now
        // stands on the other side.
        world.step();
        EXPECT_LT(unit.object().worldScale().x, 0);
    }
}

TEST_F(UnitVisuals, WindRiderCriesTwice) {
    // Makes a clip from the path alone, without sound data, so its name can be compared with the
    // path of the sound.
    engine::Resources::Kind<engine::AudioClip>([](engine::World&, const engine::Asset& asset) {
        engine::AudioClip clip{.name = asset.path, .size = 1};
        return std::make_shared<const engine::AudioClip>(std::move(clip));
    });
    world.create("Audio").add<AudioController>();
    ClientSoldier& rider = add(SOLDIER_CLASS::WINGS_RIDER, {0, 0});
    auto heard = [&](std::string_view sound) {
        return std::ranges::any_of(world.system<engine::AudioSystem>().voices(),
                                   [&](const auto& voice) { return voice.clip->name == sound; });
    };
    rider.SetDeathState();
    EXPECT_TRUE(heard("sounds/DIE_WIND_RIDER"));
    EXPECT_FALSE(heard("sounds/DIE_GOBLINS"));
    rider.SetDeathState();
    rider.PlayOnDeathAnim();
    EXPECT_TRUE(heard("sounds/DIE_GOBLINS")) << "on foot he is one of them";
}

TEST_F(UnitVisuals, WindRiderVanishesWithALostBattleUnlessHeIsFalling) {
    ClientSoldier &flying = add(SOLDIER_CLASS::WINGS_RIDER, {0, 0}), &onFoot = add(SOLDIER_CLASS::WINGS_RIDER, {1, 0}),
                  &falling = add(SOLDIER_CLASS::WINGS_RIDER, {2, 0});
    onFoot.SetDeathState();
    world.run(0.5f);
    // Falls for 0.1 before the loss and 0.3 after it, 0.4 in all, while the one on foot had 0.5 to
    // land first.
    falling.SetDeathState();
    world.run(0.1f);
    for (ClientSoldier* rider : {&flying, &onFoot, &falling}) rider->Lose();
    world.run(0.3f);
    EXPECT_EQ(flying.GetSpineSkeleton().color().a, 0);
    EXPECT_EQ(onFoot.GetSpineSkeleton().color().a, 0);
    EXPECT_EQ(falling.GetSpineSkeleton().color().a, 1);
    EXPECT_TRUE(falling.CheckIsPlayingAnimation("anim_defeated_tomp_break"));
}

TEST_F(UnitVisuals, WindRiderRemovedInMidFallFliesWhole) {
    ClientSoldier& rider = add(SOLDIER_CLASS::WINGS_RIDER, {0, 0});
    // Starts a fall, removes the team in the middle of it and takes the same unit again. A failed
    // ASSERT leaves only this lambda, so the second case still runs.
    auto cutShort = [&](auto fall) {
        fall();
        world.run(0.1f);
        views().HomeKingdom()->RemoveTeamFromKingdom(rider.TeamID);
        ASSERT_EQ(&add(SOLDIER_CLASS::WINGS_RIDER, {0, 0}), &rider);
        world.run(0.5f);
        const engine::Skeleton& figure = rider.GetSpineSkeleton();
        EXPECT_GT(figure.object().position().y - rider.object().position().y, 0.5f);
        EXPECT_EQ(figure.color().a, 1);
    };
    // The two ways leave different traces: a death lowers the figure, a loss fades it. Hence both
    // height and colour are checked.
    cutShort([&] { rider.SetDeathState(); });
    cutShort([&] { rider.Lose(); });
}

TEST_F(UnitVisuals, RootsHoldAFallenRiderOnTheGround) {
    ClientSoldier& rider = add(SOLDIER_CLASS::WINGS_RIDER, {0, 0});
    // Binds him and reads the height of the rope. He stands at y 0, so its y is the height above
    // his ground.
    auto heightWhenBound = [&] {
        rider.StartBuffEffect("", BUFF_EFFECT_TYPE::DEBUFF_STUNNING, SOLDIER_RACE::ELF, SOLDIER_CLASS::DRUID, 1);
        world.run(0.5f);
        return rider.GetSpineSkeleton().object().child("DruidMagicRope_RED")->position().y;
    };
    EXPECT_GT(heightWhenBound(), 0.5f);
    rider.SetDeathState();
    world.run(1);
    EXPECT_NEAR(heightWhenBound(), 0, 0.01f);
}

}  // namespace
