#include "battle/screen/ReplayBattleController.h"

#include "battle/screen/GUIButtonReviewController.h"
#include "battle/screen/GUIController.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkManager.h"
#include "battle/session/NetworkServerController.h"
#include "battle/session/PipeCommandController.h"
#include "engine/scene/ComponentTable.h"
#include "names/GameSettings.h"
#include "profile/Decks.h"
#include "profile/GameDataHelper.h"
#include "services/AudioController.h"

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
    std::optional<SavedBattleData> record = GameDataHelper::LoadDataCommandById(number);
    const std::optional<int> home = record ? parseInt(record->HomeClientID) : std::nullopt;
    if (!home || record->BattleData.empty() || record->BattleData.size() != record->BattleDataIndex.size()) {
        sayDamaged();
        co_return;
    }
    record_ = std::move(*record);
    _StatisticData = GameDataHelper::LoadDataStatisticById(number);
    if (_StatisticData) GUIController::Instance->AssignStatisticData(*_StatisticData);

    // This device is who recorded it, and sees the battle from the same side.
    NetworkManager::Instance->IdentifyID = *home;
    GameManagerController::Instance->NetworkServer_GC->SetUpHostServerGameManager(
        record_.IsHost ? NETWORK_ROLE::HOST : NETWORK_ROLE::CLIENT);
    co_await seconds(kBeforePlaying);
    co_await play();
    co_await end();
}

Routine ReplayBattleController::play() {
    GameManagerController& battle = *GameManagerController::Instance;
    const auto last = static_cast<int>(record_.BattleDataIndex.back());
    for (std::size_t next = 0; KeyFrameIndex <= last; ++KeyFrameIndex) {
        while (world().timeScale() == 0) co_await nextFrame();
        for (; next < record_.BattleData.size() && record_.BattleDataIndex[next] <= static_cast<float>(KeyFrameIndex);
             ++next) {
            const std::optional<PipeCommand> group =
                PipeCommandController::GetDataFromNetwork(record_.BattleData[next]);
            for (std::size_t i = 0; group && i < group->CommandListInFrame.size(); ++i)
                battle.OnExecuteCommands(group->FrameIndex, group->CommandListInFrame[i]);
        }
        co_await nextFrame();
    }
}

Routine ReplayBattleController::end() {
    ReviewBtnController->object().setActive(false);
    co_await seconds(kUntilStatistics);
    if (!_StatisticData) {
        ExitScene();
        co_return;
    }
    GUIController::Instance->DisplayStatisticGUI(false, true, true, nullptr);
    world().setTimeScale(1);
}

void ReplayBattleController::sayDamaged() {
    ReviewBtnController->object().setActive(false);
    GUIController::Instance->showPopUpDialog(kDamaged, [this] { ExitScene(); });
}

void ReplayBattleController::ExitScene() {
    world().setTimeScale(1);
    object().endRoutines();
    PLAYER_SCENE_DATA::SHOW_BATTLE_LOG_IN_MENU = true;
    GameManagerController::Instance->NetworkServer_GC->ResetGame();
    if (AudioController* audio = AudioController::Instance)
        audio->PlayMusicFadeIn(AudioClipDefines::BG_INGAME_LOADING, 3);
}

COMPONENT(ReplayBattleController) { NEEDS(ReviewBtnController); }
