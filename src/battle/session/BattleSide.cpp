#include "battle/session/BattleSide.h"

#include <utility>

#include "design/DesignHelper.h"
#include "names/GameSettings.h"

BattleSide::BattleSide(const KingdomJoin& join, bool isHome)
    : KingdomJoin(join),
      IsHome(isHome),
      StaminaManager(ClientID, DesignHelper::GetDesignOverall(1)),
      UpgradeManager(ClientID, DesignHelper::GetDesignOverall(1)) {}

const CharacterSoldierKind* BattleSide::card(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const {
    for (const CharacterSoldierKind& kind : Deck)
        if (kind.SoldierRace == race && kind.SoldierClass == soldierClass) return &kind;
    return nullptr;
}

std::vector<CharacterSoldierKind> BattleSide::SoldierKinds() const {
    std::vector<CharacterSoldierKind> kinds(Deck.begin(), Deck.end());
    kinds.emplace_back(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::BOW_MAN);
    return kinds;
}

Ser_Soldier BattleSide::design(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level) const {
    const CharacterSoldierKind* own = card(race, soldierClass);
    std::array<int, 3> branches = own ? own->TalentBranchSelectedIndices : std::array<int, 3>{};
    return DesignHelper::GetDesignSoldierData(race, soldierClass, level, branches[0], branches[1], branches[2]);
}

void BattleSide::upgrade() { raiseLevel(false); }

void BattleSide::raiseLevel(bool isTutorial) {
    if (Level >= GAME_SETTING::MAX_LEVEL) return;
    if (!isTutorial) StaminaManager.SpendStamina(UpgradeManager.EnergyUpgrade);
    ++Level;
    Ser_OverallParameters next = DesignHelper::GetDesignOverall(Level);
    StaminaManager.Upgrade(next);
    if (isTutorial)
        UpgradeManager.AssignValuesForTut(next);
    else
        UpgradeManager.AssignValues(next);
    if (Level == GAME_SETTING::MAX_LEVEL) UpgradeManager.StopRunning();
}

BattleSide* BattleSides::find(std::string_view clientID) const {
    for (BattleSide* side : {home(), enemy()})
        if (side && side->ClientID == clientID) return side;
    return nullptr;
}

void BattleSides::join(const KingdomJoin& join) {
    bool isHome = join.ClientID == homeID_;
    std::unique_ptr<BattleSide>& side = isHome ? home_ : enemy_;
    if (!side) side = std::make_unique<BattleSide>(join, isHome);
}

void BattleSides::startClocks() {
    for (BattleSide* side : {home(), enemy()}) {
        if (!side) continue;
        side->StaminaManager.StartRunning();
        side->UpgradeManager.StartRunning();
    }
}

void BattleSides::update(float updateTime) {
    for (BattleSide* side : {home(), enemy()}) {
        if (!side) continue;
        side->StaminaManager.UpdateStamina(updateTime);
        if (side->IsHome) side->StaminaManager.UpdateSyncStamina(updateTime);
        side->UpgradeManager.UpdateUpgradeObject(updateTime);
    }
}

void BattleSides::apply(const Command& command) {
    using enum COMMAND_ID;
    COMMAND_ID id = command.CommandID;
    if (id == NEW_KINGDOM_JOIN) return join(KingdomJoin(command));
    if (id == CLIENT_READY_START_BATTLE) {
        if (GAME_SETTING::GAME_MODE == GAME_MODE::TUTORIAL && home_) home_->raiseLevel(true);
        return;
    }
    // The rest is about one side, and most commands are about its units.
    if (id != CLIENT_SET_UPGRADE && id != CLIENT_SET_AVAIBLE_UPGRADE && id != CLIENT_SET_PILLAR_DESTROYED &&
        id != CLIENT_SET_TEAM_START_DEPLOY && id != CLIENT_SET_UPDATE_STAMINA_PROCESS)
        return;
    BattleSide* side = find(command.at(0).asText());
    if (!side) return;
    if (id == CLIENT_SET_UPGRADE) {
        // This device's own side has gone up already, when its player asked for it.
        if (side->Level < command.at(1).asInt()) side->upgrade();
    } else if (id == CLIENT_SET_AVAIBLE_UPGRADE) {
        side->ServerUpgradeAvaible = command.at(1).asBool();
    } else if (id == CLIENT_SET_PILLAR_DESTROYED) {
        const int building = command.at(1).asInt();
        if (building != 0 && building != 1) return;
        const bool isFalling = std::exchange(building == 0 ? side->HasCastle : side->HasWall, false);
        if (BattleSide* other = side->IsHome ? enemy() : home(); other && isFalling) ++other->Scores;
    } else if (id == CLIENT_SET_TEAM_START_DEPLOY) {
        // What the own player deploys is paid when he lets go of the card.
        bool isPaid = side->IsHome && GAME_SETTING::GAME_MODE != GAME_MODE::REPLAY;
        if (!isPaid)
            side->StaminaManager.SpendStamina(side->design(command.at(3).asEnum<SOLDIER_RACE>(),
                                                           command.at(4).asEnum<SOLDIER_CLASS>(), command.at(5).asInt())
                                                  .Cost);
    } else if (!side->IsHome) {
        side->StaminaManager.RefreshStamina(command.at(1).asFloat(), command.at(2).asFloat());
    }
}
