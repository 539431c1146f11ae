#include "battle/client/ViewCommands.h"

#include <array>
#include <variant>

#include "battle/client/ClientBowman.h"
#include "battle/client/ClientCannon.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/IBattleScreen.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/session/GameManagerController.h"
#include "engine/base/Json.h"

using engine::Vec2;
using engine::Vec3;

namespace {

// The parameters of a command, by their place in the list.
struct Call {
    KingdomManagerClient& client;
    const Command& command;

    std::size_t count() const { return command.Parameters.size(); }
    int number(std::size_t i) const { return command.at(i).asInt(); }
    std::string text(std::size_t i) const { return command.at(i).asText(); }
    template <class E>
    E member(std::size_t i) const {
        return command.at(i).asEnum<E>();
    }
    // Where the host has a skill begin or end, from x and y at i: as it says it, in its own field.
    Vec2 hostPlace(std::size_t i) const { return {command.at(i).asFloat(), command.at(i + 1).asFloat()}; }
    // A place or direction on this device's field, from x and y at i.
    Vec2 vector(std::size_t i) const {
        return {command.at(i).asFloat() * client.WorldScale.x, command.at(i + 1).asFloat()};
    }
    ClientKingdom* kingdom(std::size_t i) const { return client.GetKingdom(text(i)); }
    // From a client id at i, and the ids of team and unit behind it.
    ClientSoldier* unit(std::size_t i) const {
        ClientKingdom* side = kingdom(i);
        return side ? side->GetSoldierFromKingdom(number(i + 1), number(i + 2)) : nullptr;
    }
    // A unit or a building of the side named at i; the ids of what it is not are negative.
    IClientBattleObject* target(std::size_t i, std::size_t team, std::size_t soldier, std::size_t building) const {
        ClientKingdom* side = kingdom(i);
        if (!side) return nullptr;
        if (ClientPillar* pillar = side->pillar(number(building))) return pillar;
        return side->GetSoldierFromKingdom(number(team), number(soldier));
    }
    bool isHome(std::size_t i) const { return GameManagerController::Instance->GetIsHome(text(i)); }
};

// ---- teams and kingdoms ----

// The player has shown his own team since he let go of the card; all others are new.
void startDeploy(ClientKingdom& kingdom, const Call& call) {
    const auto race = call.member<SOLDIER_RACE>(3);
    const auto soldierClass = call.member<SOLDIER_CLASS>(4);
    IBattleScreen& screen = IBattleScreen::current();
    ClientTeamSoldier* team = kingdom.IsHome() ? screen.PullPendingClientTeam(call.number(1)) : nullptr;
    if (team)
        kingdom.AddNewTeam(*team);
    else
        team = &kingdom.AddNewTeam(race, soldierClass, call.number(5), call.vector(6));
    team->SetTeamID(call.number(2));
    team->SetDeployState();
    screen.ShowHiddenCard(kingdom.ClientID(), race, soldierClass);
}

void setTeamTarget(ClientTeamSoldier& team, const Call& call) {
    IClientBattleObject* target = call.target(4, 5, 6, 7);
    if (target || !call.kingdom(4)) team.SetTarget(target, call.vector(2));
}

void startBattle(ClientKingdom& kingdom, const Call& call) {
    kingdom.StartBattle();
    if (kingdom.IsHome() && call.client.EnemyKingdom()) call.client.EnemyKingdom()->StartBattle();
}

void dropCannonBall(ClientKingdom&, const Call& call) {
    for (std::size_t i = 1; i + 3 < call.count(); i += 4)
        if (ClientSoldier* unit = call.unit(i))
            unit->SetAttackInjure(0, SOLDIER_RACE::NONE, SOLDIER_CLASS::NONE, call.number(i + 3), unit->Design_Data.Hp);
}

// ---- buildings ----

void destroyPillar(ClientPillar& pillar, const Call& call) {
    pillar.Die();
    IBattleScreen::current().PlayGettingStarEffect(!call.isHome(0), pillar.IsMainPillar);
}

void injurePillar(ClientPillar& pillar, const Call& call) {
    const int hp = call.number(6), maxHp = call.number(7);
    pillar.Injure(call.number(2), hp, maxHp, call.member<SOLDIER_RACE>(4), call.member<SOLDIER_CLASS>(5));
    if (pillar.IsMainPillar) return;
    // The archers show the hit points of the wall they stand on, the first one for both.
    bool isFirst = true;
    for (ClientTeamSoldier* team : call.kingdom(0)->Army) {
        if (team->TeamBestJob != SOLDIER_CLASS::BOW_MAN || team->Soldiers.empty()) continue;
        if (auto* archer = dynamic_cast<ClientBowman*>(team->Soldiers[0])) archer->Injure(hp, maxHp, isFirst);
        isFirst = false;
    }
}

// ---- units ----

void attack(ClientSoldier& unit, const Call& call) {
    if (IClientBattleObject* target = call.target(3, 5, 6, 4)) unit.SetAttackState(*target, call.vector(7));
}

void changeTarget(ClientSoldier& unit, const Call& call) {
    if (ClientSoldier* target = call.unit(3)) unit.ChangeTarget(*target);
}

void shootVolley(ClientSoldier& unit, const Call& call) {
    if (unit.State == SOLDIER_STATE::DEATH) return;
    for (std::size_t i = 3; i + 1 < call.count(); i += 2) unit.ShotArrowToTargetPositions(call.vector(i));
}

void setPosition(ClientSoldier& unit, const Call& call) {
    const Vec3 place(call.vector(6), call.command.at(8).asFloat());
    unit.SetPositionAndVelocity(place, Vec3(call.vector(3), call.command.at(5).asFloat()));
}

void injure(ClientSoldier& unit, const Call& call) {
    unit.SetAttackInjure(call.number(3), call.member<SOLDIER_RACE>(5), call.member<SOLDIER_CLASS>(6), call.number(8),
                         call.number(9));
}

// The longer form names the giver's side too, whose talents count.
void startBuff(ClientSoldier& unit, const Call& call) {
    const std::size_t type = call.count() > 7 ? 4 : 3;
    unit.StartBuffEffect(type == 4 ? call.text(3) : "", call.member<BUFF_EFFECT_TYPE>(type),
                         call.member<SOLDIER_RACE>(type + 1), call.member<SOLDIER_CLASS>(type + 2),
                         call.number(type + 3));
}

// ---- the table ----

// Each command begins with the ids of what it is about: a side, and perhaps one of its teams, units or buildings.
using OnKingdom = void (*)(ClientKingdom&, const Call&);
using OnTeam = void (*)(ClientTeamSoldier&, const Call&);
using OnPillar = void (*)(ClientPillar&, const Call&);
using OnUnit = void (*)(ClientSoldier&, const Call&);
using Handler = std::variant<std::monostate, OnKingdom, OnTeam, OnPillar, OnUnit>;

const auto kHandlers = [] {
    std::array<Handler, engine::enumCount<COMMAND_ID>> handlers;
    auto on = [&](COMMAND_ID id, Handler handler) { handlers[static_cast<std::size_t>(id)] = handler; };
    using enum COMMAND_ID;

    on(CLIENT_SET_KINGDOM_START_BATTLE, startBattle);
    on(CLIENT_SET_TEAM_START_DEPLOY, startDeploy);
    on(CLIENT_SET_CANNON_BALL_FINDING_STATE, [](ClientKingdom& side, const Call&) { side.Cannon->SetFindingState(); });
    on(CLIENT_SET_CANNON_BALL_ATTACK_STATE, [](ClientKingdom& side, const Call& call) {
        if (ClientSoldier* target = call.unit(1)) side.Cannon->SetAttackState(*target);
    });
    on(CLIENT_CANNON_BALL_DROPPED, dropCannonBall);

    on(CLIENT_SET_PILLAR_DESTROYED, destroyPillar);
    on(CLIENT_SET_PILLAR_INJURE_STATE, injurePillar);
    on(CLIENT_SET_PILLAR_FOUND_TARGET,
       [](ClientPillar& pillar, const Call& call) { pillar.FoundTargetEnemy(call.unit(2)); });
    on(CLIENT_SET_PILLAR_LOST_TARGET, [](ClientPillar& pillar, const Call&) { pillar.FoundTargetEnemy(nullptr); });

    on(CLIENT_SET_TEAM_DEATH_STATE, [](ClientTeamSoldier& team, const Call&) { team.SetDeathState(); });
    on(CLIENT_SET_TEAM_FIGHTING_STATE, [](ClientTeamSoldier& team, const Call&) { team.SetFightingState(); });
    on(CLIENT_SET_TEAM_TARGET_DIRECTION,
       [](ClientTeamSoldier& team, const Call& call) { team.SetTargetDirection(call.vector(2)); });
    on(CLIENT_SET_TEAM_TARGET, setTeamTarget);
    on(CLIENT_SET_TEAM_ARRANGE,
       [](ClientTeamSoldier& team, const Call& call) { team.SortTeam(call.command.at(2).asFloat()); });

    on(CLIENT_SET_SOLDIER_FIND_STATE, [](ClientSoldier& unit, const Call&) { unit.SetFindState(); });
    on(CLIENT_SET_SOILDER_ATTACK_STATE, attack);
    on(CLIENT_SET_SOLDIER_STAND_STATE, [](ClientSoldier& unit, const Call&) { unit.SettleDown(); });
    on(CLIENT_SET_SOLDIER_DEPLOY_STATE, [](ClientSoldier& unit, const Call&) { unit.SetDeployState(); });
    on(CLIENT_SET_SOLDIER_DEATH_STATE, [](ClientSoldier& unit, const Call&) { unit.SetDeathState(); });
    on(CLIENT_SET_SOLDIER_INJURE_STATE, injure);
    on(CLIENT_SET_SOLDIER_SKILL_STATE,
       [](ClientSoldier& unit, const Call& call) { unit.StartSkill(call.hostPlace(3)); });
    on(CLIENT_SET_SOLDIER_END_SKILL_STATE,
       [](ClientSoldier& unit, const Call& call) { unit.EndSkill(call.hostPlace(3)); });
    on(CLIENT_SET_SOLDIER_BUFF_EFFECT, startBuff);
    on(CLIENT_SET_SOLDIER_REMOVE_BUFF_EFFECT,
       [](ClientSoldier& unit, const Call& call) { unit.RemoveBuffEffect(call.member<BUFF_EFFECT_TYPE>(3)); });
    on(CLIENT_SET_SOLDIER_TARGET, [](ClientSoldier& unit, const Call& call) {
        unit.SetTarget(call.vector(3), call.vector(5), call.target(7, 8, 9, 10));
    });
    on(CLIENT_SET_SOLDIER_LOSE_TARGET, [](ClientSoldier& unit, const Call&) { unit.SetOnLoseTarget(); });
    on(CLIENT_SET_SOLDIER_CHANGE_TARGET, changeTarget);
    on(CLIENT_SET_SOLDIER_FETCHER_TARGETS, shootVolley);
    on(CLIENT_SET_SOLDIER_HUNTRESS_TARGETS, shootVolley);
    on(CLIENT_SET_SOILDER_POSITION_VELOCITY, setPosition);
    on(CLIENT_SET_SOLDIER_SPEARMAN_RESET_CHAINS, [](ClientSoldier& unit, const Call&) { unit.ResetChainsShot(); });
    on(CLIENT_SET_SOLDIER_DONE_ATTACK, [](ClientSoldier& unit, const Call&) { unit.OnServerSoldierDoneAttack(); });
    on(CLIENT_REFRESH_HP, [](ClientSoldier& unit, const Call& call) { unit.RefreshHp(call.number(3)); });
    return handlers;
}();

struct Apply {
    const Call& call;

