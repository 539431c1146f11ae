#pragma once
// One button of the tab bar: plain while its tab is closed, pushed out with icon and title while it is open.
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "services/VornGameObject.h"

class MenuSelectTab : public VornGameObject {
public:
    void created() override;
    void Open(bool isAnim);
    void Close(bool isAnim);
    void Nod();  // something has come in

    // The badge pulses until it is stopped. A button without one does nothing.
    void ShowNotification();
    void StopNotification();

    engine::Image *BackgroundPlateImg = nullptr, *ChosenPlateImg = nullptr, *TabImg = nullptr;
    engine::SceneObject* ContentGUI = nullptr;  // icon and title
    engine::TextControl* TitleTxt = nullptr;
    engine::CanvasGroup* NotificationCanvasGroup = nullptr;

    // How it looks while open, against the plain look.
    engine::Vec3 AnimOffset{12, 0}, AnimContentOffset, AnimIconOffset{0, 10};
    engine::Vec3 AnimIconScale{1.15f, 1.15f, 1}, AnimPlateScale{1.08f, 1.08f, 1};
    float AnimTime = 0.5f, IconAnimTime = 0.3f, TextAnimTime = 0.3f;  // seconds

private:
    struct Look {
        engine::Vec3 place, contentPlace, iconPlace, iconScale, plateScale;
        float titleScale = 0;
    };
    void change(const Look& look, bool isOpen, bool isAnim);
    Look plain_;
};
