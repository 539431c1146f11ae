// Builds the design record of a unit from the stats table of its class and the summary table of its race.
#include <array>
#include <stdexcept>

#include "design/DesignHelper.h"
#include "design/tables/DesignTable.h"
#include "engine/base/Text.h"
#include "names/UnitClass.h"
#include "names/VornUtil.h"

namespace {

using engine::cutToInt;

// The stats tables write their common columns in two ways.
#define COLUMN(name, Upper, lower)             \
    template <class Row>                       \
    const auto& name(const Row& row) {         \
        if constexpr (requires { row.Upper; }) \
            return row.Upper;                  \
        else                                   \
            return row.lower;                  \
    }
// Each line makes an accessor that picks the column's spelling at compile time from the row type.
// A table with neither spelling does not build once its unit is read.
COLUMN(hitPoints, Hit_Point, hit_point)
COLUMN(damage, Damage, damage)
COLUMN(hitSpeed, Hit_Speed, hit_speed)
COLUMN(moveSpeed, Move_Speed, move_speed)
COLUMN(range, Range, range)
COLUMN(rangeFind, Range_Find, range_find)
COLUMN(rangeBack, Range_Back, range_back)
COLUMN(deployTime, Deploy_Time, deploy_time)
COLUMN(size, Size, size)
COLUMN(target, Target, target)
#undef COLUMN
template <class Row>
int cost(const Row& row) {
    // Unlike the accessors above, a missing column is allowed here and counts as 0.
    if constexpr (requires { row.Cost; })
        return row.Cost;
    else if constexpr (requires { row.cost; })
        return row.cost;
    else
        return 0;  // titans come by themselves
}

// What a class has beyond the common figures.
template <class Row>
void addOwn(Ser_Soldier&, const Row&) {}
// An overload for a row type wins over the empty template. These run after readUnit and addFigures
// have filled the common figures, so they may replace them, as RangeFind here.
void addOwn(Ser_Soldier& s, const DesignRows::Priest& row) {
    s.RangeFind = 0;  // it looks no farther than it reaches
    s.Area_Attack_Radius = row.Range_Dame;
}
// One column feeds both fields, but ConvertProperties drops the fraction of the radius and keeps
// that of RangeBomb.
void addOwn(Ser_Soldier& s, const DesignRows::Balloon& row) {
    s.Range = 0;  // it drops its bombs right below
    s.RangeBomb = s.Area_Attack_Radius = row.Range_Bomb;
}
void addOwn(Ser_Soldier& s, const DesignRows::Centaur& row) { s.Area_Attack_Radius = row.range_dame; }
void addOwn(Ser_Soldier& s, const DesignRows::Treant& row) { s.Cooldown = row.cooldown; }
void addOwn(Ser_Soldier& s, const DesignRows::Druid& row) { s.StunTime = row.duration; }
void addOwn(Ser_Soldier& s, const DesignRows::Beast& row) {
    s.Area_Damage = cutToInt(row.cleave_dame);
    s.Area_Attack_Radius = row.range;
}
void addOwn(Ser_Soldier& s, const DesignRows::Spearman& row) {
    s.NumberShoots = row.number_spear;
    s.ChainCooldown = row.chain_combo_delay;
}
// The table holds the reduction as a positive figure and the buff wants a negative one: 20 becomes
// -20.
void addOwn(Ser_Soldier& s, const DesignRows::Shaman& row) {
    s.Duration = row.duration;
    s.Attack_Buff = -row.dame_reduce;
    s.Area_Attack_Radius = row.aoe;
}
void addOwn(Ser_Soldier& s, const DesignRows::Axe& row) { s.Area_Attack_Radius = row.Range_Damage; }
// Replaces the Hp that addFigures took from the common column, so it has to run after it.
void addOwn(Ser_Soldier& s, const DesignRows::Wings_Rider& row) { s.Hp = cutToInt(row.hp_flying_state); }
void addOwn(Ser_Soldier& s, const DesignRows::Necromancer& row) { s.Cooldown = row.cooldown; }
void addOwn(Ser_Soldier& s, const DesignRows::Dragon& row) {
    s.Area_Damage = row.Cleave_Dame;
    s.Area_Attack_Radius = row.Range_Dame;
}
// Boombat and Boomship share these column names. The slow figures keep the sign they have in the
// table, unlike the Shaman's reduction.
template <class Row>
void addSlow(Ser_Soldier& s, const Row& row) {
    s.Area_Attack_Radius = row.range_dame;
    s.Duration = row.slow_duration;
    s.Speed_Buff = row.slow_percent;
    s.Attack_Speed_Buff = row.slow_atk;
}
void addOwn(Ser_Soldier& s, const DesignRows::Boombat& row) { addSlow(s, row); }
void addOwn(Ser_Soldier& s, const DesignRows::Boomship& row) {
    addSlow(s, row);
    s.Area_Damage = row.cleave_dame;
    // The same column gives the minion its Size in changeMinion, so ship and minion agree at equal
    // levels.
    s.SubSize = row.size_explode;
}

// Summoned units cost nothing, and their summoner's table says how many come.
void changeMinion(Ser_Soldier& s) {
    // Runs last in readUnit because it overwrites Size, Deploy_Time and Cost. Other classes leave
    // through the default and keep their cost.
    switch (s.JobClass) {
        case SOLDIER_CLASS::NECROMANCER_MINION:
            // The minion's level picks the summoner's row: level 3 reads row 2. A level beyond the
            // summoner's table throws std::out_of_range.
            s.Size = designTable<DesignRows::Necromancer>().at(s.Level - 1).size_ske;
            // Falls through for the deploy time of 0, which both minions share.
            [[fallthrough]];
        case SOLDIER_CLASS::TREANT_MINION: s.Deploy_Time = 0; break;
        case SOLDIER_CLASS::BOMB_SHIP_MINION:
            s.Size = designTable<DesignRows::Boomship>().at(s.Level - 1).size_explode;
            s.Deploy_Time = 0.15f;
            break;
        default: return;
    }
    s.Cost = 0;
}

template <class Row>
void addBody(Ser_Soldier& s, int row) {
    // The row is the unit's place in the summary of its race, not its level, so type, mass and
    // body size are the same on all levels.
    const Row& body = designTable<Row>().at(row);
    s.SoldierType = DesignHelper::GetSoldierTypeFromString(body.type);
    s.Mass = body.mass;
    s.PhysicsBodySizeRadius = body.range;
}

void addBody(Ser_Soldier& s, const UnitClass& unit) {
    switch (unit.Race) {
        case SOLDIER_RACE::HUMAN: return addBody<DesignRows::Summary_human>(s, unit.SummaryRow);
        case SOLDIER_RACE::ELF: return addBody<DesignRows::Summary_elf>(s, unit.SummaryRow);
        case SOLDIER_RACE::ORC: return addBody<DesignRows::Summary_orc>(s, unit.SummaryRow);
        case SOLDIER_RACE::UNDEAD: return addBody<DesignRows::Summary_undead>(s, unit.SummaryRow);
        case SOLDIER_RACE::TITAN: return addBody<DesignRows::summary_titan>(s, unit.SummaryRow);
        // Without a race there is no summary table, and the body keeps the defaults of the record.
        case SOLDIER_RACE::NONE: return;
    }
}

template <class Row>
void addFigures(Ser_Soldier& s, const Row& row) {
    s.Hp = cutToInt(hitPoints(row));
    s.Speed = moveSpeed(row);
    s.RangeBack = rangeBack(row);
    s.Deploy_Time = deployTime(row);
    s.Size = size(row);
    s.Cost = cost(row);
    // Both ends get the same figure, so the damage read here has no spread.
    s.MinDamage = s.MaxDamage = cutToInt(damage(row));
}
// The archers on the wall take theirs from the wall.
void addFigures(Ser_Soldier& s, const DesignRows::Main_Tower& row) {
    // Runs after addBody, so TOWER replaces any type the summary gave. Speed, cost, deploy time
    // and RangeBack are not read and keep their defaults.
    s.SoldierType = SOLDIER_TYPE::TOWER;
    s.Hp = 100;
    s.Size = 1;
    s.MinDamage = s.MaxDamage = row.tower_dame;
}

// The colour brings its own slashes: for an elf, "/Blue/" gives "Prefabs/Chars/Elf/Blue/" and then
// the prefab's name.
std::string prefabPath(const UnitClass& unit, std::string_view colour) {
    // Indexed by the number of the race, so the order must follow SOLDIER_RACE, and a new race
    // needs an entry here.
    constexpr std::string_view kFolders[] = {"Human", "Human", "Elf", "Orc", "Undead", "Titan"};
    std::string path = "Prefabs/Chars/";
    path.reserve(64);
    path.append(kFolders[static_cast<int>(unit.Race)]).append(colour).append(unit.Prefab);
    return path;
}

template <class Row>
Ser_Soldier readUnit(SOLDIER_CLASS soldierClass, int level) {
    // Joins two sources: figures that grow with the level come from the row of the class table,
    // and names, frames and paths from the UnitClass entry. Lengths are still in pixels on return;
    // ConvertProperties changes them.
    const UnitClass& unit = unitClass(soldierClass);
    const DesignTable<Row>& table = designTable<Row>();
    Ser_Soldier s;
    s.JobClass = soldierClass;
    s.Level = level;
    // Archers stop at the last row of their table: with 5 rows, level 8 becomes level 5, and the
    // record says 5. Other classes throw std::out_of_range when the level has no row.
    if (soldierClass == SOLDIER_CLASS::BOW_MAN) s.Level = std::min(level, table.size());
    // Titans read the first row whatever their level, yet s.Level keeps the level asked for.
    const Row& row = table.at(unit.Race == SOLDIER_RACE::TITAN ? 0 : s.Level - 1);

    s.Attack_Speed = hitSpeed(row);
    s.Range = range(row);
    s.RangeFind = rangeFind(row);
    s.Target_Types = DesignHelper::GetSoldierTypesFromString(target(row));
    // The order matters: addFigures may replace the type from addBody, addOwn may replace common
    // figures, and changeMinion has the last word on size, deploy time and cost.
    addBody(s, unit);
    addFigures(s, row);
    addOwn(s, row);
    changeMinion(s);

    s.SoldierNameTxtID = unit.NameTxtID;
    s.SoldierDescriptionTxtID = unit.DescriptionTxtID;
    s.BoundRange = unit.BoundRange;
    s.AttackFrames = unit.AttackFrames;
    s.AttackDealDamageFrameIndex = unit.AttackDealDamageFrameIndex;
    s.RaiseFrameTimes = unit.RaiseFrameTimes;
    s.pathToLoadBluePrefab = prefabPath(unit, "/Blue/");
    s.pathToLoadRedPrefab = soldierClass == SOLDIER_CLASS::FREEZAGON
                                ? "Prefabs/Chars/Titan/Red/Freezgon"  // its template goes by that name
                                : prefabPath(unit, "/Red/");
    return s;
}

using Reader = Ser_Soldier (*)(int level);

// Indexed by the number of the class and filled at compile time. A class without a UNIT line keeps
// a null reader, so check before calling.
constexpr auto kReaders = [] {
    std::array<Reader, engine::enumCount<SOLDIER_CLASS>> readers{};
#define UNIT(class, race, table, row, design, talent, name, description, prefab, ...) \
    readers[static_cast<int>(SOLDIER_CLASS::class)] = DesignHelper::GetDesignSoldierClass##prefab;
#include "names/UnitClasses.def"
    return readers;
}();

// Empty but for the race when that race has no such class. Titans and the wall's archers get their race from whoever
// builds the army.
Ser_Soldier readOfRace(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level) {
    const UnitClass& unit = unitClass(soldierClass);
    Ser_Soldier s;
    // The test stands before the call because a slot may be null. The level goes on as it is; only
    // GetDesignSoldierData clamps it.
    if (unit.Class != SOLDIER_CLASS::NONE && unit.Race == race) s = kReaders[static_cast<int>(soldierClass)](level);
    // A number that is no SOLDIER_RACE is not stored either, so the record then keeps its default
    // race.
    if (race != SOLDIER_RACE::TITAN && engine::enumHas<SOLDIER_RACE>(static_cast<int>(race))) s.Race = race;
    return s;
}

}  // namespace

