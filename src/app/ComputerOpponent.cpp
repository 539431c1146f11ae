#include "battle/ai/AIManager.h"
#include "battle/session/BattleScript.h"
#include "battle/session/GameManagerController.h"
#include "engine/scene/ComponentTable.h"
#include "names/GameSettings.h"

// Stands in the scene of a battle and brings the opponent where no other player comes.
class ComputerOpponent : public engine::Component {
public:
    void created() override {
        if (GAME_SETTING::GAME_MODE == GAME_MODE::OFFLINE) object().add<BattleScript>();
        if (GAME_SETTING::GAME_MODE == GAME_MODE::OFFLINE || GAME_SETTING::GAME_MODE == GAME_MODE::TUTORIAL)
            addComputerOpponent(*GameManagerController::Instance);
    }
};

COMPONENT(ComputerOpponent) {}