    void operator()(std::monostate) const {}
    void operator()(OnKingdom handle) const {
        if (ClientKingdom* kingdom = call.kingdom(0)) handle(*kingdom, call);
    }
    void operator()(OnTeam handle) const {
        ClientKingdom* kingdom = call.kingdom(0);
        if (ClientTeamSoldier* team = kingdom ? kingdom->GetTeamSoldierFromKingdom(call.number(1)) : nullptr)
            handle(*team, call);
    }
    void operator()(OnPillar handle) const {
        ClientKingdom* kingdom = call.kingdom(0);
        if (ClientPillar* pillar = kingdom ? kingdom->pillar(call.number(1)) : nullptr) handle(*pillar, call);
    }
    void operator()(OnUnit handle) const {
        if (ClientSoldier* unit = call.unit(0)) handle(*unit, call);
    }
};

// The whole state, for a device that has lost track.
void importSnapshot(KingdomManagerClient& client, const std::string& text) {
    std::string reason;
    auto data = engine::json::fromText<KingdomManagerJSONData>(text, &reason);
    if (!data) throw CommandError("the snapshot cannot be read: " + reason);
    for (const KingdomJSONData& entry : data->Kingdoms)
        if (ClientKingdom* kingdom = client.GetKingdom(entry.ClientID)) kingdom->ImportNetworkData(entry);
}

}  // namespace

void applyToViews(KingdomManagerClient& client, const Command& command) {
    const Call call{client, command};
    if (command.CommandID == COMMAND_ID::CLIENT_TALENT_SKILL_ACTIVE) {
        if (ClientSoldier* unit = call.unit(2))
            unit->ActiveTalentSkillAtClient(call.member<TALENT_SKILL_ACTIVE_PLACE_ID>(0), call.member<TALENT_ID>(1));
    } else if (command.CommandID == COMMAND_ID::CLIENT_SET_GAME_STATE_DATA) {
        if (!GameManagerController::Instance->GetIsHost()) importSnapshot(client, call.text(0));
    } else {
        std::visit(Apply{call}, kHandlers[static_cast<std::size_t>(command.CommandID)]);
    }
}
