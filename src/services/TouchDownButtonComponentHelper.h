#pragma once
// Gives every button of a screen its press sound, as soon as the finger goes down. One that is switched off stays
// silent, as does one with the tag NotAutoAddTouchDownComponent, which has a sound of its own.
#include "services/VornGameObject.h"

class TouchDownButtonComponentHelper : public VornGameObject {
public:
    void started() override;
};
