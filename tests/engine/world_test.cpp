#include "engine/scene/World.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Tween.h"

using namespace engine;

namespace {

// Writes down what happens to it.
std::vector<std::string> diary;
std::string told() {
    std::string all;
    for (auto& entry : diary) all += (all.empty() ? "" : " ") + entry;
    diary.clear();
    return all;
}

struct Witness : Component {
    explicit Witness(std::string who = "w") : who(std::move(who)) {}
    std::string who;
    void created() override { diary.push_back(who + ":created"); }
    void started() override { diary.push_back(who + ":started"); }
    void update(float) override { diary.push_back(who + ":update"); }
    void destroyed() override { diary.push_back(who + ":destroyed"); }
};

struct Plain : Component {
    int value = 0;
};
struct Only : Component {
    static inline Singleton<Only> Instance;
};

class WorldTest : public testing::Test {
protected:
    void SetUp() override { diary.clear(); }
    World world;
};

}  // namespace

TEST_F(WorldTest, HooksComeInTheirOrder) {
    SceneObject& o = world.create("o");
    o.add<Witness>("a");
    world.create("child", &o).add<Witness>("b");
    EXPECT_EQ(told(), "a:created b:created");
    world.step();
    EXPECT_EQ(told(), "a:started b:started a:update b:update");
    o.destroy();
    EXPECT_TRUE(o.isDying());
    EXPECT_EQ(told(), "");
    world.step();
    EXPECT_EQ(told(), "a:update b:update b:destroyed a:destroyed");
}

namespace {

template <Stage stage>
struct Clerk : FrameSystem {
    static constexpr Stage kStage = stage;
    void step(World&, float) override {
        constexpr const char* kNames[] = {"events", "pointers", "skeletons", "notices", "particles", "layout"};
        diary.push_back(kNames[static_cast<int>(stage)]);
    }
};

struct Walker : Component {
    Routine walk() {
        co_await nextFrame();
        diary.push_back("routine");
        co_await endOfFrame();
        diary.push_back("end");
    }
};

}  // namespace

// Much rests on it: the battle model, its record and everything that waits.
TEST_F(WorldTest, AFrameHasItsOrder) {
    world.system<Clerk<Stage::LAYOUT>>();  // the order of asking does not count
    world.system<Clerk<Stage::PARTICLES>>();
    world.system<Clerk<Stage::NOTICES>>();
    world.system<Clerk<Stage::SKELETONS>>();
    world.system<Clerk<Stage::POINTERS>>();
    world.system<Clerk<Stage::EVENTS>>();
    Walker& walker = world.create("walker").add<Walker>();
    walker.start(walker.walk());
    tween::moveLocalX(walker.object(), 1, 1).onBegin([] { diary.push_back("tween"); });
    world.create("new").add<Witness>("new");
    world.setSceneBuilder([](World& w, const std::string& name) { w.create(name).add<Witness>("scene"); });
    world.post([] { diary.push_back("posted"); });
    world.loadScene("Next");
    told();
    world.step();
    EXPECT_EQ(told(),
              "posted events pointers new:started new:update routine tween skeletons notices particles layout end "
              "new:destroyed scene:created scene:started layout");  // a new scene is laid out before it is drawn
}

TEST_F(WorldTest, InactiveObjectsStartWhenTheyWakeUp) {
    SceneObject& o = world.create("o");
    o.setActive(false);
    o.add<Witness>("a");
    world.step();
    EXPECT_EQ(told(), "a:created");
    o.setActive(true);
    world.step();
    EXPECT_EQ(told(), "a:started a:update");
}

TEST_F(WorldTest, LookupsBelowAnObjectSeeAllAndThoseInTheWorldOnlyWhatIsActive) {
    SceneObject& top = world.create("top");
    SceneObject& hidden = world.create("hidden", &top);
    hidden.setActive(false);
    Plain& deep = world.create("deep", &hidden).add<Plain>();
    Plain& second = world.create("second", &top).add<Plain>();
    EXPECT_EQ(top.find<Plain>(), &deep);
    EXPECT_EQ(top.findAll<Plain>(), (std::vector<Plain*>{&deep, &second}));
    EXPECT_EQ(world.findAll<Plain>(), std::vector<Plain*>{&second});
    EXPECT_EQ(world.find("deep"), nullptr);
    top.add<Plain>();
    EXPECT_EQ(top.find<Plain>(), top.component<Plain>());
}

