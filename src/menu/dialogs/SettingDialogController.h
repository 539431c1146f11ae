#pragma once
// Sound and music, the maker's pages, and the thanks that pass by.
#include "engine/controls/Toggle.h"
#include "engine/templates/Template.h"
#include "menu/dialogs/CreditAutoScroller.h"
#include "menu/shell/IDialogGUIPanel.h"

class SettingDialogController : public IDialogGUIPanel {
public:
    void Initialize() override;
    void PrepareShowDialog() override;
    void HideDialog(Action callback, bool isAnim) override;

    void OnBtnCloseBtnTouch();
    void OnSoundToggleChangeValue();
    void OnMusicToggleChangeValue();
    void OnFollowUsBtnTouch();
    void OnFanPageBtnTouch();

    engine::Toggle *SoundToggle = nullptr, *MusicToggle = nullptr;
    CreditAutoScroller* AutoScrollContent = nullptr;
    engine::SceneObject* CreditsSpecialThankContent = nullptr;
    engine::SceneObject *FollowUsBtn = nullptr, *FanPageBtn = nullptr;  // hidden without an address
    engine::Checked<const engine::Template> CreditSpecialThankTextPrefab;

private:
    void click();
    bool _InLoadDataPhase = false;  // the switches take their places, without a sound
};