namespace DesignHelper {

// Defines one function for each UNIT line, the same ones kReaders points to. The prefab column
// ends the function's name, so it must be unique and fit into an identifier.
#define UNIT(class, race, table, row, design, talent, name, description, prefab, ...) \
    Ser_Soldier GetDesignSoldierClass##prefab(int level) {                            \
        return readUnit<DesignRows::table>(SOLDIER_CLASS::class, level);              \
    }
#include "names/UnitClasses.def"

// This and the five functions below return the figures as the tables have them: lengths in pixels,
// no talents applied, level not clamped.
Ser_Soldier GetDesignSoldierRaceNone(SOLDIER_CLASS c, int level) { return readOfRace(SOLDIER_RACE::NONE, c, level); }
Ser_Soldier GetDesignSoldierRaceHuman(SOLDIER_CLASS c, int level) { return readOfRace(SOLDIER_RACE::HUMAN, c, level); }
Ser_Soldier GetDesignSoldierRaceElf(SOLDIER_CLASS c, int level) { return readOfRace(SOLDIER_RACE::ELF, c, level); }
Ser_Soldier GetDesignSoldierRaceOrc(SOLDIER_CLASS c, int level) { return readOfRace(SOLDIER_RACE::ORC, c, level); }
Ser_Soldier GetDesignSoldierRaceUndead(SOLDIER_CLASS c, int level) {
    return readOfRace(SOLDIER_RACE::UNDEAD, c, level);
}
Ser_Soldier GetDesignSoldierRaceTitan(SOLDIER_CLASS c, int level) { return readOfRace(SOLDIER_RACE::TITAN, c, level); }

