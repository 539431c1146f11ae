/*
 * Plays two small animations on a three-bone figure and checks the poses, the notices and the bone
 * followers that come of them. Setting an animation gives back an entry that can still be changed,
 * stepping the world moves that entry on, and handlers gather the notices as text in the order
 * they arrive. The tests share a fixture that supplies a fresh world and an empty list for each of
 * them. Notices wait for the world to step, so a test has to run the world before it looks for
 * them.
 */
#include "engine/pictures/Skeleton.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/World.h"

using namespace engine;

namespace {

// Two bones: "arm" hangs 10 pixels above the foot, "hand" 10 pixels before it.
std::shared_ptr<SkeletonData> figure() {
    auto data = std::make_shared<SkeletonData>();
    // A bone names its parent by index, with -1 for none. Places are in pixels from the parent,
    // and 100 pixels make one unit of the world.
    data->bones = {{"root", -1, {}}, {"arm", 0, {0, 10}}, {"hand", 1, {10, 0}}};
    SkeletonData::Animation walk{"walk", 0.1f, {}, {{0.04f, "step"}}};
    // The hit lies at the very end of the animation, so it must still be told before the round
    // completes.
    SkeletonData::Animation strike{"strike", 0.06f, {}, {{0.06f, "hit"}}};
    // Turns bone 1, the arm, from 0 to 90 degrees in 0.04 seconds. No key follows, so the angle
    // holds until the end at 0.06.
    strike.tracks = {{1, {{0, Ease::LINEAR, {}}, {0.04f, Ease::LINEAR, {90}}}}};
    data->animations = {walk, strike};
    return data;
}

struct SkeletonTest : testing::Test {
    World world;
    std::vector<std::string> notices;

    Skeleton& make(std::string name) {
        return world.create(std::move(name)).add<Skeleton>(figure(), std::make_shared<SpriteSet>());
    }
    // The handlers write into the fixture's list. Returning the same skeleton lets a test create
    // it and listen in one line.
    Skeleton& listen(Skeleton& s) {
        s.onEvent(s, [this](const std::string& event, const auto& e) { notices.push_back(event + " in " + e->name); });
        s.onComplete(s, [this](const auto& e) { notices.push_back(e->name + " complete"); });
        s.onEnd(s, [this](const auto& e, bool replaced) {
            notices.push_back(e->name + (replaced ? " replaced" : " played out"));
        });
        return s;
    }
    // Empties the list as it hands it over, so each check sees just the notices since the one
    // before.
    std::vector<std::string> taken() { return std::exchange(notices, {}); }
    using List = std::vector<std::string>;
};

}  // namespace

TEST_F(SkeletonTest, EveryRoundCompletesAndEveryEntryEndsOnce) {
    Skeleton& s = listen(make("s"));
    s.set("walk", true);
    // Two rounds of 0.1 seconds: steps at 0.04 and 0.14, completions at 0.1 and 0.2. A looping
    // entry completes each round but does not end.
    world.run(0.2f);
    EXPECT_EQ(taken(), (List{"step in walk", "walk complete", "step in walk", "walk complete"}));

    s.set("strike", false);
    EXPECT_EQ(taken(), List{}) << "a notice inside the call";
    world.run(0.2f);
    EXPECT_EQ(taken(), (List{"walk replaced", "hit in strike", "strike complete", "strike played out"}));
    EXPECT_EQ(s.current()->name, "strike");
    EXPECT_NEAR(s.boneAngle(1), 90, 1e-3) << "the last pose stays";

    // Strike has played out but is still the current entry, so replacing it brings no second end.
    // Walk is ended by the first clear, and the second finds nothing to end.
    s.set("walk", true)->loop = false;
    s.clear();
    s.clear();
    world.step();
    EXPECT_EQ(taken(), List{"walk replaced"}) << "strike had ended already";
    EXPECT_EQ(s.current(), nullptr);
}

TEST_F(SkeletonTest, NoticesComeAfterEverySkeletonHasStepped) {
    Skeleton &first = make("first"), &second = make("second");
    first.set("walk", true);
    second.set("walk", true);
    float seen = -1;
    // The first skeleton's handler looks at the second one's time. Were notices sent while the
    // first is stepping, it would see a time one step short of 0.04.
    first.onEvent(first, [&](const std::string&, const auto&) { seen = second.current()->trackTime; });
    world.run(0.04f);
    EXPECT_NEAR(seen, 0.04f, 1e-5f);
}

