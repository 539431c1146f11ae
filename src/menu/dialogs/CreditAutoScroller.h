#pragma once
// Lines that rise through a window by themselves, fade in below and out above, and begin again.
#include <vector>

#include "engine/controls/TextControl.h"
#include "services/VornGameObject.h"

class CreditAutoScroller : public VornGameObject {
public:
    void Initialize();  // when all its lines are there
    void Reset();       // below the window
    void StartAnim();
    void StopAnim() { rising_.stop(); }

    engine::SceneObject* Content = nullptr;
    float Speed = 10;  // logical pixels a second

private:
    engine::Routine UpdateScrollCoroutine();
    void UpdateTextColor(engine::TextControl& line, engine::Rect window) const;
    std::vector<engine::TextControl*> _TextChilds;
    engine::RoutineHandle rising_;
};
