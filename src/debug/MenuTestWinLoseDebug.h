#pragma once
// Stands for the experience of a battle without playing one, and makes a new player of this one.
#include "engine/base/Files.h"
#include "engine/controls/TextControl.h"
#include "engine/controls/Toggle.h"
#include "services/VornGameObject.h"

class MenuTestWinLoseDebug : public VornGameObject {
public:
    void OnWinFullScoresBtnTouch();
    void OnLoseBtnTouch();
    void OnDeleteDataTouch() { ReturnToBegin(); }

    void CompleteABattle(bool isWin, int scores);
    void ReturnToBegin();
    // Deletes every file below a folder, but for what is `kept` in it. The folders stay, and so does all that a link
    // points to.
    static void EmptyFoldier(const engine::files::Path& folder, const engine::files::Path& kept = {});

    engine::TextControl *WinTxt = nullptr, *LoseTxt = nullptr;
    engine::Toggle* IsHasLoseScore = nullptr;  // a lost battle has at least brought down the wall
    int WinNumber = 0, LoseNumber = 0;

private:
    void showNumbers();
};
