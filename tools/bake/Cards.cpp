// The cards of all units, from one drawing of a card and the drawings of the units.
#include "bake/Drawing.h"
#include "bake/Job.h"
#include "engine/base/AssetFolder.h"
#include "engine/base/Text.h"
#include "names/UnitClass.h"

using engine::join;
using engine::Vec2;

namespace {

// The drawing without shadow and marked points, 1.4 times as large as in battle, its neck at one place of the card.
void addBust(pugi::xml_node bust, const engine::files::Path& path) {
    constexpr Vec2 kNeck{62, 95};
    constexpr float kEnlarged = 1.4f;
    const Drawing unit(path);
    const Drawing::Point* neck = unit.point("card");
    if (!neck) neck = unit.point("head");
    if (!neck) throw BakeError(path.string() + ": its card needs a card-pivot, the place of the neck");

    const float scale = kEnlarged / unit.perPixel;
    const pugi::xml_document document = readSvg(path);
    pugi::xml_node place = bust.parent().insert_child_before("g", bust);
    place.append_attribute("transform") = join("translate(", kNeck.x, " ", kNeck.y, ") scale(", scale, ") translate(",
                                               -neck->place.x, " ", -neck->place.y, ")")
                                              .c_str();
    for (pugi::xml_node part : document.child("svg").children()) {
        std::string_view id = part.attribute("id").value();
        if (id != "shadow" && id != "pivots" && !id.ends_with("-pivot")) place.append_copy(part);
    }
    bust.parent().remove_child(bust);
}

}  // namespace

void addCards(Jobs& jobs) {
    const engine::files::Path folder = engine::assetFolder() / "drawings", card = folder / "card.svg";
    for (int i = 0; i < engine::enumCount<SOLDIER_CLASS>; ++i) {
        const UnitClass& unit = unitClass(static_cast<SOLDIER_CLASS>(i));
        const auto path = folder / "units" / join(unit.Drawing, ".svg");
        if (!unit.isCard() || !engine::files::exists(path)) continue;
        addSprites(jobs, join("cards/", unit.CardSprite), [&] {
            pugi::xml_document document = readSvg(card);
            pugi::xml_node bust = document.select_node("//bust").node();
            if (!bust) throw BakeError(card.string() + ": no place for the bust");
            bust.parent().append_attribute("class") = engine::lowerCase(engine::text(unit.Race)).c_str();
            addBust(bust, path);
            return Drawing(card, std::move(document));
        });
    }
}
