#pragma once
// A unit in its finest skin for everybody who finds the word on the fan page.
#include "engine/controls/Button.h"
#include "engine/controls/Image.h"
#include "engine/controls/InputField.h"
#include "engine/controls/TextControl.h"
#include "engine/pictures/Particles.h"
#include "engine/templates/Template.h"
#include "menu/shell/IDialogGUIPanel.h"

class UltimateThankYouDialogController : public IDialogGUIPanel {
public:
    void Initialize() override;
    void PrepareShowDialog() override;
    void ShowDialog(Action callback, bool isAnim) override;
    void HideDialog(Action callback, bool isAnim) override;

    void OnBtnCloseTouch();
    void OnRewardDialogTouch();  // the card goes to the others
    void OnJoinBtnTouch();
    void OnInputFieldValueChange();
    void OnInputFieldEndEdit();

    engine::TextControl* NameTxt = nullptr;
    engine::InputField* InputTxt = nullptr;
    engine::SceneObject *FireworkGroup = nullptr, *ReviewController = nullptr;  // the second holds the clip
    engine::ParticleSystem* LightColumnEffect = nullptr;
    engine::SceneObject* RewardDialog = nullptr;  // waits below the screen for the word
    engine::Image* RewardSlotImg = nullptr;
    engine::Button* JoinBtn = nullptr;
    engine::Checked<const engine::Template> FireworkEffectPrefab, ButtonReleaseEffectPrefab;

private:
    static bool CheckCode(const std::string& inputCode);
    engine::Routine UpdateFirework();

    std::vector<engine::Checked<engine::ParticleSystem>> _FirewordEffects;
    engine::RoutineHandle _FirewordCoroutine;
};
