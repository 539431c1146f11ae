#pragma once
// Everything that happens in a battle is a command, and each command is a record of its own.
//
// Inputs (a player's or the computer opponent's decisions) go to the host; the host model answers with view commands.
// A record lists its fields in the order in which they travel. Model, views and tests read the record itself; only the
// record of a battle and the other device need text, see CommandText.h.
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "battle/protocol/BattleTypes.h"
#include "battle/protocol/KingdomJoin.h"
#include "battle/protocol/References.h"
#include "engine/base/Vec.h"
#include "names/Enumerations.h"

// A command that says no more than whom it is about.
template <COMMAND_ID id, bool isInput = false>
struct KingdomCommand {
    static constexpr COMMAND_ID ID = id;
    static constexpr bool IS_INPUT = isInput;
    std::string ClientID;
    FIELDS(ClientID)
};
template <COMMAND_ID id, bool isInput = false>
struct TeamCommand {
    static constexpr COMMAND_ID ID = id;
    static constexpr bool IS_INPUT = isInput;
    TeamRef Team;
    FIELDS(Team)
};
template <COMMAND_ID id>
struct UnitCommand {
    static constexpr COMMAND_ID ID = id;
    UnitRef Unit;
    FIELDS(Unit)
};

// ---- inputs: each says so itself, and whose decision it is by a ClientID or a Team ----

template <class Record>
concept InputRecord = requires {
    requires Record::IS_INPUT;
};

struct Ready {
    static constexpr COMMAND_ID ID = COMMAND_ID::READY;
    static constexpr bool IS_INPUT = true;
    std::string ClientID, Name;
    FIELDS(ClientID, Name)

    void cutTexts() { Name = cutPlayerName(Name); }  // as the join has it
};
using ReadyToFight = KingdomCommand<COMMAND_ID::READY_TO_FIGHT, true>;
using DeployComplete = TeamCommand<COMMAND_ID::DEPLOY_COMPLETE, true>;
struct SpawnArmy {
    static constexpr COMMAND_ID ID = COMMAND_ID::SPAWN_ARMY;
    static constexpr bool IS_INPUT = true;
    std::string ClientID;
    int PendingID = 0;  // of the team that its player shows already
    SOLDIER_RACE Race = SOLDIER_RACE::NONE;
    SOLDIER_CLASS Class = SOLDIER_CLASS::NONE;
    int Level = 1;
    engine::Vec3 Position;
    FIELDS(ClientID, PendingID, Race, Class, Level, Position)
};
using KingdomUpgrade = KingdomCommand<COMMAND_ID::KINGDOM_UPGRADE, true>;
struct StaminaProcess {
    static constexpr COMMAND_ID ID = COMMAND_ID::UPDATE_STAMINA_PROCESS;
    static constexpr bool IS_INPUT = true;
    std::string ClientID;
    float Stamina = 0, ClockValue = 0;  // seconds of the day
    FIELDS(ClientID, Stamina, ClockValue)
};

// ---- sides and buildings ----

