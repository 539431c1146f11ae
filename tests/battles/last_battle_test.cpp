// A battle of the game itself, played by touch: its script is all that is needed to play it again.
#include "app/Game.h"
#include "battle/protocol/CommandText.h"
#include "battle/screen/GUIController.h"
#include "battle/session/BattleRecord.h"
#include "battle/session/BattleScript.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/PipeCommandController.h"
#include "engine/base/Log.h"
#include "engine/scene/Camera.h"
#include "profile/PlayerData.h"
#include "support/Player.h"
#include "tools/battle/Options.h"

namespace {

// What the host model has decided, frame by frame; not what the players call themselves and their teams.
std::vector<std::string> decided(const SavedBattleData& record) {
    std::vector<std::string> all;
    for (const std::string& text : record.BattleData) {
        const std::optional<PipeCommand> group = PipeCommandController::GetDataFromNetwork(text);
        // value() throws when a text cannot be read, so a damaged record fails the test instead of
        // just coming out shorter.
        for (const Command& command : group.value().CommandListInFrame) {
            if (command.as<KingdomJoin>() || command.as<Ready>() || command.as<BattleReady>() ||
                command.as<SpawnArmy>() || command.as<TeamStartDeploy>() || command.as<StaminaProcess>() ||
                command.as<StaminaUpdate>())
                continue;
            // With the frame in front, two records are equal only if the same things were decided
            // in the same frames and in the same order.
            all.push_back(engine::join(group->FrameIndex, " ", command.id(), " ", commandText(command)));
        }
    }
    return all;
}

// Plays a battle in a world of its own, keeps its decisions and its script, and lets the battle
// program play that script once that world is gone.
TEST(LastBattle, CanBePlayedAgain) {
    constexpr float kSeconds = 50;
    std::vector<std::string> played;
    std::string script;
    {
        engine::log::Capture log;
        engine::World world({.seed = 5});
        engine::World::Use use(world);
        startGame(world, SCENE_NAME::GAMEPLAY);
        world.step();
        GameManagerController& battle = *GameManagerController::Instance;
        int waits = 0;  // for the disk, before the versus screen
        while (battle.Pace.BattleTimeManager.BattleTime < kSeconds) {
            // Follows the count until the battle begins and then stands still, so the comparison
            // after the loop shows any wait for the disk during play.
            if (!battle.Pace.hasBegun()) waits = engine::files::diskWaits();
            world.step();
            if (world.frame() % 200 != 0 || !battle.Pace.BattleTimeManager.Running) continue;
            // Goes through the five cards in turn: frame 200 takes slot 1, frame 800 slot 4, frame
            // 1000 slot 0.
            const GUISlot& card = *GUIController::Instance->EquippedSlots[0]->Slots[world.frame() / 200 % 5];
            player::drag(card.object().rectangle()->worldBounds().center(),
                         engine::Camera::main()->worldToScreen({-1.234567f, 0.3f, 0}));
        }
        EXPECT_EQ(engine::files::diskWaits(), waits);
        played = decided(takeBattleData(battle));
        battle.IsCompleteBattle = true;
        PlayerData::Instance->flush();
        script = engine::files::read(world.dataFolder() / BattleScript::kFile).value();
        // At least five teams must have landed; two records with hardly anything in them would
        // agree too easily.
        EXPECT_GT(std::ranges::count(played, true, [](auto& l) { return l.find("DEPLOY_COMPLETE") != l.npos; }), 4);
    }

    engine::files::TemporaryFolder folder;
    ASSERT_TRUE(engine::files::write(folder.path() / "script", script));
    Options read;
    // The seed is not passed on here: whatever the replay needs must come from the script.
    read.line().take({"--script", (folder.path() / "script").string()});
    BattleOptions& options = read.battle;
    // Both runs must cover the same time, or the longer one would have decisions that the other
    // lacks.
    options.limit = kSeconds;
    EXPECT_EQ(decided(runBattle(options).commands), played);
}

}  // namespace
