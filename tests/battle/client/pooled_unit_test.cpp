// Units are used again and again. Nothing that happened to one may show on the next.
#include <gtest/gtest.h>

#include <functional>

#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/ShownBattle.h"
#include "engine/pictures/SpriteSet.h"

namespace {

// All that can be seen of an object and what hangs on it.
std::string looks(const engine::SceneObject& object) {
    // Calls itself for the children, so a part that is added, missing or switched off changes the
    // text as well. The position is not in it: a unit that has only moved still looks the same.
    std::string text = engine::join(object.name(), object.isActiveSelf() ? " on" : " off", " scale ",
                                    object.localScale().x, ' ', object.localScale().y);
    if (const engine::Drawable* picture = object.drawable()) text += engine::join(" flash ", picture->fillPhase);
    if (auto tinted = object.component<engine::Tinted>()) {
        engine::Color c = tinted->color();
        text += engine::join(" color ", c.r, ' ', c.g, ' ', c.b, ' ', c.a);
    }
    if (auto figure = object.component<engine::Skeleton>()) {
        const engine::SkeletonEntryPtr& played = figure->current();
        // The speed is the skeleton's own times that of the played entry, so a slowdown left on
        // either one shows. With no entry the second factor is 1.
        text += engine::join(" plays ", played ? played->name : "nothing", " at ",
                             figure->timeScale * (played ? played->timeScale : 1), " as ",
                             figure->look() ? figure->look()->name : "nobody");
    }
    for (int i = 0; i < object.childCount(); ++i) text += "\n  " + looks(*object.child(i));
    return text;
}

TEST(PooledUnit, CarriesNothingOver) {
    ShownBattle shown;
    ClientKingdom& home = *shown.views().HomeKingdom();
    auto newUnit = [&]() -> ClientSoldier& {
        ClientSoldier& unit = *home.AddNewTeam(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GIANT, 1, {-2, 0}).Soldiers.at(0);
        // Both lives get the same order before their looks are taken, so the animation and its
        // speed can be compared.
        unit.SetTarget({1, 1}, {}, nullptr);  // as fast as ever
        return unit;
    };
    ClientSoldier& first = newUnit();
    // Taken before a frame has run, as is the text of the second life; otherwise the two would
    // differ by what the unit had done meanwhile.
    const std::string fresh = looks(first.object());
    // The object itself lives on in the pool, so this reference can become empty only because the
    // unit's life has ended.
    engine::Ref<ClientSoldier> kept = first;

    first.SetAttackInjure(50, SOLDIER_RACE::ORC, SOLDIER_CLASS::AXE, 10, 100);
    first.RefreshHp(60);  // healed
    for (auto buff : {BUFF_EFFECT_TYPE::DEBUFF_SLOW, BUFF_EFFECT_TYPE::DEBUFF_STUNNING,
                      BUFF_EFFECT_TYPE::DEBUFF_ATTACK_DOWN, BUFF_EFFECT_TYPE::BUFF_ATTACK})
        first.StartBuffEffect("", buff, SOLDIER_RACE::ELF, SOLDIER_CLASS::DRUID, 1);
    first.Upgrade(home.side().design(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GIANT, 2));
    shown.world.run(0.1f);
    // Makes sure that looks() notices what was done to the unit. If it saw nothing, the comparison
    // at the end would pass for no reason.
    EXPECT_NE(looks(first.object()), fresh);
    home.RemoveTeamFromKingdom(home.Army.back()->TeamID);
    shown.world.run(5);

    ClientSoldier& again = newUnit();
    // The pool has to hand out the very same object, since a newly made one would look fresh
    // anyway.
    ASSERT_EQ(&again, &first);
    EXPECT_EQ(looks(again.object()), fresh);
    EXPECT_FALSE(again.IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_SLOW));
    EXPECT_FALSE(kept) << "who knew the old unit would now mean the new one";
}

// However a life ends: in the middle of a blow, bound, falling, or before it began.
TEST(PooledUnit, CarriesNothingOverFromALifeCutShort) {
    ShownBattle shown;
    ClientKingdom& home = *shown.views().HomeKingdom();
    auto newUnit = [&]() -> ClientSoldier& {
        return *home.AddNewTeam(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN, 1, {-2, 0}).Soldiers.at(0);
    };
    auto bind = [](ClientSoldier& unit) {
        unit.StartBuffEffect("", BUFF_EFFECT_TYPE::DEBUFF_STUNNING, SOLDIER_RACE::ELF, SOLDIER_CLASS::DRUID, 1);
    };
    auto play = [](ClientSoldier& unit, const char* name) { unit.object().find<engine::Skeleton>()->set(name, false); };
    // Each entry has a name for the messages and what happens to the unit in that life. A tenth of
    // a second later its team is removed, while the animation or effect may still be under way.
    const std::pair<const char*, std::function<void(ClientSoldier&)>> lives[] = {
        {"strikes", [&](ClientSoldier& unit) { play(unit, "anim_attack_1"); }},
        {"strikes and is bound", [&](ClientSoldier& unit) { play(unit, "anim_attack_1"), bind(unit); }},
        {"falls bound", [&](ClientSoldier& unit) { bind(unit), play(unit, "anim_defeated_tomp_break"); }},
        {"waits", [](ClientSoldier& unit) { unit.ShowAsWaiting(true); }},
        {"has won", [](ClientSoldier& unit) { unit.Victory(); }},
        {"strikes in gold",
         [&](ClientSoldier& unit) { unit.ChangeSkin(SOLDIER_SKIN_TYPE::GOLDEN), play(unit, "anim_attack_1"); }},
    };
    ClientSoldier& first = newUnit();
    const std::string fresh = looks(first.object());
    // The unit that one life gives back is the one that the next life uses, so first stays the
    // right name for it throughout the loop. The looks are compared with those of the very first
    // life and not of the one before, so small leftovers cannot add up unseen.
    for (const auto& [name, live] : lives) {
        live(first);
        shown.world.run(0.1f);
        EXPECT_NE(looks(first.object()), fresh) << name;
        // No frame runs between the removal and the next unit, so nothing gets time to fade or
        // finish by itself.
        home.RemoveTeamFromKingdom(home.Army.back()->TeamID);
        ClientSoldier& again = newUnit();
        ASSERT_EQ(&again, &first) << name;
        EXPECT_EQ(looks(again.object()), fresh) << name;
    }
}

}  // namespace
