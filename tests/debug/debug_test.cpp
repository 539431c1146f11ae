// What only developers see.
#include "battle/session/LocalNetwork.h"
#include "debug/MenuTestWinLoseDebug.h"
#include "debug/NetworkPhoton.h"
#include "debug/SunShineManager.h"
#include "debug/TestVornPhysics.h"
#include "support/Menu.h"

using namespace engine;

TEST(WinLose, GivesTheExperienceOfABattleOrANewPlayer) {
    Menu menu;
    menu.open();
    load<Template>("layouts/debug/menu")->spawn();
    player::press("OpenBtn");
    auto& panel = *menu.world.findAll<MenuTestWinLoseDebug>().at(0);
    SavedPlayerData& profile = menu.player.PlayerDataFile;
    const int wall = profile.Design_Data.BreakWallsXpPerBattle, castle = profile.Design_Data.BreakCastleXpPerBattle;
    panel.OnLoseBtnTouch();
    EXPECT_EQ(profile.LevelXP, 0);
    panel.IsHasLoseScore->setOn(true);
    panel.OnLoseBtnTouch();
    EXPECT_EQ(profile.LevelXP, wall);
    panel.OnWinFullScoresBtnTouch();
    EXPECT_EQ(profile.LevelXP, 2 * wall + castle);
    EXPECT_EQ(panel.LoseTxt->text(), "Lose 2");

    menu.player.UnlockCharacterCard({SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GUNNER});
    const std::string old = profile.PlayerID;
    panel.OnDeleteDataTouch();
    EXPECT_NE(menu.saved().PlayerID, old);
    EXPECT_EQ(menu.player.UnlockSoldierKinds.size(), 5u);
    EXPECT_EQ(panel.LoseTxt->text(), "Lose 0");
}

TEST(WinLose, DeletesNothingThatALinkPointsTo) {
    const files::TemporaryFolder saves, elsewhere;
    files::makeFolder(saves.path() / "1" / "deep");
    for (const files::Path& file : {saves.path() / "a", saves.path() / "1" / "deep" / "b", elsewhere.path() / "mine"})
        ASSERT_TRUE(files::write(file, "x"));
    std::filesystem::create_directory_symlink(elsewhere.path(), saves.path() / "1" / "link");
    MenuTestWinLoseDebug::EmptyFoldier(saves.path());
    EXPECT_TRUE(files::list(saves.path()).empty());
    EXPECT_TRUE(std::filesystem::is_empty(saves.path() / "1" / "deep"));
    EXPECT_TRUE(files::exists(elsewhere.path() / "mine"));
}

TEST(Physics, HandsOnTheImpulseAndMovesNothingWithoutMass) {
    World world;
    World::Use use(world);
    auto ball = [&](float x, float mass, Vec3 velocity) -> TestVornPhysics& {
        auto& made = world.create("Ball").add<TestVornPhysics>();
        made.object().setPosition({x, 0, 0});
        made.Radius = made.Restitution = 1;
        made.Mass = mass;
        made.started();
        made.Velocity = velocity;
        return made;
    };
    auto meet = [](TestVornPhysics& a, TestVornPhysics& b) {
        Manifold m{&a, &b, {}};
        if (PhysicsController::CircleVsCircle(m)) PhysicsController::ResolveCollision(m);
    };
    TestVornPhysics &a = ball(0, 1, {3, 0, 0}), &b = ball(2, 1, {}), &wall = ball(4, 0, {}), &other = ball(4, 0, {});
    meet(a, b);
    EXPECT_EQ(a.Velocity, Vec3());
    EXPECT_EQ(b.Velocity, Vec3(3, 0, 0));
    meet(a, b);  // they part
    EXPECT_EQ(b.Velocity, Vec3(3, 0, 0));
    meet(b, wall);
    EXPECT_EQ(b.Velocity, Vec3(-3, 0, 0));
    meet(wall, other);  // neither can move
    wall.AddRadiusForce(wall.object().position(), 2, 2);
    EXPECT_EQ(wall.Velocity, Vec3());
    a.AddRadiusForce(a.object().position(), 2, 2);
    EXPECT_EQ(a.Velocity, Vec3(0, 4, 0));
}

TEST(Sunshine, BrightensTowardsTheMiddleOfItsWay) {
    World world;
    World::Use use(world);
    auto& set = world.create("Set").add<Sunshine>();
    auto& ray = world.create("Ray", &set.object()).add<SpriteRenderer>();
    set.Sunshines = {&ray};
    set.LIMIT_RIGHT = 0.4f;
    set.Speed = 0.1f;
    for (float alpha : {0.125f, 0.25f, 0.125f, 0.0f}) {
        set.UpdateSunShine(1);
        EXPECT_NEAR(ray.color().a, alpha, 1e-5f);
    }
    set.UpdateSunShine(0.1f);
    EXPECT_EQ(ray.object().localPosition().x, 0);
}

TEST(Network, ShowsBothPlayersOnBothDevices) {
    LocalNetwork network;
    World first, second;
    auto device = [&](World& world) {
        World::Use use(world);
        auto& photon = world.create("Photon").add<NetworkPhoton>();
        photon.SpherePrefab = load<Template>("Prefabs/Debug/Sphere");
        return &photon;
    };
    NetworkPhoton *a = device(first), *b = device(second);
    LocalNetwork::Device left(network, first, 10), right(network, second, 10);
    auto run = [&](World& world) { world.run(0.2f); };
    a->setService(&left);
    run(first);
    b->setService(&right);
    for (int i = 0; i < 3; ++i) run(second), run(first);
    ASSERT_EQ(a->spheres().size(), 2u);
    ASSERT_EQ(b->spheres().size(), 2u);
    const float from = a->spheres()[0]->object().position().x;
    first.system<Input>().press(Key::RIGHT);
    run(first), run(second);
    EXPECT_NEAR(a->spheres()[0]->object().position().x, from + 0.4f, 1e-4f);
    EXPECT_NEAR(b->spheres()[1]->object().position().x, from + 0.4f, 1e-4f);
    EXPECT_EQ(b->spheres()[1]->ID, 1);
    for (NetworkPhoton* photon : {a, b}) photon->setService(nullptr);  // which goes before the worlds
}