TEST_F(WorldTest, ALargeSceneGoesWithEverythingThatItsHooksStillAskFor) {
    struct Heir : Component {
        Ref<SceneObject> heritage;
        void destroyed() override {
            if (heritage) heritage->destroy();
        }
    };
    std::vector<Ref<SceneObject>> all;
    for (int i = 0; i < 100; ++i) {
        SceneObject& o = world.create("o", i % 3 ? all.back().get() : nullptr);
        o.add<Heir>().heritage = i ? all.back() : nullptr;
        all.push_back(o);
    }
    Plain& loose = all[40]->add<Plain>();
    all[40]->remove(loose);
    all[99]->destroy();
    world.step();
    for (const auto& o : all) EXPECT_TRUE(o.isDead());
    EXPECT_TRUE(world.roots().empty());
}

TEST_F(WorldTest, WhatADestructionHookHangsOnItsObjectGoesWithIt) {
    struct Parting : Component {
        void destroyed() override { world().create("last", &object()).add<Witness>("last"); }
    };
    SceneObject& o = world.create("o");
    world.create("child", &o).add<Parting>();
    o.add<Parting>();
    o.destroy();
    world.step();
    EXPECT_EQ(told(), "last:created last:destroyed last:created last:destroyed");
    world.step();
    EXPECT_EQ(told(), "");
}

TEST_F(WorldTest, AFailureEndsOnlyItsOwnCall) {
    struct Broken : Component {
        void update(float) override { throw std::runtime_error("no target"); }
    };
    log::Capture lines;
    world.create("bad").add<Broken>();
    world.create("good").add<Witness>("g");
    world.step();
    EXPECT_EQ(told(), "g:created g:started g:update");
    EXPECT_TRUE(lines.contains("update of bad: no target"));
}

TEST_F(WorldTest, WhatFailsInEveryFrameIsWrittenNowAndThen) {
    struct Broken : Component {
        void update(float) override { throw std::runtime_error(reason); }
        std::string reason = "no target";
    };
    log::Capture lines;
    const int before = log::failureCount();
    Broken& broken = world.create("bad").add<Broken>();
    for (int i = 0; i < 150; ++i) world.step();
    broken.reason = "no way";
    world.step();
    EXPECT_EQ(log::failureCount(), before + 151);
    std::vector<std::string> written;
    for (const log::Line& line : lines.lines()) written.push_back(line.text);
    EXPECT_EQ(written, (std::vector<std::string>{
                           "failed: update of bad: no target", "failed: update of bad: no target (10 times)",
                           "failed: update of bad: no target (100 times)", "failed: update of bad: no way"}));
}

TEST_F(WorldTest, WhoeverUsesWhatIsGoneLearnsItsName) {
    struct Forgetful : Component {
        void started() override { lost->setEnabled(false); }
        void update(float) override { Only::Instance->setEnabled(false); }
        Ref<Plain> lost;
    };
    log::Capture lines;
    SceneObject& gone = world.create("gone");
    world.create("one").add<Forgetful>().lost = gone.add<Plain>();
    gone.destroy();
    world.step();  // it is found alive until the end of the frame
    world.create("two").add<Forgetful>();
    world.step();
    EXPECT_EQ(lines.count("start of one"), 0);
    EXPECT_EQ(lines.count("start of two: there is no Plain"), 1);
    EXPECT_EQ(lines.count("update of one: there is no Only"), 1);
}

