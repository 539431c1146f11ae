#include "battle/ai/AIManager.h"
#include "battle/session/BattleScript.h"
#include "battle/session/GameManagerController.h"
#include "engine/scene/ComponentTable.h"

// Stands in the scene of a battle and brings the opponent where no other player comes.
class ComputerOpponent : public engine::Component {
public:
    void created() override {
        GameManagerController& battle = *GameManagerController::Instance;
        if (!battle.kind().isAgainstComputer()) return;
        if (!battle.kind().isLesson()) object().add<BattleScript>();
        addComputerOpponent(battle);
    }
};

COMPONENT(ComputerOpponent) {}
