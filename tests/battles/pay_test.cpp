#include <gtest/gtest.h>

#include "design/DesignHelper.h"
#include "engine/base/Log.h"
#include "profile/AchievementManagerController.h"
#include "profile/PlayerData.h"
#include "tools/battle/BattleRun.h"

TEST(Pay, IsTheSameWithAndWithoutViews) {
    engine::log::Capture log;
    std::string profiles[2];
    for (bool isShown : {false, true}) {
        BattleOptions options;
        options.opponent = options.deck;
        options.script = {{9999, Side::AWAY, {}, {}}};
        options.isPaid = true;
        options.isShown = isShown;
        HeadlessBattle run(options);
        run.world().create("Achievements").add<AchievementManagerController>();
        PlayerData& player = *PlayerData::Instance;
        player.PlayerDataFile.PlayerAchievement = DesignHelper::GetDesignAllAchievementData();
        player.PlayerDataFile.Design_Data = DesignHelper::GetDesignPlayerData(1);
        const int waits = engine::files::diskWaits();
        while (run.step()) continue;
        run.world().run(4);  // until the end screen
        EXPECT_EQ(engine::files::diskWaits(), waits);
        player.flush();
        profiles[isShown] = engine::json::toText(player.PlayerDataFile);
        EXPECT_EQ(player.PlayerDataFile.TotalWin, 1u);
        EXPECT_GT(player.PlayerDataFile.TrophyEXP, 0);
    }
    EXPECT_EQ(profiles[0], profiles[1]);
}
