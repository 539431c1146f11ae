#include "services/TouchDownButtonComponentHelper.h"

#include "engine/controls/Button.h"
#include "engine/scene/ComponentTable.h"
#include "services/AudioController.h"

void TouchDownButtonComponentHelper::started() {
    for (engine::Button* button : object().findAll<engine::Button>())
        if (button->object().tag() != "NotAutoAddTouchDownComponent")
            button->pressed.subscribe(*this, [] { AudioController::get().PlayButtonSound(); });
}

COMPONENT(TouchDownButtonComponentHelper) {}
