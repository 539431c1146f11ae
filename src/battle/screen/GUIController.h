#pragma once
// The battle screen's one entry point. Whoever wants something of it names the side by its client id, and the hub hands
// it to that side's panel; a side that no panel shows changes nothing.
#include <array>

#include "battle/screen/GUISlotManager.h"
#include "battle/screen/GUIStamina.h"
#include "battle/screen/ScreenPanels.h"

class GUIUpgrade;
class LevelUpGUI;
class TitanAppearanceWarningGUI;

class GUIController : public VornGameObject, public IBattleScreen {
public:
    static inline engine::Singleton<GUIController> Instance;

    void created() override;
    void Initialize() override;
    void ShowDisconnected(bool isWin, Callback onOK) override;
    void showPopUpDialog(const std::string& text, Callback btnOkPress);

    // ---- names, clock, titans ----
    void SetPlayerNameTxt(const std::string& name) override;
    void SetPlayerTrophyTxt(int trophy) override;
    void SetEnemyNameTxt(const std::string& name) override;
    void SetEnemyTrophyTxt(int trophy) override;
    void UpdateBattleTime(const std::string& time) override { BattleTimeTxt->setText(time); }
    void DisplayNextTitanTime(bool isDisplay) override { NextTitanPnl->setActive(isDisplay); }
    void UpdateNexTitanTime(const std::string& time) override { NextTitanTimeTxt->setText(time); }
    void ShowWarningTitanAppearance() override;
    void StopWarningTitanAppearance(bool isAnim) override;

    // ---- the two sides: index 0 is home, 1 the enemy ----
    void InitializeGUIStamina(const std::string& clientID, int index) override;
    void UpdateGUIStamina(const std::string& clientID, float currentStamina, float maxStamina,
                          float updateTime) override;
    void DisplayConsumedAreaGUIStamina(const std::string& clientID, float consumedEnergy);
    void HideConsumedAreaGUIStamina(const std::string& clientID);
    void ShowMissingStamina(float neededEnergy);  // of the player, for a card that he cannot pay
    void InitializeSlots(const std::string& clientID, int index) override;
    void createSlots(const std::string& clientID, const CharacterSoldierKind& card, int level, int cost,
                     bool isEnemy) override;
    void UpdateSlots(float updateTime, const std::string& clientID, float currentStamina) override;
    void UpgradeSlots(const std::string& clientID, int level) override;
    void ShowHiddenCard(const std::string& clientID, SOLDIER_RACE race, SOLDIER_CLASS soldierClass) override;
    void ResetSlots(const std::string& clientID) override;
    void UpdateUpgradeGUI(const std::string& clientID, float cooldownTime, float energyNextUpgrade, int level,
                          bool isReadyUpgrade, bool isEnoughEnergy) override;
    void SetRunningUpgradeGUI(const std::string& clientID, bool isRunning) override;
    void ShowLevelUpEffect(const std::string& clientID, int level) override;
    void SetFlagSkeletonsAlpha(float alpha);
    void SetFlagSkeletonsActive(bool active);
    void OnUpgradeBtnPress();

    // ---- start and end ----
    void InitializeStartBattleAnim();
    void InitializeGUIStars();
    void SetStartBattleHomeName(const std::string& name) override;
    void SetStartBattleVisitorName(const std::string& name) override;
    void SetStartBattleHomeSlogan(const std::string& slogan) override;
    void SetStartBattleVisitorSlogan(const std::string& slogan) override;
    void PlayStartBattleAnim(Callback onGone) override;
    void PlayStartBattleForTutorialAnim(Callback onGone) override;
    void SetStarPanelNames(const std::string& home, const std::string& enemy) override;
    void PlayGettingStarEffect(bool isHome, bool isMainPillar) override;
    void AssignStatisticData(const StatisticsInformation& information) override;
    void DisplayStatisticGUI(bool isShowCloseBtn, bool isDisplay, bool isAnim, Callback callback);
    void DisplayStatisticGUI(bool isDisplay, bool isAnim, Callback callback) {
        DisplayStatisticGUI(true, isDisplay, isAnim, std::move(callback));
    }
    void InitializeGUIEndBattle(bool isWin, int numberStar, const BattleBonus& bonus) override;
    void PlayEndBattleAnim() override;

    // ---- stickers ----
    void OnStickerChatTouch();
    void ShowPlayerSticker(const Sticker& sticker);  // also on the other device
    void ShowEnemySticker(const Sticker& sticker) override;

    // ---- tutorial ----
    void DisplayHighlightCardTutorial(bool isDisplay);
    void InitTutHandOriginPositionClass(SOLDIER_CLASS tutSoldierClass);  // the hand begins on that card
    void DisplayTutHandAnimation(bool isDisplay);                        // drags that card to its mark, again and again
    void ShowUpgradeTutHandAnim(bool isDisplay);                         // taps on the upgrade button

    ClientTeamSoldier* PullPendingClientTeam(int pendingID) override;

    std::array<GUIStamina*, 2> GUIStaminaElements{};
    std::array<GUISlotManager*, 2> EquippedSlots{};
    engine::CanvasGroup* GameplayGUI = nullptr;  // all that goes when the battle ends
    GUIUpgrade* UpgradeGUI = nullptr;
    LevelUpGUI *PlayerLevelUpGUI = nullptr, *EnemyLevelUpGUI = nullptr;
    TitanAppearanceWarningGUI* TitanWarningGUI = nullptr;
    engine::TextControl *BattleTimeTxt = nullptr, *NextTitanTimeTxt = nullptr;
    engine::SceneObject* NextTitanPnl = nullptr;
    engine::TextControl *PlayerName = nullptr, *PlayerTrophyTxt = nullptr;
    engine::TextControl *EnemyNameTxt = nullptr, *EnemyTrophyTxt = nullptr;
    engine::Image* TutHand = nullptr;
    engine::SceneObject* StickerChatBtn = nullptr;
    // A 4:3 display shows these smaller: each player's panel with his stars, and his plate on the versus screen.
    std::array<engine::SceneObject*, 2> PlayerPanel{}, EnemyPanel{};
    engine::SceneObject *StartHomeSlide = nullptr, *StartEnemySlide = nullptr;

    IStartBattleGUI* StartBattleGUI = nullptr;
    IStarController* StarController = nullptr;
    IEndBattleGUI* EndBattleGUIController = nullptr;
    IStatisticsGUI* StatisticsGUI_GC = nullptr;
    IStickerGUI* StickerGUI_GC = nullptr;

private:
    GUISlotManager* row(const std::string& clientID) const;  // null when none shows that side
    GUIStaminaType2* previewBar(const std::string& clientID) const;
    engine::Routine dragTutHand(engine::Vec2 from, engine::Vec2 to);
    engine::Vec2 TutHandOriginPosition;
    engine::RoutineHandle tutHand_;
};
