#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/controls/Canvas.h"
#include "menu/cards/ClipReviewController.h"
#include "names/Cards.h"
#include "profile/Device.h"

using namespace engine;

TEST(Clips, ShowEveryUnitAtWorkInAllItsSkins) {
    ::Device device;
    SceneObject& canvas = device.world.create("Canvas");
    canvas.add<Canvas>().fitScreen();
    log::Capture lines;
    for (const CharacterSoldierKind& kind : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS) {
        auto& holder = device.world.create("Clip", &canvas).add<ClipReviewController>();
        holder.DisplayReview(kind);
        int strikes = 0;
        for (auto skin : {SOLDIER_SKIN_TYPE::NORMAL, SOLDIER_SKIN_TYPE::GOLDEN, SOLDIER_SKIN_TYPE::ULTIMATE}) {
            holder.ChangeSkin(skin);
            device.world.run(14);
            ASSERT_TRUE(holder.clip());
            EXPECT_GT(holder.clip()->strikes(), strikes + 1) << enumName(kind.SoldierClass) << ' ' << enumName(skin);
            strikes = holder.clip()->strikes();
        }
        holder.StopReview();
        device.world.step();
        EXPECT_EQ(holder.object().childCount(), 0);
    }
    for (const log::Line& line : lines.lines()) EXPECT_FALSE(line.isError) << line.text;
}
