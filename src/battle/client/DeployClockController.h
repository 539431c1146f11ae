#pragma once
// The ring under a team that is about to drop in: it fills up in the colour of its side and pulses while it runs.
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "services/VornGameObject.h"

class DeployClockController : public VornGameObject {
public:
    void Initialize(bool isHome);
    void Display(float popIn);                  // pops in within so many seconds
    void Hide(bool isAnimated);                 // and is destroyed
    void SetDeployClockProcess(float percent);  // 0 to 1

    engine::CanvasGroup* CanvasGroup_CG = nullptr;
    engine::Image *ClockCoreBlueImg = nullptr, *ClockCoreRedImg = nullptr;

private:
    engine::Vec3 scaled(float factor) const { return {size_.x * factor, size_.y * factor, size_.z}; }

    engine::Image* ClockCoreImg = nullptr;  // the one of its side
    engine::Vec3 size_;                     // the scale it rests at; reads the same on the mirrored field
    bool isPulsing_ = false;
};
