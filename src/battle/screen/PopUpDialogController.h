#pragma once
// A box with a message and an OK button over the battle. It goes by itself once OK was pressed.
#include "battle/screen/ScreenPanels.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "engine/scene/Rectangle.h"
#include "services/VornGameObject.h"

class PopUpDialogController : public VornGameObject, public IPopUpDialog {
public:
    void Initialize(const std::string& contentText, PanelCallback btnOkPressCallback) override;  // in capitals
    void PrepareDialog() override;
    void ShowDialog(bool isAnim, PanelCallback callback) override;
    void HideDialog(bool isAnim, PanelCallback callback);
    void OnBtnOkPress();

    engine::Image* BgImg = nullptr;
    engine::Rectangle* ContentRectTransform = nullptr;
    engine::TextControl* ContentTxt = nullptr;
    float AnimDuration = 0.35f;  // seconds

private:
    float hiddenY() const { return -1.5f * ContentRectTransform->size().y; }

    PanelCallback _BtnOkPressCallback;
    bool isLeft_ = false;
};
