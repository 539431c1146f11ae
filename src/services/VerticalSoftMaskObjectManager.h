#pragma once
// Stands on a vertical list and lets it fade out at an edge of its window while it goes on beyond that.
#include "services/VornGameObject.h"

class VerticalSoftMaskObjectManager : public VornGameObject {
public:
    void update(float) override;

    float Softness = 36;  // pixels
};
