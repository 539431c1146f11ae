#pragma once
// Plays a battle of the history again: hands its recorded commands to the views as they once came, a key frame a frame.
// No model runs, and nothing is paid or counted. In the end it shows the battle's statistics.
#include <optional>

#include "profile/SavedBattle.h"
#include "services/VornGameObject.h"

class GUIButtonReviewController;

class ReplayBattleController : public VornGameObject {
public:
    static inline engine::Singleton<ReplayBattleController> Instance;

    void created() override;
    void started() override;
    void ExitScene();  // to the list of battles

    GUIButtonReviewController* ReviewBtnController = nullptr;
    int KeyFrameIndex = 0;

private:
    engine::Routine load();
    engine::Routine play();
    engine::Routine end();
    void sayDamaged();

    SavedBattleData record_;
    std::optional<StatisticsInformation> _StatisticData;
};
