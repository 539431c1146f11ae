#pragma once
// What the views of a battle ask of the screen over it: cards, bars, clock, banners, versus and end screen. The hub of
// the battle screen (GUIController) implements it and finds the panel of the side that is meant.
//
// An IBattleScreen itself is the screen of a battle that shows none: it does nothing and calls back at once. No view
// asks the screen for data; what is known of a side stands in its BattleSide.
#include <functional>
#include <string>
#include <string_view>

#include "battle/result/BattleResult.h"
#include "names/CharacterSoldierKind.h"
#include "services/ISceneLoader.h"

class ClientTeamSoldier;

class IBattleScreen : public IBattleScreenBase {
public:
    using Callback = std::function<void()>;

    // That of the current battle; one that shows nothing where there is none.
    static IBattleScreen& current();

    void Initialize() override {}
    void ShowDisconnected(bool /*isWin*/, Callback onOK) override { onOK(); }
    void ShowEnemySticker(const Sticker&) override {}
    void LoadingScene(std::string_view name) override { ISceneLoader::open(name); }

    // ---- names, clock, titans ----
    virtual void SetPlayerNameTxt(const std::string& /*name*/) {}
    virtual void SetPlayerTrophyTxt(int /*trophy*/) {}
    virtual void SetEnemyNameTxt(const std::string& /*name*/) {}
    virtual void SetEnemyTrophyTxt(int /*trophy*/) {}
    virtual void UpdateBattleTime(const std::string& /*time*/) {}  // "05:09"
    virtual void DisplayNextTitanTime(bool /*isDisplay*/) {}
    virtual void UpdateNexTitanTime(const std::string& /*time*/) {}
    virtual void ShowWarningTitanAppearance() {}
    virtual void StopWarningTitanAppearance(bool /*isAnim*/) {}

    // ---- the two sides: index 0 is home, 1 the enemy ----
    virtual void InitializeGUIStamina(const std::string& /*clientID*/, int /*index*/) {}
    virtual void UpdateGUIStamina(const std::string& /*clientID*/, float /*currentStamina*/, float /*maxStamina*/,
                                  float /*updateTime*/) {}
    virtual void InitializeSlots(const std::string& /*clientID*/, int /*index*/) {}
    // Once for each card of the deck, in its order.
    virtual void createSlots(const std::string& /*clientID*/, const CharacterSoldierKind& /*card*/, int /*level*/,
                             int /*cost*/, bool /*isEnemy*/) {}
    virtual void UpdateSlots(float /*updateTime*/, const std::string& /*clientID*/, float /*currentStamina*/) {}
    virtual void UpgradeSlots(const std::string& /*clientID*/, int /*level*/) {}
    virtual void ShowHiddenCard(const std::string& /*clientID*/, SOLDIER_RACE, SOLDIER_CLASS) {}
    virtual void ResetSlots(const std::string& /*clientID*/) {}
    virtual void InitializeUpgradeGUI(const std::string& /*clientID*/) {}
    // Seconds and stamina until the next kingdom level; whether the wait is over, and whether the stamina covers it.
    virtual void UpdateUpgradeGUI(const std::string& /*clientID*/, float /*cooldownTime*/, float /*energyNextUpgrade*/,
                                  int /*level*/, bool /*isReadyUpgrade*/, bool /*isEnoughEnergy*/) {}
    virtual void SetRunningUpgradeGUI(const std::string& /*clientID*/, bool /*isRunning*/) {}
    virtual void ShowLevelUpEffect(const std::string& /*clientID*/, int /*level*/) {}

    // ---- start and end ----
    virtual void SetStartBattleHomeName(const std::string& /*name*/) {}
    virtual void SetStartBattleVisitorName(const std::string& /*name*/) {}
    virtual void SetStartBattleHomeSlogan(const std::string& /*slogan*/) {}
    virtual void SetStartBattleVisitorSlogan(const std::string& /*slogan*/) {}
    // The versus screen lasts BattlePace::kVersusSeconds; the battle begins then, whatever the screen does.
    virtual void PlayStartBattleAnim(Callback onGone) { onGone(); }
    virtual void PlayStartBattleForTutorialAnim(Callback onGone) { onGone(); }
    virtual void SetStarPanelNames(const std::string& /*home*/, const std::string& /*enemy*/) {}
    // A building fell, the castle or the wall; isHome: the star is for the own side.
    virtual void PlayGettingStarEffect(bool /*isHome*/, bool /*isMainPillar*/) {}
    virtual void AssignStatisticData(const StatisticsInformation&) {}
    virtual void InitializeGUIEndBattle(bool /*isWin*/, int /*numberStar*/, const BattleBonus&) {}
    virtual void PlayEndBattleAnim() {}

    // ---- deployment input ----
    // A team that the player has dropped and that waits outside its army for the host's answer; it is handed over.
    // Null when there is none with that id.
    virtual ClientTeamSoldier* PullPendingClientTeam(int /*pendingID*/) { return nullptr; }
};
