#include "battle/screen/ITutorialSteps.h"

#include "battle/session/GameManagerController.h"
#include "names/GameSettings.h"

ITutorialSteps* ITutorialSteps::current() {
    GameManagerController* battle = GameManagerController::Instance;
    bool isTutorial = battle && GAME_SETTING::GAME_MODE == GAME_MODE::TUTORIAL;
    return isTutorial ? dynamic_cast<ITutorialSteps*>(battle->Tutorial_GC) : nullptr;
}
