#pragma once
// The computer's side of a battle. Joins as a second kingdom beside the host model, lets its AI think once a frame,
// after the battle, and carries out what it decides.
#include <map>
#include <string>
#include <utility>

#include "battle/session/BattleInterfaces.h"
#include "design/Records.h"
#include "names/CharacterSoldierKind.h"
#include "services/VornGameObject.h"

class GameManagerController;
class RivurazeAI;
class ServerKingdom;
namespace engine {
class TextControl;
}

// Adds the opponent of an offline or tutorial battle to its scene, before the battle starts.
void addComputerOpponent(GameManagerController& battle);

class AIManager : public VornGameObject, public IComputerOpponent {
public:
    static inline engine::Singleton<AIManager> Instance;
    static inline const std::string ClientID = "10";

    void created() override;
    void started() override;
    void update(float updateTime) override;
    void OnPlayerDeplayUnit(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) override;

    // Its actions. False when the stamina does not suffice; nothing has happened then.
    bool DeployArmy(const CharacterSoldierKind& card, engine::Vec2 place);
    bool Upgrade();
    void UpgradeAtAnyPrice();

    // Without talents, which this side has none of.
    const Ser_Soldier& GetSoldierDesign(const CharacterSoldierKind& card, int level);

    RivurazeAI* AI = nullptr;  // on this object or below it
    const ServerKingdom* BotServerKingdom = nullptr;
    engine::Ref<engine::TextControl> DebugAIText, DebugAIUpdateText;  // shown by those who want to watch it think

private:
    engine::Routine Initialize();
    void join();

    GameManagerController* battle_ = nullptr;
    std::map<std::pair<SOLDIER_CLASS, int>, Ser_Soldier> designs_;  // by class and level
    bool _CanUpdate = false;
};
