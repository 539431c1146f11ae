#pragma once
// What the player sees while the game finds out whether it can go on: one moment, no connection, or too old a version.
#include "engine/controls/Button.h"
#include "engine/controls/TextControl.h"
#include "menu/shell/FreeBaseDialog.h"

class VertifyDialog : public FreeBaseDialog {
public:
    void ShowDialog(Action callback, bool isAnim) override;
    void HideDialog(Action callback, bool isAnim) override;
    // Calls back as soon as it stands, which may be now.
    void ShowRefreshDialog(Action callback, bool isAnim);

    engine::SceneObject* Look = nullptr;  // its plate; nobody sees anything of it, unless it takes long
};

// Opens over the one above, which goes on waiting below it.
class FrontDialog : public FreeBaseDialog {
public:
    void ShowDialog(Action callback, bool isAnim) override;
    void HideDialog(Action callback, bool isAnim) override;
};

class LostConnectionDialog : public FrontDialog {
public:
    void OnRetryBtnTouch();
};

class VersionUpdateDialog : public FrontDialog {
public:
    void ShowDialog(Action callback, bool isAnim) override;
    void OnUpdateBtnTouch();
    engine::TextControl *ConnectTxt = nullptr, *PlaceTxt = nullptr;  // where the new one is
    engine::Button* UpdateBtn = nullptr;
};
