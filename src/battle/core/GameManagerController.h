#pragma once
// Root of every battle scene: holds the controllers and steps them, one frame after the other, in a fixed order.
#include <string>
#include <vector>

#include "battle/core/BattleInterfaces.h"
#include "battle/core/Command.h"
#include "foundation/VornGameObject.h"

class HostServerGameManager;
class NetworkManager;
class NetworkServerController;
class OuterDelayMethodController;
class PipeCommandController;
class TitanSpawnController;

class GameManagerController : public VornGameObject {
public:
    static inline engine::Singleton<GameManagerController> Instance;

    void created() override;
    void started() override;  // sets the battle up
    void update(float updateTime) override;
    void destroyed() override;

    bool GetIsHome(const std::string& clientID) const;  // this device's own side
    bool GetIsHost() const;
    engine::Vec3 GetFlipFromWorld() const;
    int GetFlipFromSide(const std::string& clientID) const { return GetIsHome(clientID) ? 1 : -1; }
    bool IsIntoReplayMode() const;
    void ReturnToMenuFromGoToBackgroundState();
    void OnPlayerDisconnect();
    void OnOtherPlayerDisconnect();

    // For the host model: a view command stamped with the current key frame.
    void report(COMMAND_ID id, std::initializer_list<Parameter> parameters);
    HostServerGameManager* host() const;  // null on the device that does not host

    // Parts of the scene; the lower half is missing in a battle without a window.
    PipeCommandController* PipeCommand_GC = nullptr;
    OuterDelayMethodController* OuterDelayMethod_GC = nullptr;
    NetworkServerController* NetworkServer_GC = nullptr;
    TitanSpawnController* TitanSpawner_GC = nullptr;
    NetworkManager* Network_GC = nullptr;
    IBattleClient* Client_GC = nullptr;
    IBattleTutorial* Tutorial_GC = nullptr;
    IBattleController* Spawner_GC = nullptr;
    IBattleController* Field_GC = nullptr;
    IBattleController* FieldGUI_GC = nullptr;
    IBattleController* NetworkNotification_GC = nullptr;

    std::vector<IFreeGameObject*> IFreeGameObjetList;
    bool IsCompleteBattle = false;    // the battle is over for this device
    bool IsPausedEntireGame = false;  // the main loop stands still
};
