#pragma once
// The end of a battle: title, stars, rewards, and the way back to the menu. It only shows the numbers; the profile has
// them already. Both buttons are dead until all is counted, and OK counts once.
#include "battle/screen/ScreenPanels.h"
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "engine/pictures/Particles.h"
#include "engine/templates/Template.h"
#include "services/VornGameObject.h"

class EndBattleAnimation;

class GUIEndBattle : public VornGameObject, public IEndBattleGUI {
public:
    void Initialize(bool isWin, int numberStar, const BattleBonus& bonus) override;  // shows nothing yet
    void PlayAnimEndBattle() override;
    void OnEndAnimationAppearance();  // the title has appeared

    void OnBtnStatisticsPress();
    void OnBtnOkPress();

    engine::Image *PanelImage = nullptr, *FirstStartCore = nullptr, *MainStartCore = nullptr;
    engine::ParticleSystem *FirstStartEff = nullptr, *MainStartEff = nullptr;
    engine::CanvasGroup *StarPanel = nullptr, *TrophyPanel = nullptr, *BtnPanel = nullptr;
    engine::TextControl *TrophyTxt = nullptr, *TrophyExtraTxt = nullptr, *MoneyTxt = nullptr, *TalentStoneTxt = nullptr,
                        *FourLeafTxt = nullptr;
    engine::SceneObject *StatisticsBtn = nullptr, *OkBtn = nullptr, *EndAnimParent = nullptr;
    engine::CanvasGroup *StatueLeftImg = nullptr, *StatueRightImg = nullptr;
    engine::ParticleSystem *StatueLightLeftEff = nullptr, *StatueLightRightEff = nullptr, *WinHighlightEff = nullptr;
    engine::Checked<const engine::Template> WinSpinePrefab, LoseSpinePrefab, ButtonReleaseEffectPrefab;

private:
    void PrepareGUI();
    engine::Routine PlayAnimationGUIAppearance();
    engine::Routine CountingScoreAnimate();
    void finish();

    EndBattleAnimation* _EndAnimation = nullptr;
    int _NumberStar = 0;  // won by this player
    BattleBonus bonus_;
    bool _IsLocked = true, _IsWin = false;
};