TEST_F(SkeletonTest, HandlersMaySetUnsubscribeSwapRecycleAndDestroy) {
    Skeleton& s = make("s");
    int once = 0, number = 0;
    // The handler needs its own number to unsubscribe, so it captures the variable by reference;
    // the number is filled in before any notice can come.
    number = s.onComplete(s, [&](const auto& e) {
        ++once;
        s.unsubscribe(number);
        // Walk is replaced before it has moved at all, yet its end is still told, on the next
        // step.
        if (e->name == "strike") s.set("walk", true), s.set("strike", false);
    });
    listen(s);
    s.set("strike", false);
    world.run(0.06f);
    EXPECT_EQ(taken(), (List{"hit in strike", "strike complete", "strike played out"}));
    world.step();
    EXPECT_EQ(taken(), List{"walk replaced"});
    world.run(0.1f);
    EXPECT_EQ(once, 1);

    struct Way {
        const char* name;
        std::function<void(Skeleton&)> leave;
        std::size_t heard;  // by those who listen after the one that left
    };
    // Swapping or recycling silences the listeners that come later, even for the hit being told at
    // that moment. After destroy they still hear all three: hit, complete and played out.
    for (const Way& way : {Way{"swap", [](Skeleton& k) { k.swap(figure(), k.look()); }, 0},
                           Way{"recycle", [](Skeleton& k) { k.object().retire(); }, 0},
                           Way{"destroy", [](Skeleton& k) { k.object().destroy(); }, 3}}) {
        Skeleton& k = make("k");
        // Subscribed before listen, so that the skeleton leaves before the other handlers have
        // their turn.
        k.onEvent(k, [&](const std::string&, const auto&) { way.leave(k); });
        // Throws away what the first skeleton's second strike has left in the list.
        taken();
        listen(k);
        k.set("strike", false);
        world.run(0.2f);
        EXPECT_EQ(taken().size(), way.heard) << way.name;
    }
}

TEST_F(SkeletonTest, SwapLeavesNeitherEntryNorNotices) {
    Skeleton& s = listen(make("s"));
    s.set("walk", true);
    // Replacing walk leaves an end notice waiting, which the swap must drop along with the entry.
    s.set("strike", true);
    s.setColor({1, 1, 1, 0.2f});
    s.swap(figure(), s.look());
    listen(s);
    world.run(0.2f);
    EXPECT_EQ(taken(), List{});
    EXPECT_EQ(s.current(), nullptr);
    EXPECT_EQ(s.color().a, 1);
}

TEST_F(SkeletonTest, TimesCanBeChangedOnTheWay) {
    Skeleton& s = listen(make("s"));
    log::Capture log;
    auto old = s.set("strike", true);
    // An unknown name gives back an entry that has already ended, not null, so a caller may go on
    // using the result.
    EXPECT_TRUE(s.set("fly", true)->isEnded);
    EXPECT_TRUE(log.contains("fly"));
    EXPECT_EQ(s.current(), old) << "an unknown name changes nothing";

    s.timeScale = 0;
    world.run(1);
    EXPECT_EQ(old->trackTime, 0);
    s.timeScale = 1;
    s.object().setActive(false);
    world.run(1);
    EXPECT_EQ(old->trackTime, 0) << "an inactive figure stands still";
    s.object().setActive(true);

    auto walk = s.set("walk", true);
    // From 0.05 at half speed, the remaining 0.05 seconds take 0.1, well inside the run of 0.2.
    walk->trackTime = 0.05f;  // jumps over the step
    walk->timeScale = 0.5f;
    walk->loop = false;
    world.run(0.2f);
    EXPECT_EQ(taken(), (List{"strike replaced", "walk complete", "walk played out"}));
}

TEST_F(SkeletonTest, GlidesOverFromThePoseThatWasShown) {
    Skeleton& s = make("s");
    s.set("strike", false);
    world.run(0.1f);
    // The arm stands 10 pixels up, and its turn by 90 degrees points the hand's 10 pixels upwards
    // too: 20 pixels, or 0.2 units.
    EXPECT_TRUE(s.bonePlace(2) == Vec2(0, 0.2f)) << "a turned arm carries the hand";
    s.set("walk", true);
    EXPECT_NEAR(s.boneAngle(1), 90, 1e-3);
    world.run(0.06f);
    // Walk has no track for the arm, so it glides back to 0. After 0.06 seconds 36 of 90 degrees
    // are left, which fits an even glide of 0.1 seconds: 90 * (1 - 0.6).
    EXPECT_NEAR(s.boneAngle(1), 36, 1);
    world.run(0.06f);
    EXPECT_EQ(s.boneAngle(1), 0);
}

TEST_F(SkeletonTest, BeginsWithoutAGlanceAtTheDrawing) {
    Skeleton& s = make("s");
    EXPECT_EQ(s.boneAngle(1), 0);  // it has been painted
    // Setting the time on the returned entry shows at the next question for an angle, without a
    // step of the world and without a glide from 0.
    s.set("strike", false)->trackTime = 0.04f;
    EXPECT_NEAR(s.boneAngle(1), 90, 1e-3);
}

TEST_F(SkeletonTest, AFollowerStaysAtItsBoneUntilSwitchedOff) {
    Skeleton& pet = make("pet");
    pet.object().setLocalPosition({5, 1});
    pet.object().setLocalScale({-1, 1, 1});
    auto& rider = world.create("rider").add<BoneFollower>();
    rider.skeleton = &pet;
    rider.bone = "hand";
    rider.object().retire();  // it comes back from a pool
    world.step();
    // The hand is 0.1 before and 0.1 above the foot. The pet's scale of -1 mirrors the first,
    // which gives 5 - 0.1 and 1 + 0.1.
    EXPECT_TRUE(rider.object().localPosition() == Vec3(4.9f, 1.1f));
    rider.setEnabled(false);
    pet.object().setLocalPosition({});
    world.step();
    EXPECT_TRUE(rider.object().localPosition() == Vec3(4.9f, 1.1f));
}
