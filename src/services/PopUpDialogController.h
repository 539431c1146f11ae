#pragma once
// A box with a message and an OK button over everything else. It goes by itself once OK was pressed.
#include <functional>
#include <string>

#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "engine/scene/Rectangle.h"
#include "services/VornGameObject.h"

class PopUpDialogController : public VornGameObject {
public:
    using Callback = std::function<void()>;  // may be empty

    static void Open(const std::string& contentText, Callback btnOkPressCallback);

    void Initialize(const std::string& contentText, Callback btnOkPressCallback);  // in capitals
    void PrepareDialog();
    void ShowDialog(bool isAnim, Callback callback);
    void HideDialog(bool isAnim, Callback callback);
    void OnBtnOkPress();

    engine::Image* BgImg = nullptr;
    engine::Rectangle* ContentRectTransform = nullptr;
    engine::TextControl* ContentTxt = nullptr;
    float AnimDuration = 0.35f;  // seconds

private:
    float hiddenY() const { return -1.5f * ContentRectTransform->size().y; }

    Callback _BtnOkPressCallback;
    bool isLeft_ = false;
};
