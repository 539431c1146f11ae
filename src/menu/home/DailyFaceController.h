#pragma once
// The daily tournament has two faces: one that presents it, and one for who has joined. Both count down to its next
// opening or end: it is open from Monday to Friday, UTC.
#include "engine/controls/TextControl.h"
#include "menu/shell/SlideMotion.h"
#include "services/VornGameObject.h"

class DailyFaceController : public VornGameObject {
public:
    virtual void Initialize();
    virtual void Show(bool isAnim, Action callback);
    void Hide(bool isAnim, Action callback);
    void ProcessTimeOfEvent();  // counts down anew

    engine::TextControl *TimeTitleTxt = nullptr, *TimeProcessTxt = nullptr;

protected:
    virtual void ShowOpen(bool /*isOpen*/) {}  // every second

private:
    bool isOpenToday() const;
    engine::Routine countDown();

    SlideMotion motion_;
    engine::RoutineHandle counting_;
    float restY_ = 0;
};

using DailyActiveController = DailyFaceController;
