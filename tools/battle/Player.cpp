/*
 * Decides what one side of a battle does in each update, and drives the opponent that joins at the
 * host. A side with a script plays its moves in order and never gets to the random rule; a side
 * without one keeps a single wish and tries it until the deploy succeeds. Both ways go through
 * deploy, which takes cost and stamina from the kingdom of that side. AwayPlayer adds the messages
 * to the host: join first, then startFight.
 */
#include "tools/battle/Player.h"

#include <algorithm>

#include "battle/model/FieldGeometry.h"
#include "battle/model/HostServerGameManager.h"
#include "battle/session/NetworkServerController.h"
#include "battle/session/PlayerOrders.h"

namespace {
constexpr int kAwayID = 10, kNoPing = 100000;
const std::string kAwayClient = "10";
constexpr float kTeamWidth = 0.8f;  // room that a team needs around its place
constexpr float kSavingTime = 20;   // seconds: enough stamina for an upgrade
}  // namespace

// The two sides of one battle draw from different dice: seed 3 gives 6 for home and 7 for away,
// seed 4 gives 8 and 9, so no two battles share a stream either.
Player::Player(Side side, const BattleOptions& options)
    : side_(side),
      deck_(side == Side::HOME ? options.deck : options.opponent.value_or(Deck())),
      dice_(options.seed * 2 + (side == Side::HOME ? 0 : 1)) {
    std::ranges::copy_if(options.script, std::back_inserter(script_),
                         [side](const Move& move) { return move.side == side; });
}

void Player::update(GameManagerController& battle) {
    if (!script_.empty()) {
        // A refused move returns before next_ moves on, so it is tried again in the next update
        // and the moves behind it wait, even when their time has come.
        while (next_ < script_.size() && script_[next_].time <= battle.Pace.BattleTimeManager.BattleTime) {
            const Move& move = script_[next_];
            if (!(move.card ? deploy(battle, *move.card, move.place) : upgradeKingdom(battle, kingdom(battle)))) return;
            ++next_;
        }
        return;
    }
    const float time = battle.Pace.BattleTimeManager.BattleTime;
    const KingdomEconomy& own = kingdom(battle);
    // Tried before the saving time is looked at, so an upgrade ends the saving at once.
    if (upgradeKingdom(battle, own)) savesUntil_ = 0;
    if (time < savesUntil_) return;
    if (!wish_) wish_ = deck_[static_cast<std::size_t>(dice_.below(0, static_cast<int>(deck_.size())))];
    if (static_cast<float>(costOf(*wish_, own)) > own.StaminaManager.GetMaxStamina())
        return wish_.reset();  // he would wait for ever
    if (!deploy(battle, *wish_, somePlace())) return;
    wish_.reset();
    if (dice_.chance(10)) savesUntil_ = time + kSavingTime;
}

const KingdomEconomy& Player::kingdom(GameManagerController& battle) const {
    if (side_ == Side::HOME) return *battle.Sides.home();
    return *battle.host()->GetKingdom(kAwayClient);
}

bool Player::deploy(GameManagerController& battle, const CharacterSoldierKind& card, engine::Vec2 place) {
    const KingdomEconomy& own = kingdom(battle);
    return own.canPay(costOf(card, own)) && deployArmy(battle, own, card.SoldierRace, card.SoldierClass, place);
}

int Player::costOf(const CharacterSoldierKind& card, const KingdomEconomy& kingdom) {
    // The level is part of the key, so after an upgrade the cost is worked out anew.
    const auto [known, isNew] = costs_.try_emplace({card.SoldierClass, kingdom.Level});
    if (isNew) known->second = kingdom.design(card.SoldierRace, card.SoldierClass).Cost;
    return known->second;
}

engine::Vec2 Player::somePlace() {
    const FieldGeometry& field = FieldGeometry::get();
    for (;;) {
        // The place is drawn and tested on the home half, then mirrored for the away side: x = -3
        // becomes 3.
        engine::Vec2 place{dice_.real(field.BoxField.min.x, field.MinLimitPos),
                           dice_.real(field.BoxField.min.y, field.BoxField.max.y)};
        if (field.CheckSoldierIntersectWithFence({place.x, place.y, 0}, kTeamWidth)) continue;
        return {side_ == Side::HOME ? place.x : -place.x, place.y};
    }
}

void AwayPlayer::join(GameManagerController& battle) {
    battle.NetworkServer_GC->CompareIdentify(kAwayID, kNoPing);
    KingdomJoin join;
    join.ClientID = kAwayClient;
    join.Name = "Away";
    join.PlayerLevel = options_.level;
    join.MiniMap = options_.map;
    join.Deck = *options_.opponent;
    battle.NetworkServer_GC->ExecuteOnHost(join);
    battle.NetworkServer_GC->ExecuteOnHost(Ready{kAwayClient, join.Name});
}

void AwayPlayer::startFight(GameManagerController& battle) {
    battle.NetworkServer_GC->ExecuteOnHost(ReadyToFight{kAwayClient});
}
