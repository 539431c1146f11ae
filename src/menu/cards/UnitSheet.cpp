/*
 * Turns the design values of a unit into texts for the player. levelsOf fetches the data of all
 * three levels, written takes one value from each and makes a text of it, and
 * GetRichTextFormatStates joins the three. Texts are compared, not numbers, so levels that read
 * alike merge into one. Nothing is kept between calls.
 */
#include "menu/cards/UnitSheet.h"

#include "design/DesignHelper.h"
#include "engine/base/Text.h"
#include "names/UnitClass.h"
#include "names/VornUtil.h"

using engine::join, engine::text;

namespace {

using Levels = std::array<Ser_Soldier, 3>;

// The same talent choice is passed for each level; index 0 holds level 1.
Levels levelsOf(const CharacterSoldierKind& kind) {
    const auto [first, second, third] = kind.TalentBranchSelectedIndices;
    Levels levels;
    for (int i = 0; i < 3; ++i)
        levels[static_cast<std::size_t>(i)] =
            DesignHelper::GetDesignSoldierData(kind.SoldierRace, kind.SoldierClass, i + 1, first, second, third);
    return levels;
}

// What is written for each level, once where it is the same.
std::string GetRichTextFormatStates(const std::array<std::string, 3>& levels) {
    // Three times "100" gives "100". With "100", "120" and "140" all are written, with slashes
    // between them, and the same happens when only two agree.
    if (levels[0] == levels[1] && levels[0] == levels[2]) return levels[0];
    return join(VornUtil::CreateRichTextColorString(levels[0], "FFFFFF"), '/',
                VornUtil::CreateRichTextColorString(levels[1], "00FF00"), '/',
                VornUtil::CreateRichTextColorString(levels[2], "FFEB04"));
}
template <class Value, class Write>
std::string written(const Levels& levels, Value value, Write write) {
    return GetRichTextFormatStates({write(value(levels[0])), write(value(levels[1])), write(value(levels[2]))});
}

constexpr auto asNumber = [](auto number) { return text(number); };

std::string_view GetSpeedInfo(const Ser_Soldier& soldier) {
    using namespace DesignHelper;
    // The limits are tried from the slowest up, and a speed equal to a limit still gets the slower
    // word. This needs limits that rise in this order.
    if (soldier.Speed <= GetDesignSpeedVerySlowData()) return "Very slow";
    if (soldier.Speed <= GetDesignSpeedSlowData()) return "Slow";
    if (soldier.Speed <= GetDesignSpeedNormalData()) return "Normal";
    if (soldier.Speed <= GetDesignSpeedFastData()) return "Fast";
    return "Very fast";
}

// Some hit one unit and, weaker, all around it; some hit all alike. Only a balloon's bomb counts as both.
int areaDamageOf(const Ser_Soldier& soldier) {
    // Comes before the radius is asked, so a balloon's bomb counts here whatever its radius.
    if (soldier.JobClass == SOLDIER_CLASS::BALLOON) return soldier.MaxDamage;
    if (soldier.Area_Attack_Radius <= 0) return 0;
    return soldier.Area_Damage > 0 ? soldier.Area_Damage : soldier.MaxDamage;
}
// The counterpart of areaDamageOf. With a radius of 2, MaxDamage 80 and Area_Damage 30 the unit
// shows 80 single and 30 area damage; with Area_Damage 0 it shows 0 and 80; without a radius, 80
// and 0.
int singleDamageOf(const Ser_Soldier& soldier) {
    const bool isAreaAlone =
        soldier.JobClass != SOLDIER_CLASS::BALLOON && soldier.Area_Attack_Radius > 0 && soldier.Area_Damage <= 0;
    return isAreaAlone ? 0 : soldier.MaxDamage;
}
template <class Damage>
std::string damageText(const Levels& levels, Damage damage) {
    // The first level decides whether the unit does this kind of damage at all.
    return damage(levels[0]) < 1 ? "0" : written(levels, damage, asNumber);
}

std::string attackText(const Levels& levels, std::string_view unit) {
    return written(
        levels, [](const Ser_Soldier& s) { return VornUtil::RoundFloatTo2Digit(s.Attack_Speed + s.AttackFrames); },
        [&](float seconds) { return join(text(seconds), unit); });
}

std::string countText(const Levels& levels) {
    const std::string first = join("x ", levels[0].Size);
    // Sizes are compared as numbers here, because "x 3" and "3" would never match as texts. Sizes
    // 3, 3, 3 give "x 3", and 3, 4, 5 give "x 3/4/5" in colours.
    if (levels[0].Size == levels[1].Size && levels[0].Size == levels[2].Size) return first;
    return GetRichTextFormatStates({first, text(levels[1].Size), text(levels[2].Size)});
}

CharacterSoldierKind minionOf(SOLDIER_CLASS soldierClass) {
    const UnitClass& minion = unitClass(unitClass(soldierClass).Minion);
    return {minion.Race, minion.Class};
}

std::string nameOf(const Ser_Soldier& soldier) {
    return std::string(DesignHelper::GetDesignLanguageSoldierName(soldier.SoldierNameTxtID));
}

}  // namespace

