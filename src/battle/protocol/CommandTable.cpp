#include "battle/protocol/CommandTable.h"

#include <array>
#include <cmath>

#include "battle/protocol/BattleTypes.h"
#include "names/Enumerations.h"

namespace {

// t text, i whole number, f real number, b flag; r race, c class, s skin, m map: members by their numbers;
// P place and T id of a talent: members by their names. What follows "?" may be left out, what follows "*" comes any
// number of times. Behind "|" stands a longer form, for commands with more parameters than the first one has.
constexpr auto kForms = [] {
    std::array<CommandForm, engine::enumCount<COMMAND_ID>> forms;
    auto set = [&](COMMAND_DIRECTION direction, COMMAND_ID id, std::string_view parameters) {
        forms[static_cast<std::size_t>(id)] = {direction, parameters};
    };
    using enum COMMAND_ID;
    constexpr auto INPUT = COMMAND_DIRECTION::INPUT, VIEW = COMMAND_DIRECTION::VIEW;

    set(INPUT, READY, "tt");
    set(INPUT, READY_TO_FIGHT, "t");
    set(INPUT, NEW_KINGDOM_JOIN, "tibtitimtircrcrcrcrc?sssss");
    set(INPUT, DEPLOY_COMPLETE, "ti");
    set(INPUT, SPAWN_ARMY, "tircifff");
    set(INPUT, KINGDOM_UPGRADE, "t");
    set(INPUT, UPDATE_STAMINA_PROCESS, "tff");

    set(VIEW, CLIENT_SET_UPGRADE, "ti");
    set(VIEW, CLIENT_SET_AVAIBLE_UPGRADE, "tb");
    set(VIEW, CLIENT_READY_START_BATTLE, "tt");
    set(VIEW, CLIENT_SET_KINGDOM_START_BATTLE, "t");
    set(VIEW, CLIENT_SET_PILLAR_DESTROYED, "ti");
    set(VIEW, CLIENT_SET_PILLAR_MAIN_DESTROYED, "titi");
    set(VIEW, CLIENT_SET_PILLAR_FOUND_TARGET, "titii");
    set(VIEW, CLIENT_SET_PILLAR_LOST_TARGET, "ti");
    set(VIEW, CLIENT_SET_PILLAR_INJURE_STATE, "tiibrcii");
    set(VIEW, CLIENT_SET_SOLDIER_FIND_STATE, "tii");
    set(VIEW, CLIENT_SET_SOILDER_ATTACK_STATE, "tiitiiiff");
    set(VIEW, CLIENT_SET_SOLDIER_STAND_STATE, "tii");
    set(VIEW, CLIENT_SET_SOLDIER_DEPLOY_STATE, "tii");
    set(VIEW, CLIENT_SET_SOLDIER_DEATH_STATE, "tii");
    set(VIEW, CLIENT_SET_SOLDIER_INJURE_STATE, "tiiibrciii");
    set(VIEW, CLIENT_SET_SOLDIER_SKILL_STATE, "tiiff");
    set(VIEW, CLIENT_SET_SOLDIER_END_SKILL_STATE, "tiiff");
    set(VIEW, CLIENT_SET_SOLDIER_BUFF_EFFECT, "tiiirci|tiitirci");
    set(VIEW, CLIENT_SET_SOLDIER_REMOVE_BUFF_EFFECT, "tiii");
    set(VIEW, CLIENT_SET_SOLDIER_TARGET, "tiifffftiii");
    set(VIEW, CLIENT_SET_SOLDIER_LOSE_TARGET, "tii");
    set(VIEW, CLIENT_SET_SOLDIER_CHANGE_TARGET, "tiitii");
    set(VIEW, CLIENT_SET_SOLDIER_FETCHER_TARGETS, "tii*ff");
    set(VIEW, CLIENT_SET_SOILDER_POSITION_VELOCITY, "tiiffffff");
    set(VIEW, CLIENT_SET_SOLDIER_SPEARMAN_RESET_CHAINS, "tii");
    set(VIEW, CLIENT_SET_SOLDIER_DONE_ATTACK, "tii");
    set(VIEW, CLIENT_SET_TEAM_DEATH_STATE, "ti");
    set(VIEW, CLIENT_SET_TEAM_FIGHTING_STATE, "ti");
    set(VIEW, CLIENT_SET_TEAM_TARGET_DIRECTION, "tiff");
    set(VIEW, CLIENT_SET_TEAM_TARGET, "tifftiii");
    set(VIEW, CLIENT_SET_TEAM_ARRANGE, "tif");
    set(VIEW, CLIENT_SET_TEAM_START_DEPLOY, "tiircifff");
    set(VIEW, CLIENT_SET_GAME_STATE_DATA, "t");
    set(VIEW, CLIENT_SET_UPDATE_STAMINA_PROCESS, "tff");
    set(VIEW, CLIENT_SET_CANNON_BALL_FINDING_STATE, "t");
    set(VIEW, CLIENT_SET_CANNON_BALL_ATTACK_STATE, "ttii");
    set(VIEW, CLIENT_CANNON_BALL_DROPPED, "t*tiii");
    set(VIEW, CLIENT_STATISTICS_KILL_SOLDIER, "tiii");
    set(VIEW, CLIENT_STATISTICS_DMG_BUILDING, "tiii");
    set(VIEW, CLIENT_TALENT_SKILL_ACTIVE, "PTtiitiii");
    set(VIEW, CLIENT_REFRESH_HP, "tiii");
    set(VIEW, CLIENT_SET_SOLDIER_HUNTRESS_TARGETS, "tiiffff");
    return forms;
}();

constexpr float kLargest = 1'000'000;  // no place, direction or amount of a battle comes near it

template <class E>
Parameter byNumber(const Parameter& parameter) {
    return static_cast<int>(parameter.asEnum<E>());
}

Parameter readAs(char kind, const Parameter& parameter) {
    switch (kind) {
        case 'i': return parameter.asInt();
        case 'f': {
            float value = parameter.asFloat();
            if (!(std::abs(value) <= kLargest)) throw CommandError(engine::join(value, " is too large"));
            return value;
        }
        case 'b': return parameter.asBool();
        case 'r': return byNumber<SOLDIER_RACE>(parameter);
        case 'c': return byNumber<SOLDIER_CLASS>(parameter);
        case 's': return byNumber<SOLDIER_SKIN_TYPE>(parameter);
        case 'm': return byNumber<MINI_MAP>(parameter);
        case 'P': return parameter.asEnum<TALENT_SKILL_ACTIVE_PLACE_ID>();
        case 'T': return parameter.asEnum<TALENT_ID>();
        default: return parameter;
    }
}

}  // namespace

const CommandForm& commandForm(COMMAND_ID id) { return kForms[static_cast<std::size_t>(id)]; }

void readParameters(Command& command) {
    const CommandForm& form = commandForm(command.CommandID);
    if (form.Direction == COMMAND_DIRECTION::NONE) throw CommandError("is never sent");
    std::string_view kinds = form.Parameters;
    std::vector<Parameter>& parameters = command.Parameters;
    if (std::size_t end = kinds.find('|'); end != std::string_view::npos)
        kinds = parameters.size() > end ? kinds.substr(end + 1) : kinds.substr(0, end);

    std::size_t at = 0, again = std::string_view::npos;  // where a repeated part begins
    for (std::size_t i = 0; i < parameters.size(); ++i) {
        if (at < kinds.size() && kinds[at] == '?') ++at;
        if (at < kinds.size() && kinds[at] == '*') again = ++at;
        if (at == kinds.size()) {
            if (again == std::string_view::npos) throw CommandError("has too many parameters");
            at = again;
        }
        parameters[i] = readAs(kinds[at++], parameters[i]);
    }
    bool mayEnd = at == kinds.size() || kinds[at] == '?' || kinds[at] == '*';
    if (!mayEnd) throw CommandError("has too few parameters");
}
