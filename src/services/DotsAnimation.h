#pragma once
// Lets a text wait: one dot more every moment, after the last one none again.
#include "engine/controls/TextControl.h"
#include "services/VornGameObject.h"

class DotsAnimation : public VornGameObject {
public:
    void started() override;
    void activated(bool isActive) override;  // its routine has ended with the last time it was seen
    void StartAnim();
    void StopAnim() { running_.stop(); }  // the text keeps what it shows

    float Time = 0.2f;  // seconds from step to step
    int MaxDots = 4;    // steps of a round, so one dot less
    std::string PreDefineText;
    bool AutoStart = false;

private:
    engine::Routine animate();

    engine::RoutineHandle running_;
    int dots_ = 0;
};
