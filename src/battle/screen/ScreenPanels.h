#pragma once
// The larger panels of the battle screen, as the hub (GUIController) sees them. It takes each from its layout by the
// name of its field and does without those that are not there.
#include <functional>
#include <string>

#include "battle/client/IBattleScreen.h"

using PanelCallback = std::function<void()>;  // may be empty

// GUIController::StartBattleGUI: both players' names before the battle.
class IStartBattleGUI {
public:
    virtual ~IStartBattleGUI() = default;
    virtual void Initialize(const std::string& homeName, const std::string& visitorName) = 0;
    virtual void SetHomeName(const std::string& name) = 0;
    virtual void SetVisitorName(const std::string& name) = 0;
    virtual void SetHomeSlogan(const std::string& slogan) = 0;
    virtual void SetVisitorSlogan(const std::string& slogan) = 0;
    virtual void PlayStartBattleAnim(PanelCallback onGone) = 0;
    virtual void PlayStartBattleForTutorialAnim(PanelCallback onGone) = 0;  // at once
};

// GUIController::StarController: a star for each building of the other side that fell.
class IStarController {
public:
    virtual ~IStarController() = default;
    virtual void Reset() = 0;
    virtual void SetHomePlayerName(const std::string& name) = 0;
    virtual void SetEnemyPlayerName(const std::string& name) = 0;
    virtual void PlayHomeGettingStarAnim(bool isMain) = 0;  // isMain: the castle
    virtual void PlayVisitorGettingStarAnim(bool isMain) = 0;
    virtual void FadeOutGUIWhenEndBattle(float time) = 0;
};

// GUIController::EndBattleGUIController: result and rewards.
class IEndBattleGUI {
public:
    virtual ~IEndBattleGUI() = default;
    virtual void Initialize(bool isWin, int numberStar, const BattleBonus& bonus) = 0;
    virtual void PlayAnimEndBattle() = 0;
};

// GUIController::StatisticsGUI_GC: what each card did in the battle.
class IStatisticsGUI {
public:
    virtual ~IStatisticsGUI() = default;
    virtual void AssignData(const StatisticsInformation& information) = 0;
    virtual void DisplayGUI(bool isShowCloseBtn, bool isAnim, PanelCallback callback) = 0;
    virtual void HideGUI(bool isAnim, PanelCallback callback) = 0;
};

// GUIController::StickerGUI_GC: the picker and both speech bubbles.
class IStickerGUI {
public:
    virtual ~IStickerGUI() = default;
    virtual void Initialize() = 0;
    virtual bool IsDisplay() const = 0;  // the picker is open
    virtual void ShowStickerGroup(bool isAnim) = 0;
    virtual void HideStickerGroup(bool isAnim) = 0;
    virtual void DisplayStickerDisplay(bool isPlayer, const Sticker& sticker) = 0;
};
