#include "menu/cards/UnitSheet.h"

#include "design/DesignHelper.h"
#include "engine/base/Text.h"
#include "names/UnitClass.h"
#include "names/VornUtil.h"

using engine::join, engine::text;

namespace {

using Levels = std::array<Ser_Soldier, 3>;

Levels levelsOf(const CharacterSoldierKind& kind) {
    const auto [first, second, third] = kind.TalentBranchSelectedIndices;
    Levels levels;
    for (int i = 0; i < 3; ++i)
        levels[static_cast<std::size_t>(i)] =
            DesignHelper::GetDesignSoldierData(kind.SoldierRace, kind.SoldierClass, i + 1, first, second, third);
    return levels;
}

std::string GetRichTextFormatStates(const std::array<std::string, 3>& levels) {
    return join(VornUtil::CreateRichTextColorString(levels[0], "FFFFFF"), '/',
                VornUtil::CreateRichTextColorString(levels[1], "00FF00"), '/',
                VornUtil::CreateRichTextColorString(levels[2], "FFEB04"));
}

// A value of each level, and how it is written.
template <class Value, class Write>
std::string three(const Levels& levels, Value value, Write write) {
    return GetRichTextFormatStates({write(value(levels[0])), write(value(levels[1])), write(value(levels[2]))});
}
template <class Value, class Write>
std::string oneOrThree(const Levels& levels, Value value, Write write) {
    const auto first = value(levels[0]);
    return first == value(levels[1]) && first == value(levels[2]) ? write(first) : three(levels, value, write);
}

constexpr auto asNumber = [](auto number) { return text(number); };

std::string_view GetSpeedInfo(const Ser_Soldier& soldier) {
    using namespace DesignHelper;
    if (soldier.Speed <= GetDesignSpeedVerySlowData()) return "Very slow";
    if (soldier.Speed <= GetDesignSpeedSlowData()) return "Slow";
    if (soldier.Speed <= GetDesignSpeedNormalData()) return "Normal";
    if (soldier.Speed <= GetDesignSpeedFastData()) return "Fast";
    return "Very fast";
}

// Some hit one unit and, weaker, all around it; some hit all alike. Only a balloon's bomb counts as both.
int areaDamageOf(const Ser_Soldier& soldier) {
    if (soldier.JobClass == SOLDIER_CLASS::BALLOON) return soldier.MaxDamage;
    if (soldier.Area_Attack_Radius <= 0) return 0;
    return soldier.Area_Damage > 0 ? soldier.Area_Damage : soldier.MaxDamage;
}
int singleDamageOf(const Ser_Soldier& soldier) {
    const bool isAreaAlone =
        soldier.JobClass != SOLDIER_CLASS::BALLOON && soldier.Area_Attack_Radius > 0 && soldier.Area_Damage <= 0;
    return isAreaAlone ? 0 : soldier.MaxDamage;
}
template <class Damage>
std::string damageText(const Levels& levels, Damage damage) {
    return damage(levels[0]) < 1 ? "0" : three(levels, damage, asNumber);
}

std::string attackText(const Levels& levels, std::string_view unit) {
    return oneOrThree(
        levels, [](const Ser_Soldier& s) { return VornUtil::RoundFloatTo2Digit(s.Attack_Speed + s.AttackFrames); },
        [&](float seconds) { return join(text(seconds), unit); });
}

std::string countText(const Levels& levels) {
    const std::string first = join("x ", levels[0].Size);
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
    sheet.Stamina = oneOrThree(
        levels, [](const Ser_Soldier& s) { return s.Cost; }, asNumber);
    auto hp = [&](const Ser_Soldier& s) {
        return s.Hp + (falls ? DesignHelper::GetDesignWingsRiderFalldownHP(s.Level) : 0);
    };
    sheet.HitPoints = falls ? three(levels, hp, asNumber) : oneOrThree(levels, hp, asNumber);
    sheet.Damage = damageText(levels, singleDamageOf);
    sheet.AreaDamage = damageText(levels, areaDamageOf);
    sheet.Range = oneOrThree(
        levels, [](const Ser_Soldier& s) { return s.Range; },
        [&](float range) { return isRanger ? text(range * 10) : "Melee"; });
    sheet.AtkSpeed = attackText(levels, "s");
    sheet.DeployTime = oneOrThree(
        levels, [](const Ser_Soldier& s) { return s.Deploy_Time; }, [](float t) { return join(text(t), 's'); });
    sheet.Count = countText(levels);
    sheet.MoveSpeed = oneOrThree(levels, GetSpeedInfo, [](std::string_view word) { return std::string(word); });

    sheet.Minion = minionOf(kind.SoldierClass);
    if (!sheet.Minion.isEmpty()) {
        const Ser_Soldier minion =
            DesignHelper::GetDesignSoldierData(sheet.Minion.SoldierRace, sheet.Minion.SoldierClass, 1);
        const bool isShip = kind.SoldierClass == SOLDIER_CLASS::BOMB_SHIP;
        sheet.SummonMinionName = nameOf(minion);
        sheet.SummonNumber = oneOrThree(
            levels, [&](const Ser_Soldier& s) { return isShip ? s.SubSize : minion.Size; }, asNumber);
    }
    return sheet;
}

MinionSheet GetMinionSheet(const CharacterSoldierKind& kind) {
    const Levels levels = levelsOf(kind);
    return {nameOf(levels[0]),
            oneOrThree(
                levels, [](const Ser_Soldier& s) { return s.Hp; }, asNumber),
            oneOrThree(
                levels, [](const Ser_Soldier& s) { return s.MaxDamage; }, asNumber),
            attackText(levels, " s"),
            oneOrThree(levels, GetSpeedInfo, [](std::string_view word) { return std::string(word); })};
}
