#pragma once
// Fades the picture of a chosen control in.
#include "engine/controls/Image.h"
#include "services/VornGameObject.h"

class GUISeletecScallingEffect : public VornGameObject {
public:
    void created() override;

    void StartEffectLoop(engine::Vec3 oriScale, engine::Vec3 desScale, float animTime);
    void StopEffect();  // back to the scale at rest; the picture stays as clear as it is

    engine::Checked<engine::Image> DisplayImage;
    engine::Vec3 OriginScale{1, 1, 1}, DesScale{1, 1, 1};

private:
    engine::Routine display(float duration);
    engine::RoutineHandle AnimDisplayCoroutine;
};
