/*
 * Yields null without a battle, outside a lesson, or for a tutorial of another type.
 */
#include "battle/screen/ITutorialSteps.h"

#include "battle/session/GameManagerController.h"

ITutorialSteps* ITutorialSteps::current() {
    GameManagerController* battle = GameManagerController::Instance;
    return battle && battle->kind().isLesson() ? dynamic_cast<ITutorialSteps*>(battle->Tutorial_GC) : nullptr;
}
