#pragma once
// What each card did in a battle that is over: after a battle on the end screen's wish, and at the end of a replay,
// where two buttons ask whether to see it again.
#include <array>
#include <span>

#include "battle/screen/ScreenPanels.h"
#include "engine/controls/Button.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "engine/templates/Template.h"
#include "services/VornGameObject.h"

// One player's half.
class StatisticsGUIInformation : public VornGameObject {
public:
    // Scores: how many of the other side's two buildings fell.
    void AssignData(const std::string& name, bool isWin, int scores, std::span<const UnitStatisticsInformation> units);

    bool IsEnemy = false;  // his cards are red
    engine::TextControl *PlayerNameTxt = nullptr, *WinTxt = nullptr, *LoseTxt = nullptr;
    engine::Image *WallScoreImg = nullptr, *CastleScoreImg = nullptr;
    static constexpr std::size_t kCards = 5;
    std::array<engine::Image*, kCards> CardImgs{};
    std::array<engine::TextControl*, kCards> CardNameTxts{}, CardEnergyTxts{}, CardDeployedTxt{}, CardKillTxt{},
        CardDmgBuildingTxt{}, CardTotalEneryTxt{};
};

class StatisticsGUIController : public VornGameObject, public IStatisticsGUI {
public:
    void created() override;
    void AssignData(const StatisticsInformation& information) override;
    void DisplayGUI(bool isShowCloseBtn, bool isAnim, PanelCallback callback) override;
    void HideGUI(bool isAnim, PanelCallback callback) override;

    void OnCloseBtnTouched();
    void OnReplayCloseTouch();
    void ReplayBtnTouch();  // the same battle from its start

    engine::SceneObject* ParentPnl = nullptr;  // slides in from above
    engine::TextControl* BattleDurationTxt = nullptr;
    StatisticsGUIInformation *PlayerStatistics = nullptr, *EnemyStatistics = nullptr;
    engine::Button* CloseBtn = nullptr;
    engine::SceneObject* ReplayClosePnl = nullptr;
    engine::Checked<const engine::Template> ButtonReleaseEffectPrefab;

private:
    void slideTo(float y, engine::Ease ease, bool isAnim, PanelCallback then);
};
