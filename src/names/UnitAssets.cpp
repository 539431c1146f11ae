// What the skeleton paths of units and the names of their cards stand for: assets/index.xml leaves them to the makers
// "unit" and "card".
#include "engine/base/AssetIndex.h"
#include "engine/base/Text.h"
#include "names/UnitClass.h"

namespace {

constexpr std::pair<std::string_view, std::string_view> kSkins[] = {{"_Golden", "golden"}, {"_Ultimate", "ultimate"}};

// From {race}, {folder} ("Swordman_Golden") and {side}.
void fillUnit(engine::Asset& asset) {
    std::string_view folder = asset.value("folder");
    std::string looks = engine::lowerCase(asset.value("side"));
    for (auto [ending, look] : kSkins) {
        if (!folder.ends_with(ending)) continue;
        folder.remove_suffix(ending.size());
        looks += engine::join(" ", look);
    }
    for (int i = 0; i < engine::enumCount<SOLDIER_CLASS>; ++i) {
        const UnitClass& unit = unitClass(static_cast<SOLDIER_CLASS>(i));
        if (folder.empty() || unit.SkeletonFolder != folder ||
            !engine::equalIgnoringCase(engine::enumName(unit.Race), asset.value("race")))
            continue;
        asset.values["drawing"] = engine::join("units/", unit.Drawing);
        asset.values["rig"] = unit.Rig;
        asset.values["looks"] = looks;
        asset.values["attack"] = engine::text(unit.AttackFrames);
        asset.values["hit"] = engine::text(unit.AttackDealDamageFrameIndex);
        // A summoned unit shares the figure of its class, and it alone rises from the ground.
        if (unit.RaiseFrameTimes > 0) asset.values["raise"] = engine::text(unit.RaiseFrameTimes);
    }
}
const engine::AssetMaker unitAssets("unit", fillUnit);

// From {name}: "warriors_avatar_red_locked_gold". The small cards have a folder that needs no name.
void fillCard(engine::Asset& asset) {
    std::string_view name = asset.value("name");
    auto cut = [&name](std::string_view ending) {
        const bool isThere = name.ends_with(ending);
        if (isThere) name.remove_suffix(ending.size());
        return isThere;
    };
    std::string_view skin = cut("_gold") ? ".golden" : cut("_ultimate") ? ".ultimate" : "";
    std::string_view picture = cut("_locked") ? "locked" : "card";
    std::string_view side = cut("_red") ? ".red" : "";
    if (side.empty() && !cut("_blue")) return;
    const std::string_view folder = asset.value("folder").empty() ? "cards" : asset.value("folder");
    asset.values["sprite"] = engine::join(folder, '/', name, side, skin, '/', picture);
}
const engine::AssetMaker cardAssets("card", fillCard);

}  // namespace