TEST_F(WorldTest, WhoeverUsesWhatAnObjectLacksLearnsWhatAndWhere) {
    SceneObject& button = world.create("button");
    const std::pair<const char*, std::function<void()>> uses[] = {
        {"there is no Plain in button", [&] { button.component<Plain>()->setEnabled(false); }},
        {"there is no Plain in button", [&] { button.find<Plain>()->setEnabled(false); }},
        {"there is no Rectangle in button", [&] { button.rectangle()->setSize({}); }},
        {"there is no SceneObject in button", [&] { button.child("label")->setActive(false); }},
        {"there is no SceneObject in button", [&] { button.parent()->setActive(false); }},
    };
    for (const auto& [message, use] : uses) {
        try {
            use();
            ADD_FAILURE() << message;
        } catch (const std::logic_error& fault) {
            EXPECT_STREQ(fault.what(), message);
        }
    }
    EXPECT_EQ(button.component<Plain>(), nullptr);  // to ask is no mistake
}

TEST_F(WorldTest, ReferencesDieWithTheirObject) {
    SceneObject& o = world.create("o");
    Ref<Plain> ref(o.add<Plain>());
    Ref<Plain> never;
    o.destroy(0.05f);
    world.run(0.04f);
    EXPECT_TRUE(ref);
    world.step();
    EXPECT_TRUE(ref.isDead());
    EXPECT_FALSE(never.isDead() || never.wasSet());
}

TEST_F(WorldTest, ARecycledObjectIsDeadToOldReferencesOnly) {
    SceneObject& o = world.create("o");
    Plain& plain = o.add<Plain>();
    o.add<Witness>("a");
    Ref<Plain> old(plain);
    o.retire();
    Ref<Plain> now(plain);
    EXPECT_FALSE(old);
    EXPECT_TRUE(now);
    world.step();
    EXPECT_EQ(told(), "a:created a:started a:update");  // it still lives
    o.destroy();
    world.step();
    EXPECT_FALSE(now);
}

TEST_F(WorldTest, MirroredParentsKeepWorldPlaces) {
    SceneObject& flipped = world.create("flipped");
    flipped.setLocalScale({-1, 1, 1});
    SceneObject& o = world.create("o");
    o.setPosition({2, 1, 5});
    o.setParent(&flipped, Keep::WORLD);
    EXPECT_EQ(o.position(), Vec3(2, 1, 5));
    EXPECT_EQ(o.localPosition(), Vec3(-2, 1, 5));
    o.setX(3);
    EXPECT_EQ(o.localPosition().x, -3);
    flipped.setLocalScale({0, 0, 0});
    o.setPosition({1, 1, 1});
    EXPECT_TRUE(std::isfinite(o.position().x));
}

TEST_F(WorldTest, ScenesChangeAtTheEndOfTheFrameAndKeptObjectsStay) {
    world.create("kept").keep();
    world.create("old").add<Witness>("old");
    world.setSceneBuilder([](World& w, const std::string& name) {
        w.create(name).add<Witness>(name);
        w.create("second").add<Witness>("second");
    });
    world.loadScene("Nowhere");
    world.loadScene("Menu");
    told();
    world.step();
    EXPECT_EQ(told(), "old:started old:update old:destroyed Menu:created second:created Menu:started second:started");
    EXPECT_TRUE(world.find("kept") && world.find("Menu") && !world.find("old") && !world.find("Nowhere"));
}

TEST(Worlds, SettingsAndSingletonsBelongToOneWorld) {
    static Singleton<Plain> Instance;
    static WorldValue<int> SETTING{5};
    World a, b;
    Plain& plain = a.create("p").add<Plain>();
    {
        World::Use use(a);
        Instance = &plain;
        SETTING = 7;
    }
    World::Use use(b);
    EXPECT_EQ(Instance.get(), nullptr);
    EXPECT_EQ(SETTING, 5);
    World::Use again(a);
    EXPECT_EQ(Instance, &plain);
    EXPECT_EQ(SETTING, 7);
}

TEST(Worlds, MakeTheFolderTheySaveIn) {
    files::TemporaryFolder folder;
    World world({1, folder.path() / "new" / "player"});
    EXPECT_TRUE(files::write(world.dataFolder() / "profile", "text"));
}
