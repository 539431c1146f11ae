/*
 * Listens to the button presses of the whole world and picks out those below its own object.
 */
#include "services/TouchDownButtonComponentHelper.h"

#include "engine/controls/Button.h"
#include "engine/scene/ComponentTable.h"
#include "services/AudioController.h"

void TouchDownButtonComponentHelper::started() {
    world().system<engine::Input>().buttonPressed.subscribe(*this, [this](const engine::Button& button) {
        // The walk up ends at this object, or at null for a button that lies elsewhere.
        const engine::SceneObject* above = &button.object();
        while (above && above != &object()) above = above->parent();
        if (above && button.object().tag() != "NotAutoAddTouchDownComponent") AudioController::get().PlayButtonSound();
    });
}

COMPONENT(TouchDownButtonComponentHelper) {}
