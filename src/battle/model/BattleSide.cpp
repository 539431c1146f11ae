#include "battle/model/BattleSide.h"

#include <utility>

#include "battle/protocol/Command.h"
#include "names/GameSettings.h"

std::vector<CharacterSoldierKind> BattleSide::SoldierKinds() const {
    std::vector<CharacterSoldierKind> kinds(Deck.begin(), Deck.end());
    kinds.emplace_back(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::BOW_MAN);
    return kinds;
}

void BattleSide::rise(bool isGift) {
    if (raiseLevel(isGift) && Level == GAME_SETTING::MAX_LEVEL) UpgradeManager.StopRunning();
}

engine::Checked<BattleSide> BattleSides::find(std::string_view clientID) const {
    for (BattleSide* side : {home(), enemy()})
        if (side && side->ClientID == clientID) return side;
    return nullptr;
}

void BattleSides::startClocks() {
    for (BattleSide* side : {home(), enemy()})
        if (side) side->startClocks();
}

void BattleSides::update(float updateTime) {
    for (BattleSide* side : {home(), enemy()}) {
        if (!side) continue;
        side->StaminaManager.UpdateStamina(updateTime);
        side->UpgradeManager.UpdateUpgradeObject(updateTime);
    }
}

void BattleSides::apply(const Command& command) {
    std::visit(
        [this](const auto& record) {
            if constexpr (requires { on(record); }) on(record);
        },
        command);
}

void BattleSides::on(const KingdomJoin& join) {
    bool isHome = join.ClientID == homeID_;
    std::unique_ptr<BattleSide>& side = isHome ? home_ : enemy_;
    if (!side) side = std::make_unique<BattleSide>(join, isHome);
}

void BattleSides::on(const BattleReady&) {
    if (Kind.isLesson() && home_) home_->rise(true);
}

// This device's own side has gone up already, when its player asked for it.
void BattleSides::on(const KingdomUpgraded& command) {
    BattleSide* side = find(command.ClientID);
    if (side && side->Level < command.Level) side->upgrade();
}

void BattleSides::on(const UpgradeAvailable& command) {
    if (BattleSide* side = find(command.ClientID)) side->ServerUpgradeAvaible = command.IsAvailable;
}

void BattleSides::on(const PillarDestroyed& command) {
    BattleSide* side = find(command.Pillar.ClientID);
    const int building = command.Pillar.PillarID;
    if (!side || (building != 0 && building != 1)) return;
    const bool isFalling = std::exchange(building == 0 ? side->HasCastle : side->HasWall, false);
    if (BattleSide* other = side->IsHome ? enemy() : home(); other && isFalling) ++other->Scores;
}

// What the own player deploys is paid when he lets go of the card.
void BattleSides::on(const TeamStartDeploy& command) {
    BattleSide* side = find(command.ClientID);
    if (!side || (side->IsHome && !Kind.isReplay())) return;
    side->pay(side->design(command.Race, command.Class, command.Level).Cost);
}

void BattleSides::on(const StaminaUpdate& command) {
    BattleSide* side = find(command.ClientID);
    if (side && !side->IsHome) side->StaminaManager.RefreshStamina(command.Stamina, command.ClockValue);
}