// What a blow takes. The hardest one of 10,000 battles took 875.
constexpr bool isPower(int power) { return power >= 0 && power <= 100'000; }

struct KingdomUpgraded {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_UPGRADE;
    std::string ClientID;
    int Level = 1;
    FIELDS(ClientID, Level)
};
struct UpgradeAvailable {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_AVAIBLE_UPGRADE;
    std::string ClientID;
    bool IsAvailable = false;
    FIELDS(ClientID, IsAvailable)
};
struct BattleReady {  // both sides are ready; begins with the versus screen
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_READY_START_BATTLE;
    std::string HomeName, OtherName;
    FIELDS(HomeName, OtherName)
};
using KingdomStartBattle = KingdomCommand<COMMAND_ID::CLIENT_SET_KINGDOM_START_BATTLE>;
struct StaminaUpdate {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_UPDATE_STAMINA_PROCESS;
    std::string ClientID;
    float Stamina = 0, ClockValue = 0;
    FIELDS(ClientID, Stamina, ClockValue)
};
struct GameStateData {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_GAME_STATE_DATA;
    static constexpr std::size_t kLongestText = 1 << 20;
    std::string Snapshot;  // see BattleSnapshot.h
    FIELDS(Snapshot)
};

struct PillarDestroyed {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_PILLAR_DESTROYED;
    PillarRef Pillar;
    FIELDS(Pillar)
};
struct BattleOver {  // a kingdom's castle has fallen
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_PILLAR_MAIN_DESTROYED;
    std::string LoserID;
    int LoserScore = 0;
    std::string WinnerID;
    int WinnerScore = 0;
    FIELDS(LoserID, LoserScore, WinnerID, WinnerScore)
};
struct PillarFoundTarget {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_PILLAR_FOUND_TARGET;
    PillarRef Pillar;
    UnitRef Target;
    FIELDS(Pillar, Target)
};
struct PillarLostTarget {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_PILLAR_LOST_TARGET;
    PillarRef Pillar;
    FIELDS(Pillar)
};
struct PillarInjure {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_PILLAR_INJURE_STATE;
    PillarRef Pillar;
    int Power = 0;
    bool IsSoldier = false;  // what hit it; race and class name its kind
    SOLDIER_RACE Race = SOLDIER_RACE::NONE;
    SOLDIER_CLASS Class = SOLDIER_CLASS::NONE;
    int Hp = 0, MaxHp = 0;
    FIELDS(Pillar, Power, IsSoldier, Race, Class, Hp, MaxHp)
    bool isPossible() const { return isPower(Power); }
};

using CannonFinding = KingdomCommand<COMMAND_ID::CLIENT_SET_CANNON_BALL_FINDING_STATE>;
struct CannonAttack {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_CANNON_BALL_ATTACK_STATE;
    std::string ClientID;
    UnitRef Target;
    FIELDS(ClientID, Target)
};
struct CannonBallDropped {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_CANNON_BALL_DROPPED;
    struct Victim {
        UnitRef Unit;
        int Hp = 0;
        FIELDS(Unit, Hp)
    };
    std::string ClientID;
    std::vector<Victim> Victims;
    FIELDS(ClientID, Victims)
};

// ---- teams ----

struct TeamStartDeploy {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_TEAM_START_DEPLOY;
    std::string ClientID;
    int PendingID = 0, TeamID = 0;
    SOLDIER_RACE Race = SOLDIER_RACE::NONE;
    SOLDIER_CLASS Class = SOLDIER_CLASS::NONE;
    int Level = 1;
    engine::Vec3 Position;
    FIELDS(ClientID, PendingID, TeamID, Race, Class, Level, Position)
};
using TeamDeath = TeamCommand<COMMAND_ID::CLIENT_SET_TEAM_DEATH_STATE>;
using TeamFighting = TeamCommand<COMMAND_ID::CLIENT_SET_TEAM_FIGHTING_STATE>;
struct TeamTargetDirection {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_TEAM_TARGET_DIRECTION;
    TeamRef Team;
    engine::Vec2 Direction;
    FIELDS(Team, Direction)
};
struct TeamTarget {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_TEAM_TARGET;
    TeamRef Team;
    engine::Vec2 Place;
    TargetRef Target;
    FIELDS(Team, Place, Target)
};
struct TeamArrange {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_TEAM_ARRANGE;
    TeamRef Team;
    float Time = 0;
    FIELDS(Team, Time)
};

// ---- units ----

using SoldierFind = UnitCommand<COMMAND_ID::CLIENT_SET_SOLDIER_FIND_STATE>;
using SoldierStand = UnitCommand<COMMAND_ID::CLIENT_SET_SOLDIER_STAND_STATE>;
using SoldierDeploy = UnitCommand<COMMAND_ID::CLIENT_SET_SOLDIER_DEPLOY_STATE>;
using SoldierDeath = UnitCommand<COMMAND_ID::CLIENT_SET_SOLDIER_DEATH_STATE>;
using SoldierLoseTarget = UnitCommand<COMMAND_ID::CLIENT_SET_SOLDIER_LOSE_TARGET>;
using SoldierDoneAttack = UnitCommand<COMMAND_ID::CLIENT_SET_SOLDIER_DONE_ATTACK>;
using SpearmanResetChains = UnitCommand<COMMAND_ID::CLIENT_SET_SOLDIER_SPEARMAN_RESET_CHAINS>;
struct SoldierAttack {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_SOILDER_ATTACK_STATE;
    UnitRef Unit;
    TargetRef Target;
    engine::Vec2 Place;  // of the unit
    FIELDS(Unit, Target.ClientID, Target.PillarID, Target.TeamID, Target.SoldierID, Place)
};
struct SoldierInjure {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_SOLDIER_INJURE_STATE;
    UnitRef Unit;
    int Power = 0;
    bool IsSoldier = false;  // what hit it; race and class name its kind, or PillarID the building
    SOLDIER_RACE Race = SOLDIER_RACE::NONE;
    SOLDIER_CLASS Class = SOLDIER_CLASS::NONE;
    int PillarID = -1;
    int Hp = 0, MaxHp = 0;
    FIELDS(Unit, Power, IsSoldier, Race, Class, PillarID, Hp, MaxHp)
};
struct SoldierSkill {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_SOLDIER_SKILL_STATE;
    UnitRef Unit;
    engine::Vec2 Place;
    FIELDS(Unit, Place)
};
struct SoldierEndSkill {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_SOLDIER_END_SKILL_STATE;
    UnitRef Unit;
    engine::Vec2 Place;
    FIELDS(Unit, Place)
};
struct SoldierBuff {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_SOLDIER_BUFF_EFFECT;
    UnitRef Unit;
    std::optional<std::string> GiverID;  // the giver's side, whose talents then count
    BUFF_EFFECT_TYPE Type = BUFF_EFFECT_TYPE::NONE;
    SOLDIER_RACE Race = SOLDIER_RACE::NONE;  // of the giver, like the next two
    SOLDIER_CLASS Class = SOLDIER_CLASS::NONE;
    int Level = 1;
    FIELDS(Unit, GiverID, Type, Race, Class, Level)
};
struct SoldierRemoveBuff {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_SOLDIER_REMOVE_BUFF_EFFECT;
    UnitRef Unit;
    BUFF_EFFECT_TYPE Type = BUFF_EFFECT_TYPE::NONE;
    FIELDS(Unit, Type)
};
struct SoldierTarget {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_SOLDIER_TARGET;
    UnitRef Unit;
    engine::Vec2 Place, Offset;
    TargetRef Target;
    FIELDS(Unit, Place, Offset, Target)
};
struct SoldierChangeTarget {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_SOLDIER_CHANGE_TARGET;
    UnitRef Unit, Target;
    FIELDS(Unit, Target)
};
struct SoldierPosition {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_SOILDER_POSITION_VELOCITY;
    UnitRef Unit;
    engine::Vec3 Velocity, Position;
    FIELDS(Unit, Velocity, Position)
};
struct FletcherTargets {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_SOLDIER_FETCHER_TARGETS;
    UnitRef Unit;
    std::vector<engine::Vec2> Places;
    FIELDS(Unit, Places)
};
struct HuntressTargets {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_SET_SOLDIER_HUNTRESS_TARGETS;
    UnitRef Unit;
    std::array<engine::Vec2, 2> Places;
    FIELDS(Unit, Places)
};
struct TalentSkillActive {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_TALENT_SKILL_ACTIVE;
    TALENT_SKILL_ACTIVE_PLACE_ID Place = TALENT_SKILL_ACTIVE_PLACE_ID::INIT;
    TALENT_ID Talent = TALENT_ID::BASE;
    UnitRef Unit;
    TargetRef Target;
    FIELDS(Place, Talent, Unit, Target)
};
struct RefreshHp {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_REFRESH_HP;
    UnitRef Unit;
    int Hp = 0;
    FIELDS(Unit, Hp)
};

// ---- statistics ----

struct StatisticsKill {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_STATISTICS_KILL_SOLDIER;
    UnitRef Unit;       // the one that killed
    int PillarID = -1;  // or the building
    FIELDS(Unit, PillarID)
};
struct StatisticsDamage {
    static constexpr COMMAND_ID ID = COMMAND_ID::CLIENT_STATISTICS_DMG_BUILDING;
    UnitRef Unit;
    int Power = 0;
    FIELDS(Unit, Power)
    bool isPossible() const { return isPower(Power); }
};

// ---- any of them ----

using AnyCommand =
    std::variant<Ready, ReadyToFight, KingdomJoin, DeployComplete, SpawnArmy, KingdomUpgrade, StaminaProcess,
                 KingdomUpgraded, UpgradeAvailable, BattleReady, KingdomStartBattle, StaminaUpdate, GameStateData,
                 PillarDestroyed, BattleOver, PillarFoundTarget, PillarLostTarget, PillarInjure, CannonFinding,
                 CannonAttack, CannonBallDropped, TeamStartDeploy, TeamDeath, TeamFighting, TeamTargetDirection,
                 TeamTarget, TeamArrange, SoldierFind, SoldierStand, SoldierDeploy, SoldierDeath, SoldierLoseTarget,
                 SoldierDoneAttack, SpearmanResetChains, SoldierAttack, SoldierInjure, SoldierSkill, SoldierEndSkill,
                 SoldierBuff, SoldierRemoveBuff, SoldierTarget, SoldierChangeTarget, SoldierPosition, FletcherTargets,
                 HuntressTargets, TalentSkillActive, RefreshHp, StatisticsKill, StatisticsDamage>;

// The copies of so many alternatives are made in one place, not in every file that passes a command on.
struct Command : AnyCommand {
    using AnyCommand::AnyCommand;
    Command();
    Command(const Command& other);
    Command(Command&& other) noexcept;
    Command& operator=(const Command& other);
    Command& operator=(Command&& other) noexcept;
    ~Command();

    COMMAND_ID id() const;
    // A decision of a player, for the host model; all others are for the views.
    bool isInput() const;
    // The record, if it is this one.
    template <class Record>
    const Record* as() const {
        return std::get_if<Record>(static_cast<const AnyCommand*>(this));
    }
};