UnitSheet GetUnitSheet(const CharacterSoldierKind& kind) {
    const Levels levels = levelsOf(kind);
    const bool isRanger = isRangerClass(kind.SoldierClass);
    const bool falls = kind.SoldierClass == SOLDIER_CLASS::WINGS_RIDER;  // and fights on without wings

    UnitSheet sheet;
    sheet.Stamina = written(
        levels, [](const Ser_Soldier& s) { return s.Cost; }, asNumber);
    // The hit points after the fall are added level by level, so each of the three totals has its
    // own share.
    auto hp = [&](const Ser_Soldier& s) {
        return s.Hp + (falls ? DesignHelper::GetDesignWingsRiderFalldownHP(s.Level) : 0);
    };
    sheet.HitPoints = written(levels, hp, asNumber);
    sheet.Damage = damageText(levels, singleDamageOf);
    sheet.AreaDamage = damageText(levels, areaDamageOf);
    // Other units get the same word for each level, which merges into one "Melee" even if their
    // ranges differ.
    sheet.Range = written(
        levels, [](const Ser_Soldier& s) { return s.Range; },
        [&](float range) { return isRanger ? text(range * 10) : "Melee"; });
    sheet.AtkSpeed = attackText(levels, "s");
    sheet.DeployTime = written(
        levels, [](const Ser_Soldier& s) { return s.Deploy_Time; }, [](float t) { return join(text(t), 's'); });
    sheet.Count = countText(levels);
    sheet.MoveSpeed = written(levels, GetSpeedInfo, [](std::string_view word) { return std::string(word); });

    sheet.Minion = minionOf(kind.SoldierClass);
    if (!sheet.Minion.isEmpty()) {
        // The minion is taken at level 1 and without talents, whatever the summoner has.
        const Ser_Soldier minion =
            DesignHelper::GetDesignSoldierData(sheet.Minion.SoldierRace, sheet.Minion.SoldierClass, 1);
        const bool isShip = kind.SoldierClass == SOLDIER_CLASS::BOMB_SHIP;
        sheet.SummonMinionName = nameOf(minion);
        // A ship's number can change with its level. For the others the minion's own Size is used
        // three times, which leaves a single number.
        sheet.SummonNumber = written(
            levels, [&](const Ser_Soldier& s) { return isShip ? s.SubSize : minion.Size; }, asNumber);
    }
    return sheet;
}

MinionSheet GetMinionSheet(const CharacterSoldierKind& kind) {
    const Levels levels = levelsOf(kind);
    // The order has to follow the fields of MinionSheet, since they are filled by position and all
    // are strings.
    return {nameOf(levels[0]),
            written(
                levels, [](const Ser_Soldier& s) { return s.Hp; }, asNumber),
            written(
                levels, [](const Ser_Soldier& s) { return s.MaxDamage; }, asNumber),
            attackText(levels, " s"),
            written(levels, GetSpeedInfo, [](std::string_view word) { return std::string(word); })};
}
