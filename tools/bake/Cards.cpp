// The cards of all units, from one drawing of a card and the drawings of the units.
#include <algorithm>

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
    // What lies on the ground, and what is seen only at times.
    constexpr std::string_view kLeftOut[] = {"shadow", "dead_face", "flash", "smoke", "string_tight", "pivots"};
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
        if (std::ranges::find(kLeftOut, id) == std::end(kLeftOut) && !id.ends_with("-pivot")) place.append_copy(part);
    }
    bust.parent().remove_child(bust);
}

// The large picture of a unit: the own side's open card, drawn for its size.
void makePortrait(pugi::xml_document& card) {
    constexpr float kWidth = 252, kCardWidth = 108;  // logical pixels, units of the drawing
    pugi::xml_node root = card.child("svg");
    root.attribute("looks") = "golden ultimate";
    root.append_attribute("per-pixel") = kCardWidth / kWidth;
    root.remove_child(root.find_child_by_attribute("id", "locked"));
}

}  // namespace

void addCards(Jobs& jobs) {
    const engine::files::Path folder = engine::assetFolder() / "drawings", card = folder / "card.svg";
    for (int i = 0; i < engine::enumCount<SOLDIER_CLASS>; ++i) {
        const UnitClass& unit = unitClass(static_cast<SOLDIER_CLASS>(i));
        const auto path = folder / "units" / join(unit.Drawing, ".svg");
        if (!unit.isCard() || !engine::files::exists(path)) continue;
        auto draw = [&](bool isPortrait) {
            pugi::xml_document document = readSvg(card);
            pugi::xml_node bust = document.select_node("//bust").node();
            if (!bust) throw BakeError(card.string() + ": no place for the bust");
            bust.parent().append_attribute("class") = engine::lowerCase(engine::text(unit.Race)).c_str();
            addBust(bust, path);
            if (isPortrait) makePortrait(document);
            return Drawing(card, std::move(document));
        };
        addSprites(jobs, join("cards/", unit.CardSprite), [&] { return draw(false); });
        addSprites(jobs, join("portraits/", unit.CardSprite), [&] { return draw(true); });
    }
}