// The complete record: read, converted to world units, then changed by the talents of the three
// branches.
Ser_Soldier GetDesignSoldierData(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level, int talentBranchLevel1,
                                 int talentBranchLevel2, int talentBranchLevel3) {
    // Level 0 is read as 1 and level 14 as 10.
    Ser_Soldier s = readOfRace(race, soldierClass, std::clamp(level, 1, 10));
    s.State = 1;  // standing
    // Comes before the talents, so ExecuteAtGetDesign works on world units and its changes are not
    // converted again.
    ConvertProperties(s);
    int branches[] = {talentBranchLevel1, talentBranchLevel2, talentBranchLevel3};
    s.TalentExecution = TalentExecuteController({race, soldierClass, SOLDIER_SKIN_TYPE::NORMAL, branches});
    s.TalentExecution.ExecuteAtGetDesign(s);
    return s;
}

// Changes the record in place and leaves no mark, so a second call would convert the same lengths
// twice.
void ConvertProperties(Ser_Soldier& s) {
    // These lose their fraction before the conversion: 120.9 pixels count as 120. The three
    // lengths below keep theirs.
    for (float* wholePixels : {&s.Range, &s.RangeFind, &s.RangeBack, &s.Area_Attack_Radius})
        *wholePixels = VornUtil::ConvertPixelToUnit(std::floor(*wholePixels));
    for (float* pixels : {&s.Speed, &s.RangeBomb, &s.PhysicsBodySizeRadius})
        *pixels = VornUtil::ConvertPixelToUnit(*pixels);
}

// Compares the whole text. Whatever is neither "air" nor "tower", an empty text included, counts
// as GROUND.
SOLDIER_TYPE GetSoldierTypeFromString(std::string_view text) {
    return engine::equalIgnoringCase(text, "air")     ? SOLDIER_TYPE::AIR
           : engine::equalIgnoringCase(text, "tower") ? SOLDIER_TYPE::TOWER
                                                      : SOLDIER_TYPE::GROUND;
}

// Searches inside the text, so "Ground, Air" gives both types whatever stands between them. A text
// with none of the three words gives an empty set.
SoldierTypes GetSoldierTypesFromString(std::string_view text) {
    std::string lower = engine::lowerCase(text);
    SoldierTypes types;
    if (lower.find("ground") != std::string::npos) types.add(SOLDIER_TYPE::GROUND);
    if (lower.find("air") != std::string::npos) types.add(SOLDIER_TYPE::AIR);
    if (lower.find("tower") != std::string::npos) types.add(SOLDIER_TYPE::TOWER);
    return types;
}

}  // namespace DesignHelper
