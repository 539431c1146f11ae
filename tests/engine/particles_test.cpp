/*
 * Runs particle effects in a world and counts what is alive after given times. One effect, puff(),
 * serves most tests: it starts only when told to, and its bursts and lifetimes are chosen so that
 * each count has one possible reason. Playing, stopping and clearing are checked for a single
 * system, for a parent with a child, and along with the life of the object.
 */
#include "engine/pictures/Particles.h"

#include <gtest/gtest.h>

#include "engine/scene/SceneObject.h"

using namespace engine;

namespace {
ParticleEffect puff() {
    ParticleEffect effect;
    effect.duration = 0.5f;
    effect.playOnActive = false;
    // Five particles at the start and three after 0.2 s. Each lives 0.3 s, so the five are gone at
    // 0.3 s and the three at 0.5 s, just as the run ends.
    effect.bursts = {{0, 5}, {0.2f, 3}};
    effect.lifetimes = {0.3f, 0.3f};
    effect.speeds = {100, 100};
    return effect;
}

TEST(Particles, burstComesOncePerRunAndPlaysOut) {
    World world;
    auto& particles = world.create("puff").add<ParticleSystem>(puff());
    world.run(0.1f);
    EXPECT_FALSE(particles.isPlaying());
    particles.play();
    world.step();
    EXPECT_EQ(particles.count(), 5);
    // Past the second burst at 0.2 s, before the first particles die: 5 + 3. The next 0.1 s take
    // the first five away.
    world.run(0.22f);
    EXPECT_EQ(particles.count(), 8);
    world.run(0.1f);
    EXPECT_EQ(particles.count(), 3);
    EXPECT_TRUE(particles.isPlaying());
    world.run(0.3f);
    EXPECT_FALSE(particles.isPlaying());

    particles.effect.loop = true;
    particles.play();
    // The first run ended at 0.5 s and its last three particles died with it, so these five are
    // the new ones.
    world.run(0.54f);  // the second run has begun
    EXPECT_EQ(particles.count(), 5);
    // stop() lets particles in flight live on. restart() drops them, or the next count would be
    // 10.
    particles.stop();
    EXPECT_EQ(particles.count(), 5);
    particles.restart();
    world.step();
    EXPECT_EQ(particles.count(), 5);
    particles.clear();
    EXPECT_FALSE(particles.isPlaying());
}

TEST(Particles, callsReachThoseBelowUnlessToldOtherwise) {
    World world;
    SceneObject& root = world.create("root");
    auto& upper = root.add<ParticleSystem>(puff());
    auto& lower = world.create("child", &root).add<ParticleSystem>(puff());
    // LEAVE keeps the call to the system itself; without it the call goes on to the child.
    upper.play(Below::LEAVE);
    EXPECT_TRUE(upper.isPlaying() && !lower.isPlaying());
    upper.play();
    EXPECT_TRUE(lower.isPlaying());
    upper.clear(Below::LEAVE);
    EXPECT_TRUE(!upper.isPlaying() && lower.isPlaying());
}

TEST(Particles, vanishWithTheirObjectAndStartAgainWithIt) {
    World world;
    SceneObject& object = world.create("fire");
    ParticleEffect fire;
    fire.loop = true;
    fire.rate = 100;
    // 0.2 s at a rate of 100 would make 20 particles, so the count of 7 comes from this limit.
    fire.max = 7;
    auto& particles = object.add<ParticleSystem>(fire);
    world.run(0.2f);
    EXPECT_EQ(particles.count(), 7);
    object.setActive(false);
    EXPECT_EQ(particles.count(), 0);
    world.run(0.2f);
    EXPECT_EQ(particles.count(), 0);
    // No play() is needed: the effect keeps the default of starting whenever its object becomes
    // active.
    object.setActive(true);
    world.run(0.2f);
    EXPECT_EQ(particles.count(), 7);
    object.destroy();
    // The world must go on without the system that has just been destroyed.
    world.run(0.1f);
}

TEST(Particles, stayBehindUnlessTheyFollowTheirObject) {
    for (bool local : {false, true}) {
        World world;
        SceneObject& object = world.create("runner");
        ParticleEffect effect = puff();
        effect.local = local;
        // Without speed only the object's move can shift the bounds. Particles that stay at 0
        // while the object is at 10 give a middle of 5, those that follow give 10.
        effect.speeds = {0, 0};
        auto& particles = object.add<ParticleSystem>(effect);
        particles.play();
        world.step();
        object.setPosition({10, 0, 0});
        EXPECT_NEAR(particles.worldBounds().center().x, local ? 10 : 5, 0.2f);  // the object's own place counts too
    }
}
}  // namespace
