// Castle, wall and cannon have no views yet. Until they do, these stand where the buildings are and show nothing; this
// file goes with the first view that comes.
#include "battle/client/ClientCannon.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientQueen.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/PoolingSystemHelper.h"
#include "engine/Text.h"
#include "foundation/PoolingSystem.h"
#include "foundation/UnitClass.h"

// Nothing is drawn, but place, data and IsMainPillar are still kept: aimPoint, for one, tells
// castle from wall by that flag.
void ClientPillar::Initialize(const Ser_Pillar& pillarData, int) {
    object().setLocalPosition({pillarData.PositionX, pillarData.PositionY, pillarData.PositionZ});
    Design_Data = pillarData;
    IsMainPillar = pillarData.IsMainPillar;
}
void ClientPillar::Injure(int, int, int, SOLDIER_RACE, SOLDIER_CLASS) {}
// The state is the only trace that a building's death leaves here.
void ClientPillar::Die() { State = PILLAR_STATE::DEATH; }
void ClientPillar::Upgrade(int) {}
void ClientPillar::ImportNetworkData(const PillarJSONData&) {}
void ClientQueen::PlayOrderAnimation() {}
void ClientQueen::PlayWinAnimation(bool) {}
void ClientCannon::Initialize(const std::string&, engine::Vec3, const Ser_Pillar&) {}
void ClientCannon::Upgrade(int) {}
void ClientCannon::UpdateCannon(float) {}
void ClientCannon::SetFindingState() {}
void ClientCannon::SetAttackState(IClientBattleObject&) {}

// The pool's key is the class's prefab name with the side's colour, _BLUE for home and _RED for
// the enemy. Callers must expect null, either because the pool gave no item or because the item
// has no ClientSoldier.
ClientSoldier* PoolingSystemHelper::GetSoldierObjectFromPool(SOLDIER_CLASS soldierClass, bool isHome) {
    engine::SceneObject* unit =
        PoolingSystem::Instance->GetPooledItem(engine::join(unitClass(soldierClass).Prefab, isHome ? "_BLUE" : "_RED"));
    // Activated before it is handed out, so the caller gets a unit that is already switched on.
    if (unit) unit->setActive(true);
    return unit ? unit->component<ClientSoldier>() : nullptr;
}
void PoolingSystemHelper::SetUpPoolingSystem(std::span<const SOLDIER_CLASS>, std::span<const SOLDIER_CLASS>) {}
