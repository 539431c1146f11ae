#pragma once
// Root of every battle scene: holds the controllers and steps them, one frame after the other, in a fixed order.
//
// The upper half of its parts makes a whole battle; the root adds them itself. The lower half belongs to a window and
// is null without one: who adds such a part sets its pointer before the battle starts.
#include <string>
#include <vector>

#include "battle/model/BattlePace.h"
#include "battle/model/BattleSide.h"
#include "battle/model/IModelSurroundings.h"
#include "battle/session/BattleInterfaces.h"
#include "services/VornGameObject.h"

class BattleScript;
class HostServerGameManager;
class NetworkServerController;
class OuterDelayMethodController;
class PipeCommandController;
class TitanSpawnController;

class GameManagerController : public VornGameObject, private IModelSurroundings {
public:
    static inline engine::Singleton<GameManagerController> Instance;

    GameManagerController();

    void created() override;
    void started() override;  // sets the battle up
    void update(float updateTime) override;
    void destroyed() override;

    const std::string& GetClientID() const { return Sides.homeID(); }  // of this device's own side
    bool GetIsHome(const std::string& clientID) const { return clientID == Sides.homeID(); }
    bool GetIsHost() const;
    engine::Vec3 GetFlipFromWorld() const;  // (-1, 1, 1) on the device that did not host at first
    int GetFlipFromSide(const std::string& clientID) const { return GetIsHome(clientID) ? 1 : -1; }
    BattleKind kind() const { return Sides.Kind; }

    void OnRoleChosen();  // who hosts is settled: ids are fixed, and this side joins
    // A command reaches what this device shows: sides, pace, titan timer, then the views.
    void OnExecuteCommands(std::uint32_t frameIndex, const Command& command);

    // Ways out before the end. None of them does anything once the battle is complete.
    void ReturnToMenuFromGoToBackgroundState();
    void OnPlayerDisconnect() { endByDisconnection(false); }
    void OnOtherPlayerDisconnect() { endByDisconnection(true); }
    void LeaveToMenu();
    // This device stood still for so many steps, and the other player's clocks did not.
    void CatchUp(int steps);

    void sendToPeer(const std::string& message);
    void SendPlayerSticker(const Sticker& sticker);
    void OnPlayerRecieveSticker(const Sticker& sticker);

    // This device decides from here on, with a host model made from its views.
    void BuildNewClientHost();

    IModelSurroundings& surroundings() { return *this; }  // of the host model
    engine::Checked<HostServerGameManager> host() const;  // null on the device that does not host

    PipeCommandController* PipeCommand_GC = nullptr;
    OuterDelayMethodController* OuterDelayMethod_GC = nullptr;
    NetworkServerController* NetworkServer_GC = nullptr;
    TitanSpawnController* TitanSpawner_GC = nullptr;
    BattleSides Sides;
    BattlePace Pace;
    IBattleResult* Result_GC = nullptr;
    IComputerOpponent* Opponent_GC = nullptr;  // null when two players meet
    BattleScript* Script_GC = nullptr;         // null where nobody will want to play the battle again

    IBattleScreenBase* Screen_GC = nullptr;
    IBattleClient* Client_GC = nullptr;
    IBattleTutorial* Tutorial_GC = nullptr;
    IBattleController* Spawner_GC = nullptr;
    IBattleController* Field_GC = nullptr;
    IBattleController* FieldGUI_GC = nullptr;
    IBattleController* NetworkNotification_GC = nullptr;

    std::vector<IFreeGameObject*> IFreeGameObjetList;
    bool IsCompleteBattle = false;    // the battle is over for this device
    bool IsPausedEntireGame = false;  // the main loop stands still
    bool IsSetUp = false;             // messages can be taken

private:
    void report(Command&& command) override;  // stamped with the current key frame
    void after(float seconds, std::function<void()> call) override;
    engine::Random& dice() override { return world().sim; }
    bool standsLeft(const std::string& clientID) const override;
    float titanPower() const override;
    bool holdsTeams() const override;
    bool isFirstUpgradeFree() const override;
    void onTeamFights(bool isLeft) override;

    void decide(Command command);  // of this side, without its player
    KingdomJoin ownJoin() const;
    void reportStamina(float updateTime);  // of this side, to the host
    void updateFreeObjects(float updateTime);
    void makeUpFor(const std::string& clientID);
    void breakOff(BATTLE_BREAK how);
    void endByDisconnection(bool isWin);

    bool wasReady_ = false;  // both sides were, a frame ago
};
