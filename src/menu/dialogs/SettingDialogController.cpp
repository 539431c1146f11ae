/*
 * Keeps the sound and music switches in step with the player's data and runs the scrolling thanks
 * while the dialog is open. Initialize spawns the credit lines and sets the switches from the
 * saved values; later each switch writes its value back and saves at once.
 */
#include "menu/dialogs/SettingDialogController.h"

#include <utility>

#include "design/DesignHelper.h"
#include "engine/scene/Browser.h"
#include "engine/scene/ComponentTable.h"
#include "profile/PlayerData.h"
#include "services/AudioController.h"
#include "services/ChangingSettings.h"

using namespace engine;

void SettingDialogController::Initialize() {
    IDialogGUIPanel::Initialize();
    for (const std::string& line : DesignHelper::GetDesignAllCreditSpecialThank())
        CreditSpecialThankTextPrefab->spawn(CreditsSpecialThankContent).component<TextControl>()->setText(line);
    // Comes after the loop, so that the scroller starts with all the lines in place.
    AutoScrollContent->Initialize();
    const SavedPlayerData& player = PlayerData::Instance->PlayerDataFile;
    // Setting a switch from code may call its change handler. The flag silences only the click;
    // the handler would write back the value just read, which changes nothing.
    _InLoadDataPhase = true;
    SoundToggle->setOn(!player.IsSoundMute);
    MusicToggle->setOn(!player.IsMusicMute);
    _InLoadDataPhase = false;
    FollowUsBtn->setActive(!GAME_SETTING::MAKER_LINK->empty());
    FanPageBtn->setActive(!GAME_SETTING::FACEBOOK_LINK->empty());
}

void SettingDialogController::PrepareShowDialog() {
    // Reset goes before StartAnim, so an opening doesn't go on from where the last one stopped.
    AutoScrollContent->Reset();
    AutoScrollContent->StartAnim();
}

void SettingDialogController::HideDialog(Action callback, bool isAnim) {
    AutoScrollContent->StopAnim();
    IDialogGUIPanel::HideDialog(std::move(callback), isAnim);
}

void SettingDialogController::click() {
    if (!_InLoadDataPhase) AudioController::get().PlayButtonSound();
}

void SettingDialogController::OnSoundToggleChangeValue() {
    // The click is asked for before the new value is stored, while the old mute setting still
    // stands.
    click();
    PlayerData::Instance->PlayerDataFile.IsSoundMute = !SoundToggle->isOn();
    PlayerData::Instance->SavePlayerFileData();
}

// Unlike the sound switch, this one also sets the volume, so that music already playing follows at
// once. The switch says "on" and the data says "mute", hence the negation.
void SettingDialogController::OnMusicToggleChangeValue() {
    click();
    const bool isMute = !MusicToggle->isOn();
    PlayerData::Instance->PlayerDataFile.IsMusicMute = isMute;
    PlayerData::Instance->SavePlayerFileData();
    AudioController::get().ChangeMusicVolume(isMute ? 0 : AudioController::MUSIC_VOLUME);
}

void SettingDialogController::OnBtnCloseBtnTouch() { menuScreen().HideDialog(true); }
void SettingDialogController::OnFollowUsBtnTouch() { world().part<Browser>().open(GAME_SETTING::MAKER_LINK); }
void SettingDialogController::OnFanPageBtnTouch() { world().part<Browser>().open(GAME_SETTING::FACEBOOK_LINK); }

COMPONENT(SettingDialogController) {
    EXTENDS(IDialogGUIPanel);
    NEEDS(SoundToggle, MusicToggle, AutoScrollContent, CreditsSpecialThankContent, FollowUsBtn, FanPageBtn);
    TAKES(CreditSpecialThankTextPrefab);
    HANDLES(OnBtnCloseBtnTouch, OnSoundToggleChangeValue, OnMusicToggleChangeValue, OnFollowUsBtnTouch,
            OnFanPageBtnTouch);
}
