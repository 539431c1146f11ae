#pragma once
// Everything that happens in a battle is a command: an id and a list of parameters.
//
// Inputs (a player's or the computer opponent's decisions) go to the host; the host model answers with view commands.
// The own view takes commands as they are; only the record and the other device need their text.
#include <initializer_list>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "battle/protocol/BattleTypes.h"
#include "engine/base/Text.h"

NAMED_ENUM(COMMAND_ID, INITIALIZE, READY, READY_TO_FIGHT, NEW_KINGDOM_JOIN, DEPLOY_COMPLETE, SPAWN_ARMY,
           SPAWN_ARMY_AND_UPDATE_POSITION, COMPLETE_BATTLE, KINGDOM_UPGRADE, UPDATE_STAMINA_PROCESS, CLIENT_SET_UPGRADE,
           CLIENT_SET_AVAIBLE_UPGRADE, CLIENT_READY_START_BATTLE, CLIENT_SET_KINGDOM_START_BATTLE,
           CLIENT_SET_KINGDOM_CRUSH, CLIENT_SET_PILLAR_DESTROYED, CLIENT_SET_PILLAR_MAIN_DESTROYED,
           CLIENT_SET_PILLAR_FOUND_TARGET, CLIENT_SET_PILLAR_LOST_TARGET, CLIENT_SET_PILLAR_INJURE_STATE,
           CLIENT_SET_SOLDIER_FIND_STATE, CLIENT_SET_SOILDER_ATTACK_STATE, CLIENT_SET_SOLDIER_STAND_STATE,
           CLIENT_SET_SOLDIER_DEPLOY_STATE, CLIENT_SET_SOLDIER_DEATH_STATE, CLIENT_SET_SOLDIER_INJURE_STATE,
           CLIENT_SET_SOLDIER_SKILL_STATE, CLIENT_SET_SOLDIER_END_SKILL_STATE, CLIENT_SET_SOLDIER_BUFF_EFFECT,
           CLIENT_SET_SOLDIER_REMOVE_BUFF_EFFECT, CLIENT_SET_SOLDIER_TARGET, CLIENT_SET_SOLDIER_LOSE_TARGET,
           CLIENT_SET_SOLDIER_CHANGE_TARGET, CLIENT_SET_SOLDIER_FETCHER_TARGETS, CLIENT_SET_SOILDER_POSITION_VELOCITY,
           CLIENT_SET_SOLDIER_SPEARMAN_RESET_CHAINS, CLIENT_SET_SOLDIER_DONE_ATTACK, CLIENT_SET_TEAM_DEATH_STATE,
           CLIENT_SET_TEAM_FIGHTING_STATE, CLIENT_SET_TEAM_TARGET_DIRECTION, CLIENT_SET_TEAM_TARGET,
           CLIENT_SET_TEAM_ARRANGE, CLIENT_SET_TEAM_START_DEPLOY, CLIENT_SET_TEAM_START_DEPLOY_AND_UPDATE_POS,
           CLIENT_SET_GAME_STATE_DATA, CLIENT_SET_UPDATE_STAMINA_PROCESS, CLIENT_SET_CANNON_BALL_FINDING_STATE,
           CLIENT_SET_CANNON_BALL_ATTACK_STATE, CLIENT_CANNON_BALL_DROPPED, CLIENT_STATISTICS_KILL_SOLDIER,
           CLIENT_STATISTICS_DMG_BUILDING, CLIENT_TALENT_SKILL_ACTIVE, CLIENT_REFRESH_HP,
           CLIENT_SET_SOLDIER_HUNTRESS_TARGETS)

// One parameter: a whole number, a real one, a flag, a text, or an enumeration. The readers take the value
// or its text alike and throw CommandError where the text is no such value; whoever dispatches the command catches it.
struct CommandError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

class Parameter {
public:
    Parameter(int value) : value_(value) {}
    Parameter(float value) : value_(value) {}
    Parameter(bool value) : value_(value) {}
    Parameter(std::string value) : value_(std::move(value)) {}
    Parameter(const char* value) : value_(std::string(value)) {}
    template <engine::NamedEnum E>
    Parameter(E value) : value_(static_cast<int>(value)) {
        if constexpr (kTravelsByName<E>) value_ = engine::enumName(value);
    }

    int asInt() const;
    float asFloat() const;
    bool asBool() const;
    std::string asText() const;
    template <engine::NamedEnum E>
    E asEnum() const {
        if (const int* number = std::get_if<int>(&value_); number && engine::enumHas<E>(*number))
            return static_cast<E>(*number);
        if (auto member = engine::enumFromText<E>(asText())) return *member;
        fail("a member of an enumeration");
    }
    void appendTo(std::string& out) const;  // its text, as it travels
    bool isText() const { return std::holds_alternative<std::string>(value_); }

private:
    [[noreturn]] void fail(std::string_view wanted) const;
    std::variant<int, float, bool, std::string_view, std::string> value_;  // string_view: the name of a member
};

struct Command {
    COMMAND_ID CommandID = COMMAND_ID::INITIALIZE;
    std::vector<Parameter> Parameters;

    // A parameter that must be there.
    const Parameter& at(std::size_t index) const;
};
