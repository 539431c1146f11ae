#pragma once
// Root of the scene "Menu": its start, and every way out of it.
#include "menu/shell/MenuGUIController.h"

class MenuController : public VornGameObject, public IMenuScene {
public:
    void created() override;
    void started() override;
    void destroyed() override;

    IMenuScreen* screen() override { return MenuGUI; }

    void StartFindingMatchProcessing() override;
    void ConnectToServer() override {}
    void CancelFindingMatch() override {}
    void PlayOfflineMode() override;
    void PlayPreviousVideo(int replayIndex) override;

    void VertifyFirebaseProcessing() override {}
    void DoneShowLevelUpProcess(const CharacterSoldierKind& kind) override;
    bool CheckEnoughStaminaForBattle() const override;
    void StopDailyCountdown() override {}
    void StartDailyCountdown() override {}

    MenuGUIController* MenuGUI = nullptr;

private:
    void UpdatePlayerSceneData();  // the deck that the next battle is fought with
    void OnMatchFound();

    bool isLeaving_ = false;
};
