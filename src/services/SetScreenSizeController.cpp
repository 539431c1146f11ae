/*
 * Works out once, at the start, which share of the display's width an old Android device paints.
 */
#include "services/SetScreenSizeController.h"

#include "engine/scene/ComponentTable.h"
#include "engine/scene/Screen.h"
#include "services/DeviceUtil.h"

void SetScreenSizeController::started() {
    const int version = VornUtil::GetAndroidSdkVersion();
    if (version <= 0 || version >= ANDROID_VERSION_CODE_7_0) return;
    const engine::Vec2 display = engine::screen().pixels();
    const float width = version <= ANDROID_VERSION_CODE_LIMIT ? display.x * ANDROID_LOWER_DEVICE_PERCENTAGE
                                                              : std::min<float>(display.x, STANDARD_DEVICE_WIDTH);
    // On level 22 a display 1920 wide gets 1334 / 1920, about 0.69; one narrower than 1334 gets 1.
    engine::device().paintedPart = width / display.x;
}

COMPONENT(SetScreenSizeController) {}
