/*
 * Holds what castle and wall share: identity, place, facing and hit points. Calls from outside
 * change numbers and state here, and the subclass shows the result through Death, maxHpOfLevel and
 * showLevel. Initialize must run first, because side and kingdom are looked up by ClientID.
 */
#include "battle/client/ClientPillar.h"

#include "battle/client/HitPoints.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/protocol/BattleSnapshot.h"
#include "battle/session/GameManagerController.h"
#include "engine/scene/ComponentTable.h"

bool ClientPillar::isHome() const { return GameManagerController::Instance->GetIsHome(ClientID); }

engine::Checked<ClientKingdom> ClientPillar::kingdom() const {
    const KingdomManagerClient* client = KingdomManagerClient::current();
    return client ? client->GetKingdom(ClientID) : nullptr;
}

void ClientPillar::Initialize(const Ser_Pillar& pillarData, int layer) {
    Design_Data = pillarData;
    State = PILLAR_STATE::LIVE;
    ClientID = pillarData.ClientID;
    KingdomID = pillarData.KingdomID;
    PillarID = pillarData.PillarID;
    IsMainPillar = pillarData.IsMainPillar;
    _CurrentHp = MaxHp = pillarData.MaxHp;

    object().setLayer(layer);
    // Has to come before the test below, which reads the resulting position in the scene.
    object().setLocalPosition({pillarData.PositionX, pillarData.PositionY, pillarData.PositionZ});
    // Its picture looks to the right; the host's right side looks to the left, mirrored or not.
    if (object().position().x * GameManagerController::Instance->GetFlipFromWorld().x > 0)
        object().setLocalScale({-1, 1, 1});
}

void ClientPillar::RefreshSpinePillar(MINI_MAP land) {
    land_ = land;
    showLevel(1, false);
}

void ClientPillar::Injure(int, int currentHp, int maxHp, SOLDIER_RACE, SOLDIER_CLASS) {
    // Reaching 0 does not make the building fall here; that takes a call of Die.
    _CurrentHp = ofMaximum(MaxHp, currentHp, maxHp);
}

void ClientPillar::Die() {
    // Set before Death, so that whatever runs during the collapse already finds the building dead.
    State = PILLAR_STATE::DEATH;
    Death();
}

void ClientPillar::Upgrade(int level) {
    // Taken before MaxHp changes: 600 of 800 is 0.75, so a new maximum of 1000 gives 750.
    const float share = static_cast<float>(_CurrentHp) / static_cast<float>(MaxHp);
    MaxHp = maxHpOfLevel(level);
    _CurrentHp = engine::roundToInt(static_cast<float>(MaxHp) * share);
}

void ClientPillar::ImportNetworkData(const PillarJSONData& data) {
    State = static_cast<PILLAR_STATE>(data.State);
    _CurrentHp = ofMaximum(MaxHp, data.CurrentHp, 0);
}

COMPONENT(ClientPillar) {}
