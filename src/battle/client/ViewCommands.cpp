#include "battle/client/ViewCommands.h"

#include "battle/client/ClientBowman.h"
#include "battle/client/ClientCannon.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/IBattleScreen.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/protocol/CommandText.h"
#include "battle/session/GameManagerController.h"
#include "engine/base/Json.h"

using engine::Vec2;
using engine::Vec3;

namespace {

// Does what one command says to what it names.
class Views {
public:
    explicit Views(KingdomManagerClient& client) : client_(client) {}

    // Nothing for what only the battle's sides, its pace or the host model are told.
    template <class Record>
    void operator()(const Record& command) const {
        if constexpr (requires { apply(command); }) {
            apply(command);
        } else if constexpr (requires { command.Unit; }) {
            ClientSoldier* soldier = unit(command.Unit);
            if constexpr (requires { on(*soldier, command); })
                if (soldier) on(*soldier, command);
        } else if constexpr (requires { command.Team; }) {
            ClientKingdom* side = kingdom(command.Team.ClientID);
            ClientTeamSoldier* team = side ? side->GetTeamSoldierFromKingdom(command.Team.TeamID) : nullptr;
            if constexpr (requires { on(*team, command); })
                if (team) on(*team, command);
        } else if constexpr (requires { command.Pillar; }) {
            ClientKingdom* side = kingdom(command.Pillar.ClientID);
            ClientPillar* pillar = side ? side->pillar(command.Pillar.PillarID) : nullptr;
            if (pillar) on(*pillar, command);
        } else if constexpr (requires { command.ClientID; }) {
            ClientKingdom* side = kingdom(command.ClientID);
            if constexpr (requires { on(*side, command); })
                if (side) on(*side, command);
        }
    }

private:
    // A place or direction on this device's field.
    Vec2 here(Vec2 place) const { return {place.x * client_.WorldScale.x, place.y}; }
    Vec3 here(Vec3 place) const { return {place.x * client_.WorldScale.x, place.y, place.z}; }
    ClientKingdom* kingdom(const std::string& clientID) const { return client_.GetKingdom(clientID); }
    ClientSoldier* unit(const UnitRef& ref) const {
        ClientKingdom* side = kingdom(ref.ClientID);
        return side ? side->GetSoldierFromKingdom(ref.TeamID, ref.SoldierID) : nullptr;
    }
    IClientBattleObject* target(const TargetRef& ref) const {
        ClientKingdom* side = kingdom(ref.ClientID);
        if (!side) return nullptr;
        if (ClientPillar* pillar = side->pillar(ref.PillarID)) return pillar;
        return side->GetSoldierFromKingdom(ref.TeamID, ref.SoldierID);
    }
    static bool isHome(const std::string& clientID) { return GameManagerController::Instance->GetIsHome(clientID); }

    // ---- teams and kingdoms ----

    // The player has shown his own team since he let go of the card; all others are new. After the end nobody drops in
    // any more.
    void on(ClientKingdom& kingdom, const TeamStartDeploy& command) const {
        if (GameManagerController::Instance->IsCompleteBattle) return;
        const auto [race, soldierClass] = std::pair(command.Race, command.Class);
        IBattleScreen& screen = IBattleScreen::current();
        ClientTeamSoldier* team = kingdom.IsHome() ? screen.PullPendingClientTeam(command.PendingID) : nullptr;
        if (team)
            kingdom.AddNewTeam(*team);
        else
            team = &kingdom.AddNewTeam(race, soldierClass, command.Level, here(command.Position).xy());
        // The own kingdom goes up before its host knows, also while a team waits for his answer.
        if (command.Level < kingdom.Level()) kingdom.raiseTeam(*team);
        team->SetTeamID(command.TeamID);
        team->SetDeployState();
        screen.ShowHiddenCard(kingdom.ClientID(), race, soldierClass);
    }
    void on(ClientKingdom& kingdom, const KingdomStartBattle&) const {
        kingdom.StartBattle();
        if (kingdom.IsHome() && client_.EnemyKingdom()) client_.EnemyKingdom()->StartBattle();
    }
    void on(ClientKingdom& kingdom, const CannonFinding&) const {
        if (kingdom.Cannon) kingdom.Cannon->SetFindingState();
    }
    void on(ClientKingdom& kingdom, const CannonAttack& command) const {
        ClientSoldier* target = unit(command.Target);
        if (target && kingdom.Cannon) kingdom.Cannon->SetAttackState(*target);
    }
    void on(ClientKingdom&, const CannonBallDropped& command) const {
        for (const CannonBallDropped::Victim& victim : command.Victims)
            if (ClientSoldier* soldier = unit(victim.Unit))
                soldier->SetAttackInjure(0, SOLDIER_RACE::NONE, SOLDIER_CLASS::NONE, victim.Hp, 0);
    }

    void on(ClientTeamSoldier& team, const TeamDeath&) const { team.SetDeathState(); }
    void on(ClientTeamSoldier& team, const TeamFighting&) const { team.SetFightingState(); }
    void on(ClientTeamSoldier& team, const TeamTargetDirection& command) const {
        team.SetTargetDirection(here(command.Direction));
    }
    void on(ClientTeamSoldier& team, const TeamTarget& command) const {
        IClientBattleObject* enemy = target(command.Target);
        if (enemy || !kingdom(command.Target.ClientID)) team.SetTarget(enemy, here(command.Place));
    }
    void on(ClientTeamSoldier& team, const TeamArrange& command) const { team.SortTeam(command.Time); }

