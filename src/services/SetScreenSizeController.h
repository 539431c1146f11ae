#pragma once
// Lets old phones paint fewer pixels: four fifths of the display's width up to the Android API level 21, and no more
// than a standard display's on 22 and 23. Stands in the first scene.
#include "services/VornGameObject.h"

class SetScreenSizeController : public VornGameObject {
public:
    static constexpr int STANDARD_DEVICE_WIDTH = 1334;
    static constexpr float ANDROID_LOWER_DEVICE_PERCENTAGE = 0.8f;
    static constexpr int ANDROID_VERSION_CODE_LIMIT = 21, ANDROID_VERSION_CODE_7_0 = 24;

    void started() override;
};
