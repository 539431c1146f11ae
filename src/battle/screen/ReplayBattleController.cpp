/*
 * Runs one recorded battle from loading to leaving. When the scene starts, load reads the record
 * into groups_, sets up the session and then awaits play and end in turn. The whole record is
 * checked before a command is handed on, so a damaged one leads to a message and not to a battle
 * that stops halfway. ExitScene may also be called from outside and ends the routines itself.
 */
#include "battle/screen/ReplayBattleController.h"

#include "battle/screen/GUIButtonReviewController.h"
#include "battle/screen/GUIController.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkManager.h"
#include "battle/session/NetworkServerController.h"
#include "battle/session/PipeCommandController.h"
#include "engine/scene/ComponentTable.h"
#include "profile/Decks.h"
#include "profile/GameDataHelper.h"
#include "services/AudioController.h"
#include "services/ChangingSettings.h"

using namespace engine;

namespace {
constexpr float kBeforeLoading = 0.2f, kBeforePlaying = 0.6f;          // seconds
constexpr float kUntilStatistics = 8;                                  // from the last command on
constexpr const char* kDamaged = "This battle cannot be shown again";  // in the game's one language
}  // namespace

// The scene's other parts ask for the mode when they are made.
void ReplayBattleController::created() {
    VornGameObject::created();
    CreateSingleton(Instance, false, false);
    GAME_SETTING::GAME_MODE = GAME_MODE::REPLAY;
}

void ReplayBattleController::started() { start(load()); }

Routine ReplayBattleController::load() {
    co_await seconds(kBeforeLoading);
    const int number = PLAYER_SCENE_DATA::REPLAY_BATTLE_ID;
    const std::optional<SavedBattleData> record = GameDataHelper::LoadDataCommandById(number);
    const std::optional<int> home = record ? parseInt(record->HomeClientID) : std::nullopt;
    if (!home || !read(*record)) {
        sayDamaged();
        co_return;
    }
    // Missing statistics do not make a record damaged: the battle is still played, and end then
    // leaves the scene without showing them.
    _StatisticData = GameDataHelper::LoadDataStatisticById(number);
    if (_StatisticData) GUIController::Instance->AssignStatisticData(*_StatisticData);

    // This device is who recorded it, and sees the battle from the same side.
    NetworkManager::Instance->IdentifyID = *home;
    GameManagerController::Instance->NetworkServer_GC->SetUpHostServerGameManager(
        record->IsHost ? NETWORK_ROLE::HOST : NETWORK_ROLE::CLIENT);
    co_await seconds(kBeforePlaying);
    co_await play();
    co_await end();
}

// A battle has two sides, a beginning and an end.
bool ReplayBattleController::read(const SavedBattleData& record) {
    // The loop below pairs data and frame numbers by position, so both lists must be equally long.
    if (record.BattleData.size() != record.BattleDataIndex.size()) return false;
    bool hasHome = false, hasEnemy = false, begins = false, ends = false;
    for (std::size_t i = 0; i < record.BattleData.size(); ++i) {
        std::optional<PipeCommand> group = PipeCommandController::GetDataFromNetwork(record.BattleData[i]);
        if (!group) return false;
        for (const Command& command : group->CommandListInFrame) {
            // Whoever is not the record's home client counts as the enemy.
            if (const auto* side = command.as<KingdomJoin>())
                (side->ClientID == record.HomeClientID ? hasHome : hasEnemy) = true;
            // Order matters here. Join, join, ready, over is complete; join, ready, join, over is
            // not, because begins was worked out while one side was still absent.
            if (command.as<BattleReady>()) begins = hasHome && hasEnemy;
            if (command.as<BattleOver>()) ends = begins;
        }
        groups_.push_back({record.BattleDataIndex[i], std::move(group->CommandListInFrame)});
    }
    return ends;
}

Routine ReplayBattleController::play() {
    NetworkServerController& server = *GameManagerController::Instance->NetworkServer_GC;
    // At time scale 1 the key frame rises by one a frame, at 2 by two (passed is 0, then 1), at 0
    // not at all. A group numbered 3.5 is due at key frame 4, and several that are due go out in
    // their stored order.
    for (std::size_t next = 0; next < groups_.size();) {
        // As many as the views' time goes on by, so that both keep together. None in a pause.
        for (float passed = 0; passed < world().timeScale(); ++passed, ++KeyFrameIndex)
            for (; next < groups_.size() && groups_[next].FrameIndex <= static_cast<float>(KeyFrameIndex); ++next)
                for (const Command& command : groups_[next].Commands)
                    server.Execute(static_cast<std::uint32_t>(KeyFrameIndex), command);
        co_await nextFrame();
    }
}

Routine ReplayBattleController::end() {
    ReviewBtnController->object().setActive(false);
    if (world().timeScale() == 0) world().setTimeScale(1);  // a pause in the last frame, which nobody could end now
    co_await seconds(kUntilStatistics);
    if (!_StatisticData) {
        ExitScene();
        co_return;
    }
    GUIController::Instance->DisplayStatisticGUI(false, true, true, nullptr);
    // A double speed is kept until the statistics have been asked for.
    world().setTimeScale(1);
}

void ReplayBattleController::sayDamaged() {
    isDamaged_ = true;
    ReviewBtnController->object().setActive(false);
    GUIController::Instance->showPopUpDialog(kDamaged, [this] { ExitScene(); });
}

void ReplayBattleController::ExitScene() {
    ReviewBtnController->object().setActive(false);  // a pause would hold him here
    world().setTimeScale(1);
    // Comes before the reset, so that play hands no more commands to a session that is being taken
    // down.
    object().endRoutines();
    PLAYER_SCENE_DATA::SHOW_BATTLE_LOG_IN_MENU = true;
    GameManagerController::Instance->NetworkServer_GC->ResetGame();
    AudioController::get().PlayMusicFadeIn(AudioClipDefines::BG_INGAME_LOADING, 3);
}

COMPONENT(ReplayBattleController) { NEEDS(ReviewBtnController); }
