// Templates of all units, made from their rows in UnitClasses.def: assets/index.xml leaves them to the maker "unit
// template". A class that has a view of its own (ClientGiant for the prefab "Giant") gets it, every other one the
// stock.
#include "engine/base/AssetIndex.h"
#include "engine/base/Text.h"
#include "engine/scene/ComponentTable.h"
#include "names/BattlePositions.h"
#include "names/UnitClass.h"
#include "services/ResourceManager.h"

namespace {

const UnitClass* unitOfPrefab(std::string_view prefab) {
    for (int i = 0; i < engine::enumCount<SOLDIER_CLASS>; ++i)
        if (const UnitClass& unit = unitClass(static_cast<SOLDIER_CLASS>(i)); unit.Prefab == prefab && !prefab.empty())
            return &unit;
    return nullptr;
}

// As far behind its flyer as that one flies before those on the ground.
constexpr std::string_view kShadowOnGround = "<object class=\"SkeletonShadow\" at=\"0 0 7\"/>";
static_assert(PRE_DEFINE_POSITION::AIR_SOLDIER_OFFSET == -7);

// From {unit} ("Swordman") and {side}. What is no unit stays a file.
void fillUnitTemplate(engine::Asset& asset) {
    const UnitClass* unit = unitOfPrefab(asset.value("unit"));
    if (!unit) return;
    bool isEnemy = engine::equalIgnoringCase(asset.value("side"), "red");
    std::string view = engine::join("Client", unit->Prefab);
    if (!engine::ComponentClass::find(view)) view = "ClientSoldier";
    std::string figure =
        ResourceManager::GetSoldierSpineDataAssets(unit->Race, unit->Class, isEnemy, SOLDIER_SKIN_TYPE::NORMAL);
    bool showsNumber = unit->Class == SOLDIER_CLASS::BOW_MAN, isCarried = unit->Class == SOLDIER_CLASS::WINGS_RIDER;
    std::string settings = engine::join("class=\"", view, "\" set-JobClass=\"", engine::enumName(unit->Class),
                                        "\" set-HealthDisplayPrefabs=\"Prefabs/",
                                        showsNumber ? "HealthTextDisplay" : "HealthDisplay", "\"");
    asset.values["xml"] =
        isCarried ? engine::join("<object ", settings, "><object id=\"Body\"><skeleton id=\"Rider\" data=\"", figure,
                                 "\"/><skeleton id=\"Pet\" data=\"Spines/WingsPet/", isEnemy ? "Red" : "Blue",
                                 "\"/></object></object>")
                  : engine::join("<object ", settings, "><skeleton id=\"Body\" data=\"", figure, "\">",
                                 unit->FeetSpeed == 0 ? kShadowOnGround : "", "</skeleton></object>");
}
const engine::AssetMaker unitTemplates("unit template", fillUnitTemplate);

}  // namespace
