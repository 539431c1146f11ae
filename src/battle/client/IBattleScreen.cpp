/*
 * Finds the running battle's screen anew at each call; without a fitting one, a silent default
 * answers.
 */
#include "battle/client/IBattleScreen.h"

#include "battle/session/GameManagerController.h"

IBattleScreen& IBattleScreen::current() {
    static IBattleScreen none;
    GameManagerController* battle = GameManagerController::Instance;
    auto* screen = battle ? dynamic_cast<IBattleScreen*>(battle->Screen_GC) : nullptr;
    return screen ? *screen : none;
}
