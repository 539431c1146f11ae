#include "battle/ai/AIManager.h"
#include "battle/core/BattleScript.h"
#include "battle/core/GameManagerController.h"
#include "engine/ComponentTable.h"
#include "foundation/GameSettings.h"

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
