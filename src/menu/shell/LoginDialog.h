#pragma once
// The account dialog. A new player enters his name and chooses how to sign in; a guest links an account, so that his
// kingdom outlives this device.
#include "engine/controls/Button.h"
#include "engine/controls/InputField.h"
#include "engine/controls/TextControl.h"
#include "menu/shell/FreeBaseDialog.h"

class LoginDialog : public FreeBaseDialog, public ITakes<LoginArguments> {
public:
    void Initialize() override;
    void AssignData(const LoginArguments& arguments) override;
    void ShowDialog(Action callback, bool isAnim) override;
    void HideDialog(Action callback, bool isAnim) override;

    void OnGuestLoginTouch();
    void OnGoogleLoginTouch();
    void OnFBLoginTouch();
    void OnCloseTouch();

    engine::InputField* NameInputTxt = nullptr;
    engine::TextControl *TitleTxt = nullptr, *NameTxt = nullptr, *GuestTxt = nullptr;
    engine::SceneObject *NamePnl = nullptr, *AccountsPnl = nullptr, *GuestPnl = nullptr;
    engine::Button *GooglePlayBtn = nullptr, *SocialBtn = nullptr, *AnonymousBtn = nullptr;

private:
    void logIn(AUTHENTICATION_METHOD method);  // at the platform, unless that is done, and then here
    void signIn(AUTHENTICATION_METHOD method);
    void SignInCallback(bool isSuccess, AUTHENTICATION_METHOD method);
    void SignInCallbackWithNeedCredential(bool isSuccess, AUTHENTICATION_METHOD method);
    void LinkCredentialCallback(bool isSuccess, AUTHENTICATION_METHOD method);
    void ApplyPlayerName();
    void hideAndRestart();
    void setElsewhere(bool isElsewhere);

    bool _IsLinkCredential = false, isFocusInput_ = false;
    int visits_ = 0;  // to somebody who vouches for the player; closing the dialog ends the last one
};