    // ---- buildings ----

    void on(ClientPillar& pillar, const PillarDestroyed& command) const {
        if (pillar.State == PILLAR_STATE::DEATH) return;
        pillar.Die();
        if (!GameManagerController::Instance->IsCompleteBattle)
            IBattleScreen::current().PlayGettingStarEffect(!isHome(command.Pillar.ClientID), pillar.IsMainPillar);
    }
    void on(ClientPillar& pillar, const PillarInjure& command) const {
        pillar.Injure(command.Power, command.Hp, command.MaxHp, command.Race, command.Class);
        if (pillar.IsMainPillar) return;
        // The archers show the hit points of the wall they stand on, the first one for both.
        bool isFirst = true;
        for (ClientTeamSoldier* team : kingdom(command.Pillar.ClientID)->Army) {
            if (team->TeamBestJob != SOLDIER_CLASS::BOW_MAN || team->Soldiers.empty()) continue;
            if (auto* archer = dynamic_cast<ClientBowman*>(team->Soldiers[0]))
                archer->Injure(pillar.GetCurrentHp(), pillar.MaxHp, isFirst);
            isFirst = false;
        }
    }
    void on(ClientPillar& pillar, const PillarFoundTarget& command) const {
        pillar.FoundTargetEnemy(unit(command.Target));
    }
    void on(ClientPillar& pillar, const PillarLostTarget&) const { pillar.FoundTargetEnemy(nullptr); }

    // ---- units ----

    void on(ClientSoldier& unit, const SoldierFind&) const { unit.SetFindState(); }
    void on(ClientSoldier& unit, const SoldierStand&) const { unit.SettleDown(); }
    void on(ClientSoldier& unit, const SoldierDeploy&) const { unit.SetDeployState(); }
    void on(ClientSoldier& unit, const SoldierDeath&) const { unit.SetDeathState(); }
    void on(ClientSoldier& unit, const SoldierLoseTarget&) const { unit.SetOnLoseTarget(); }
    void on(ClientSoldier& unit, const SoldierDoneAttack&) const { unit.OnServerSoldierDoneAttack(); }
    void on(ClientSoldier& unit, const SpearmanResetChains&) const { unit.ResetChainsShot(); }
    void on(ClientSoldier& unit, const SoldierAttack& command) const {
        if (IClientBattleObject* enemy = target(command.Target)) unit.SetAttackState(*enemy, here(command.Place));
    }
    void on(ClientSoldier& unit, const SoldierInjure& command) const {
        unit.SetAttackInjure(command.Power, command.Race, command.Class, command.Hp, command.MaxHp);
    }
    // Where a skill begins or ends is said in the host's own field.
    void on(ClientSoldier& unit, const SoldierSkill& command) const { unit.StartSkill(command.Place); }
    void on(ClientSoldier& unit, const SoldierEndSkill& command) const { unit.EndSkill(command.Place); }
    void on(ClientSoldier& unit, const SoldierBuff& command) const {
        unit.StartBuffEffect(command.GiverID.value_or(""), command.Type, command.Race, command.Class, command.Level);
    }
    void on(ClientSoldier& unit, const SoldierRemoveBuff& command) const { unit.RemoveBuffEffect(command.Type); }
    void on(ClientSoldier& unit, const SoldierTarget& command) const {
        unit.SetTarget(here(command.Place), here(command.Offset), target(command.Target));
    }
    void on(ClientSoldier& unit, const SoldierChangeTarget& command) const {
        if (ClientSoldier* enemy = this->unit(command.Target)) unit.ChangeTarget(*enemy);
    }
    void on(ClientSoldier& unit, const SoldierPosition& command) const {
        unit.SetPositionAndVelocity(here(command.Position), here(command.Velocity));
    }
    void on(ClientSoldier& unit, const FletcherTargets& command) const { shootVolley(unit, command.Places); }
    void on(ClientSoldier& unit, const HuntressTargets& command) const { shootVolley(unit, command.Places); }
    void shootVolley(ClientSoldier& unit, std::span<const Vec2> places) const {
        if (unit.State == SOLDIER_STATE::DEATH) return;
        for (Vec2 place : places) unit.ShotArrowToTargetPositions(here(place));
    }
    void on(ClientSoldier& unit, const TalentSkillActive& command) const {
        unit.ActiveTalentSkillAtClient(command.Place, command.Talent);
    }
    void on(ClientSoldier& unit, const RefreshHp& command) const { unit.RefreshHp(command.Hp); }

    // The whole state, for a device that has lost track.
    void apply(const GameStateData& command) const {
        if (GameManagerController::Instance->GetIsHost()) return;
        std::string reason;
        auto data = engine::json::fromText<KingdomManagerJSONData>(command.Snapshot, &reason);
        if (!data) throw CommandError("the snapshot cannot be read: " + reason);
        for (const KingdomJSONData& entry : data->Kingdoms)
            if (ClientKingdom* side = kingdom(entry.ClientID)) side->ImportNetworkData(entry);
    }

    KingdomManagerClient& client_;
};

}  // namespace

void applyToViews(KingdomManagerClient& client, const Command& command) { std::visit(Views(client), command); }
