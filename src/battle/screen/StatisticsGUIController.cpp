/*
 * Fills and moves the panel that sums up a finished battle. The controller turns one
 * StatisticsInformation into a duration text and two halves, one for each side, and each half
 * writes its name, result, buildings and cards. Showing and hiding both go through slideTo, which
 * moves ParentPnl between y 0 and its own height, and runs the caller's callback at the end. The
 * close button and the replay panel exclude each other, decided once in created() by the kind of
 * battle.
 */
#include "battle/screen/StatisticsGUIController.h"

#include "battle/screen/ReplayBattleController.h"
#include "battle/session/GameManagerController.h"
#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"
#include "names/GameSettings.h"
#include "services/ButtonRelease.h"
#include "services/ISceneLoader.h"
#include "services/PlayerText.h"
#include "services/ResourceManager.h"

using namespace engine;

namespace {
constexpr float kSlide = 0.25f;  // seconds
}

// ---- one player ----

void StatisticsGUIInformation::AssignData(const std::string& name, bool isWin, int scores,
                                          std::span<const UnitStatisticsInformation> units) {
    setPlayerText(*PlayerNameTxt, name);
    // One of the two texts is active after each call, so a half that is filled again needs no
    // reset.
    WinTxt->object().setActive(isWin);
    LoseTxt->object().setActive(!isWin);
    constexpr Color kWhite{1, 1, 1, 1}, kNothing{0, 0, 0, 0};
    // The images stay active and are hidden by zero alpha. Scores 0 shows neither, 1 the wall
    // alone, 2 both.
    WallScoreImg->setColor(scores > 0 ? kWhite : kNothing);
    CastleScoreImg->setColor(scores > 1 ? kWhite : kNothing);
    // Units beyond the fifth are left out. With fewer than five, the remaining cards keep what
    // they had.
    for (std::size_t i = 0; i < std::min(units.size(), kCards); ++i) {
        const UnitStatisticsInformation& unit = units[i];
        const CharacterSoldierKind& kind = unit.Kind;
        CardImgs[i]->sprite =
            ResourceManager::GetSlotSprite(kind.SoldierRace, kind.SoldierClass, IsEnemy, false, kind.SoldierSkinType);
        // The talent choice goes into the lookup, so the name shown belongs to the design with
        // these talents and not just to the race and class.
        const auto [first, second, third] = kind.TalentBranchSelectedIndices;
        const Ser_Soldier design =
            DesignHelper::GetDesignSoldierData(kind.SoldierRace, kind.SoldierClass, 1, first, second, third);
        CardNameTxts[i]->setText(std::string(DesignHelper::GetDesignLanguageSoldierName(design.SoldierNameTxtID)));
        CardEnergyTxts[i]->setText(text(unit.Cost));
        CardDeployedTxt[i]->setText(text(unit.DeployedNumber));
        CardKillTxt[i]->setText(text(unit.KillEnemyNumber));
        CardDmgBuildingTxt[i]->setText(text(unit.DMGBuilding));
        CardTotalEneryTxt[i]->setText(text(unit.TotalEnergy));
    }
}

// ---- both ----

void StatisticsGUIController::created() {
    VornGameObject::created();
    const bool isReplay = GameManagerController::Instance->kind().isReplay();
    CloseBtn->object().setActive(!isReplay);
    ReplayClosePnl->setActive(isReplay);
}

void StatisticsGUIController::AssignData(const StatisticsInformation& information) {
    // Whole seconds are split for the text: 125 gives 2m 5s.
    const int seconds = cutToInt(information.BattleDuration);
    BattleDurationTxt->setText(join("<size=18>", seconds / 60, "</size>m <size=18>", seconds % 60, "</size>s"));
    const int player = information.PlayerScore, enemy = information.EnemyScore;
    // Both comparisons are strict, so at 1 to 1 isWin is false for both halves.
    PlayerStatistics->AssignData(information.PlayerName, player > enemy, player, information.PlayerUnitStatistics);
    EnemyStatistics->AssignData(information.EnemyName, enemy > player, enemy, information.EnemyUnitStatistics);
}

void StatisticsGUIController::DisplayGUI(bool isShowCloseBtn, bool isAnim, PanelCallback callback) {
    // True does not switch the button on: a replay, where created() has hidden it, keeps it hidden
    // whatever the caller passes.
    if (!isShowCloseBtn) CloseBtn->object().setActive(false);
    object().setActive(true);
    slideTo(0, Ease::OUT_BACK, isAnim, std::move(callback));
}

void StatisticsGUIController::HideGUI(bool isAnim, PanelCallback callback) {
    // The panel's own height is just enough to lift it out of its place at 0. The object goes
    // inactive before the callback runs, so the callback finds the panel already closed. An empty
    // callback is allowed.
    slideTo(ParentPnl->rectangle()->size().y, Ease::IN_BACK, isAnim, [this, callback = std::move(callback)] {
        object().setActive(false);
        if (callback) callback();
    });
}

void StatisticsGUIController::slideTo(float y, Ease ease, bool isAnim, PanelCallback then) {
    // An earlier slide is stopped first, or two tweens would pull at the same y when the panel is
    // hidden while still coming in.
    tween::cancel(*ParentPnl);
    if (isAnim) {
        tween::moveLocalY(*ParentPnl, y, kSlide).ease(ease).then(std::move(then));
        return;
    }
    // Without animation the panel jumps, keeping x and z, and the callback runs before this call
    // returns.
    ParentPnl->setLocalPosition({ParentPnl->localPosition().x, y, ParentPnl->localPosition().z});
    if (then) then();
}

void StatisticsGUIController::OnCloseBtnTouched() {
    HideGUI(true, nullptr);
    playButtonRelease(ButtonReleaseEffectPrefab, CloseBtn->object());
}

void StatisticsGUIController::OnReplayCloseTouch() {
    // Instance is null when no replay is being played, and then the touch does nothing.
    if (ReplayBattleController* replay = ReplayBattleController::Instance) replay->ExitScene();
}

void StatisticsGUIController::ReplayBtnTouch() { ISceneLoader::open(SCENE_NAME::REPLAY); }

COMPONENT(StatisticsGUIInformation) {
    NEEDS(PlayerNameTxt, WinTxt, LoseTxt, WallScoreImg, CastleScoreImg);
    TAKES(IsEnemy);
    NEEDS(CardImgs, CardNameTxts, CardEnergyTxts, CardDeployedTxt, CardKillTxt, CardDmgBuildingTxt, CardTotalEneryTxt);
}
COMPONENT(StatisticsGUIController) {
    NEEDS(ParentPnl, BattleDurationTxt, PlayerStatistics, EnemyStatistics, CloseBtn, ReplayClosePnl);
    TAKES(ButtonReleaseEffectPrefab);
    HANDLES(OnCloseBtnTouched, OnReplayCloseTouch, ReplayBtnTouch);
}
