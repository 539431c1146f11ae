// Every unit that is drawn can do what the game will ask of it.
#include <gtest/gtest.h>

#include "engine/pictures/SkeletonData.h"
#include "names/UnitClass.h"

using namespace engine;

TEST(UnitFigures, MoveAsTheirClassDoes) {
    int drawn = 0;
    for (int i = 0; i < enumCount<SOLDIER_CLASS>; ++i) {
        const UnitClass& unit = unitClass(static_cast<SOLDIER_CLASS>(i));
        auto set = unit.Drawing.empty() ? nullptr : loadSpriteSet("units/" + std::string(unit.Drawing));
        if (!set) continue;
        ++drawn;
        SCOPED_TRACE(unit.Drawing);
        auto data = loadSkeletonData(unit.Rig, *set,
                                     {unit.AttackFrames, unit.AttackDealDamageFrameIndex, unit.RaiseFrameTimes});
        ASSERT_TRUE(data);

        std::vector<const char*> needed{
            "anim_stand",    "anim_run",      "anim_victory",      "anim_defeated_tomp_break",
            "anim_attack_1", "anim_attack_2", "anim_attack_review"};
        if (unit.RaiseFrameTimes > 0) needed.push_back("anim_raise");
        for (const char* name : needed) EXPECT_TRUE(data->animation(name)) << name;

        // The second one may be something else than a blow.
        int blows = 0;
        for (const char* name : {"anim_attack_1", "anim_attack_2"})
            if (const SkeletonData::Animation* attack = data->animation(name))
                for (const SkeletonData::Event& e : attack->events)
                    if (e.name == "deal_damage") {
                        ++blows;
                        EXPECT_NEAR(e.time, unit.AttackDealDamageFrameIndex, 0.001f) << name;
                    }
        EXPECT_GT(blows, 0);
        if (unit.Frenzy.End > 0) {
            const SkeletonData::Animation& frenzy = *data->animation("anim_attack_2");
            EXPECT_NEAR(frenzy.seconds, unit.Frenzy.End, 0.001f);
            ASSERT_EQ(frenzy.events.size(), 2u);
            EXPECT_NEAR(frenzy.events[0].time, unit.Frenzy.First, 0.001f);
            EXPECT_NEAR(frenzy.events[1].time, unit.Frenzy.Second, 0.001f);
        }
        for (const char* name : {"anim_stand", "anim_run", "anim_victory"}) {
            const SkeletonData::Animation* loop = data->animation(name);
            if (!loop) continue;
            for (const SkeletonData::Track& track : loop->tracks) {
                const BonePose &first = track.keys.front().pose, &last = track.keys.back().pose;
                EXPECT_NEAR(std::remainder(first.angle - last.angle, 360.0f), 0, 0.01f)
                    << name << " jumps at " << data->bones[track.bone].name;
                EXPECT_TRUE(first.move == last.move) << name << " jumps at " << data->bones[track.bone].name;
            }
        }
    }
    EXPECT_GT(drawn, 0);
}
