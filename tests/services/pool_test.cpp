#include <gtest/gtest.h>

#include <set>

#include "engine/templates/TemplateSource.h"
#include "services/PoolingSystem.h"

using engine::SceneObject;

namespace {

struct Pool : testing::Test {
    Pool() {
        engine::Resources::Kind<engine::Template>(
            [](engine::World& world, const engine::Asset& asset) -> std::shared_ptr<const engine::Template> {
                if (asset.path != "Prefabs/Pool/Arrow") return nullptr;
                auto source = std::make_shared<engine::TemplateSource>(
                    asset.path, R"(<object id="arrow"><object id="tip"/></object>)");
                return std::make_shared<engine::Template>(world, asset.path, source);
            },
            true);
    }
    engine::World world;
    engine::World::Use use{world};
    PoolingSystem& pool = world.create("Pool").add<PoolingSystem>();
};

struct Waker : engine::Component {
    engine::Vec3 woke;
    void activated(bool) override { woke = object().position(); }
};

}  // namespace

TEST_F(Pool, WakesACopyInItsPlace) {
    SceneObject* arrow = pool.GetPooledItem("Arrow");
    Waker& waker = arrow->add<Waker>();
    PoolingSystem::DestroyAPS(*arrow);
    SceneObject& team = world.create("Team");
    team.setPosition({5, 0, 0});
    ASSERT_EQ(pool.InstantiateAPS("Arrow", {1, 2, 3}, {0, 0, 90}, &team), arrow);
    EXPECT_EQ(waker.woke, engine::Vec3(1, 2, 3));
    EXPECT_EQ(arrow->parent(), &team);
}

TEST_F(Pool, GivesEachCopyToOneAtATime) {
    std::vector<std::string> names = {"Arrow", "Arrow", "Nothing"};
    pool.SetUpPooling(names);
    pool.GeneratePooledItems();
    EXPECT_EQ(pool.object().childCount(), pool.defaultPoolAmount);

    std::set<SceneObject*> taken;  // none is active yet: taken is taken
    for (int i = 0; i < pool.defaultPoolAmount + 2; ++i) taken.insert(pool.GetPooledItem("Arrow"));
    EXPECT_EQ(taken.size(), static_cast<std::size_t>(pool.defaultPoolAmount + 2));

    SceneObject* arrow = *taken.begin();
    arrow->setActive(true);
    PoolingSystem::DestroyAPS(*arrow);
    PoolingSystem::DestroyAPS(*arrow);
    EXPECT_FALSE(arrow->isActive());
    EXPECT_EQ(pool.GetPooledItem("Arrow"), arrow);
    EXPECT_NE(pool.GetPooledItem("Arrow"), arrow);
    EXPECT_EQ(pool.GetPooledItem("Nothing"), nullptr);
}

TEST_F(Pool, DropsWhatTheBattleDoesNotNeed) {
    engine::Ref<SceneObject> flying = pool.InstantiateAPS("Arrow"), spare = pool.GetPooledItem("Arrow");
    PoolingSystem::DestroyAPS(*spare.get());
    pool.SetUpPooling({});
    pool.UnloadUselessPoolObject();
    world.step();
    EXPECT_TRUE(flying);
    EXPECT_EQ(pool.object().childCount(), 1);
    pool.poolExpand = false;
    EXPECT_EQ(pool.InstantiateAPS("Arrow"), nullptr);
}

TEST_F(Pool, EndsWhatHungOnTheLastUse) {
    SceneObject* arrow = pool.GetPooledItem("Arrow");
    engine::Ref<SceneObject> flying = arrow, tip = arrow->child(0);
    PoolingSystem::DestroyAPS(*arrow);
    EXPECT_TRUE(flying.isDead());
    EXPECT_TRUE(tip.isDead());
    EXPECT_EQ(pool.GetPooledItem("Arrow"), arrow);
    EXPECT_TRUE(flying.isDead());
}

TEST_F(Pool, LivesWithCopiesThatSomebodyDestroyed) {
    SceneObject& team = world.create("Team");
    SceneObject* lost = pool.GetPooledItem("Arrow");
    lost->setParent(&team, engine::Keep::WORLD);
    team.destroy();
    engine::Ref<SceneObject> foreign = world.create("Arrow");
    PoolingSystem::DestroyAPS(*foreign.get());
    world.step();
    EXPECT_TRUE(foreign.isDead());
    EXPECT_NE(pool.GetPooledItem("Arrow"), nullptr);
}
