#pragma once
// Plays a battle of the history again: hands its recorded commands to the views as they once came, a key frame a frame,
// or two at double speed. No model runs, and nothing is paid or counted. In the end it shows the battle's statistics.
#include <optional>
#include <vector>

#include "battle/session/PipeCommandController.h"
#include "profile/SavedBattle.h"
#include "services/VornGameObject.h"

class GUIButtonReviewController;

class ReplayBattleController : public VornGameObject {
public:
    static inline engine::Singleton<ReplayBattleController> Instance;

    void created() override;
    void started() override;
    void ExitScene();                              // to the list of battles
    bool isDamaged() const { return isDamaged_; }  // there is nothing to show but a word about that

    GUIButtonReviewController* ReviewBtnController = nullptr;
    int KeyFrameIndex = 0;

private:
    engine::Routine load();
    engine::Routine play();
    engine::Routine end();
    bool read(const SavedBattleData& record);  // false when something of it is missing
    void sayDamaged();

    struct Group {
        float FrameIndex = 0;
        std::vector<Command> Commands;
    };
    std::vector<Group> groups_;
    bool isDamaged_ = false;
    std::optional<StatisticsInformation> _StatisticData;
};
