/*
 * Runs routines, coroutines owned by a component, and checks when they go on and when they end.
 * The routines of Actor add a word to seen after each wait, so the text shows how far they have
 * come. start() runs a routine to its first wait at once; from there the steps of the world carry
 * it on. The tests cover nested routines, the loss of the owner, stopping from inside, exceptions
 * and waiting for tweens.
 */
#include "engine/scene/Routine.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/scene/World.h"

using namespace engine;

namespace {

struct Actor : Component {
    std::string seen;
    bool open = false;
    RoutineHandle self;

    Routine walk() {
        seen += "a";
        co_await seconds(0.1f);
        seen += "b";
        co_await nextFrame();
        seen += "c";
        co_await until([this] { return open; });
        seen += "d";
    }
    // Takes the word by value, so the routine has a copy of its own that lasts over the wait.
    Routine inner(std::string word) {
        seen += word;
        co_await nextFrame();
        seen += word;
    }
    Routine outer() {
        // Too long for the buffer inside common string types, so a copy that is lost or freed
        // twice in a coroutine does not go unnoticed.
        std::string word = "long enough to live on the heap ";
        co_await inner(word);
        co_await inner("x");
        seen += "end";
    }
    Routine lateTwice() {
        co_await endOfFrame();
        seen += "1";
        co_await endOfFrame();
        seen += "2";
    }
    Routine failing() {
        co_await inner("f");
        throw std::runtime_error("lost its way");
    }
    Routine callsFailing() {
        co_await failing();
        seen += "never";
    }
    Routine stopsItself() {
        // This wait lets start() return first; only then does self hold the handle of this very
        // routine.
        co_await nextFrame();
        // Stopping does not cut off the running code: the next line is still reached, what follows
        // the next wait is not.
        self.stop();
        seen += "still here";
        co_await nextFrame();
        seen += "never";
    }
};

// The order of the members counts: the object needs the world and the actor needs the object.
struct RoutineTest : testing::Test {
    World world;
    SceneObject& object = world.create("actor");
    Actor& actor = object.add<Actor>();
};

// What the compiler would get wrong does not compile.
template <class F>
concept Awaitable = requires(F f) {
    until(f);
};
std::string name;
[[maybe_unused]] auto owning = [copy = name] { return copy.empty(); };
[[maybe_unused]] auto plain = [p = &name] { return p->empty(); };
// A condition may hold a pointer to a string but not a string of its own, so what it asks about
// must outlive the wait.
static_assert(!Awaitable<decltype(owning)> && Awaitable<decltype(plain)>);
struct OwnsMemory {
    std::string text;
};
// By value a struct with a string in it is refused, a plain string is taken; by const reference
// the struct is taken as well.
static_assert(!detail::safeParameter<OwnsMemory>() && !detail::safeParameter<decltype(plain)&>());
static_assert(detail::safeParameter<std::string>() && detail::safeParameter<const OwnsMemory&>());

}  // namespace

TEST_F(RoutineTest, WaitsForTimeFramesAndConditions) {
    RoutineHandle h = actor.start(actor.walk());
    EXPECT_EQ(actor.seen, "a");
    // 0.08 s are too short for the wait of 0.1 s; one more step ends it. The following step serves
    // nextFrame.
    world.run(0.08f);
    EXPECT_EQ(actor.seen, "a");
    world.step();
    EXPECT_EQ(actor.seen, "ab");
    world.step();
    EXPECT_EQ(actor.seen, "abc");
    // A condition may wait for any length of time; it is asked again in the steps, so setting open
    // has no effect before the next one.
    world.run(1);
    EXPECT_EQ(actor.seen, "abc");
    actor.open = true;
    EXPECT_TRUE(h.isRunning());
    world.step();
    EXPECT_EQ(actor.seen, "abcd");
    EXPECT_FALSE(h.isRunning());
}

TEST_F(RoutineTest, WaitsForOtherRoutines) {
    actor.start(actor.outer());
    // In the first step the first inner routine ends and outer goes on at once, so the second has
    // already added its first x. The second step adds the other x and the end.
    world.step();
    world.step();
    std::string word = "long enough to live on the heap ";
    EXPECT_EQ(actor.seen, word + word + "xxend");
}

TEST_F(RoutineTest, EndOfFrameComesOnceAFrame) {
    actor.start(actor.lateTwice());
    // A wait begun at the end of a frame lasts until the end of the next, so a step adds one
    // number, not both.
    world.step();
    EXPECT_EQ(actor.seen, "1");
    world.step();
    EXPECT_EQ(actor.seen, "12");
}

TEST_F(RoutineTest, EndsWithItsOwner) {
    actor.start(actor.outer());
    // Ends the routine for good: the second half of the word does not come, though the object is
    // made active again later.
    object.setActive(false);
    world.run(0.1f);
    EXPECT_EQ(actor.seen, "long enough to live on the heap ");
    EXPECT_FALSE(actor.start(actor.walk()).isRunning());  // nothing starts on an inactive object
    object.setActive(true);
    actor.start(actor.walk());
    // Destroyed while walk() still waits; the world must not resume it.
    object.destroy();
    world.run(1);
}

TEST_F(RoutineTest, StopsFromInsideAtItsNextWait) {
    actor.self = actor.start(actor.stopsItself());
    world.run(0.1f);
    EXPECT_EQ(actor.seen, "still here");
}

TEST_F(RoutineTest, AFailureIsLoggedWithItsOwnerAndEndsAlone) {
    log::Capture lines;
    actor.start(actor.callsFailing());
    int calls = 0;
    // A second routine of the same owner, which the failure of the first must not take with it.
    actor.after(0.1f, [&] { ++calls; });
    world.run(0.2f);
    // Both letters of inner() are there, but the exception passes through the waiting routine, so
    // "never" is not added.
    EXPECT_EQ(actor.seen, "ff");
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(lines.contains("routine of actor: lost its way"));
}

TEST_F(RoutineTest, WaitsForTweens) {
    struct Local {
        static Routine move(Actor& a) {
            co_await tween::moveLocalX(a.object(), 1, 0.1f);
            a.seen += "there";
        }
    };
    actor.start(Local::move(actor));
    // Just as long as the tween, and the routine has not gone on yet; the further 0.06 s are
    // enough for both.
    world.run(0.1f);
    EXPECT_EQ(actor.seen, "");
    world.run(0.06f);
    EXPECT_EQ(actor.seen, "there");
}
