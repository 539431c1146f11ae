#pragma once
// Rebuilds the host model from the views of this device, so that a battle can go on without the device that hosted it.
// Stands on the same object as NetworkServerController.
//
// Targets, buffs and the cannon's aim are not known here: everybody looks for his enemies anew.
#include "battle/session/BattleInterfaces.h"
#include "engine/scene/Component.h"

class ClientKingdom;
class ClientPillar;
class ServerKingdom;
class ServerPillar;

class FakingHostHelper : public engine::Component, public IHostCloner {
public:
    void CloneHost(HostServerGameManager& host) override;
    void CloneKingdomFromThisClient(HostServerGameManager& host, const ClientKingdom& shown);
    void ClonePillar(ServerPillar& pillar, const ClientPillar& shown);
    void CloneTeams(ServerKingdom& kingdom, const ClientKingdom& shown);
};
