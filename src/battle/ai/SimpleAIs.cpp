/*
 * Runs simple opponents that choose a card, remember it in _SelectedIndex and hold on to it until
 * it is deployed; a negative index means that nothing is chosen. P1 decides at each update whether
 * to counter or to attack, then checks the price and deploys by itself. PhaseAI first derives a
 * state from armies, walls and the nearness of an upgrade, and its subclass turns that state into
 * a card and a place, while HandleSpawnSoldier handles the deployment. All of them share the
 * upgrade countdown and the search for their own front.
 */
#include "battle/ai/SimpleAIs.h"

#include <algorithm>

#include "battle/ai/AIManager.h"
#include "battle/model/UnitWalk.h"

using engine::Vec2;

namespace {
constexpr UnitFilter kOwn{.Side = UnitSide::OWN, .Deploying = true}, kEnemy{.Deploying = true};
}  // namespace

// Counts down only in the updates that call it, so time spent on other decisions does not bring
// the upgrade closer.
void SimpleAI::HandleUpgrade(float updateTime) {
    _DelayUpgradeTime -= updateTime;
    if (_DelayUpgradeTime > 0) return;
    _DelayUpgradeTime = MAX_DELAY_UPGRADE;
    AIManagerController->UpgradeAtAnyPrice();
}

// The start seeds a running minimum and is returned when no unit stands to its left: from 0, units
// at 3 and -2 give -2, a lone unit at 3 gives 0.
float SimpleAI::frontX(float start) const {
    walkUnits(*kingdom, kOwn, [&start](const ServerSoldier& unit) { start = std::min(start, unit.GetPosition().x); });
    return start;
}

// ---- P1 ----

namespace {

using SOLDIER_RACE::ELF, SOLDIER_RACE::HUMAN, SOLDIER_RACE::ORC;
using enum SOLDIER_CLASS;
constexpr CharacterSoldierKind kAttackers[] = {{HUMAN, LANCER}, {HUMAN, GIANT}};

bool IsDangerousClass(SOLDIER_CLASS soldierClass) {
    return soldierClass != NONE && soldierClass != SWORDMAN && soldierClass != GUNNER && soldierClass != HUNTRESS;
}

// Of its cards.
std::vector<SOLDIER_CLASS> GetAvaibleUnits(SOLDIER_CLASS enemyClass) {
    // No branch may return an empty list, as SpawnUnitAgainstEnemy draws an index below its size.
    switch (enemyClass) {
        case SWORDMAN:
        case GIANT:
        case CAVALRY:
        case LANCER:
        case HUNTRESS:
        case GUNNER: return {HUNTRESS, CAVALRY, LANCER, SWORDMAN};
        default: return {SWORDMAN};
    }
}

}  // namespace

RivurazeAI_P1::RivurazeAI_P1() {
    EquippedSlots = {{{HUMAN, SWORDMAN}, {HUMAN, LANCER}, {HUMAN, GIANT}, {HUMAN, CAVALRY}, {ELF, HUNTRESS}}};
}

void RivurazeAI_P1::UpdateAI(float updateTime) {
    // While an upgrade is near, nothing is deployed, which leaves the stamina for it.
    if (DelayForUpgrade()) return HandleUpgrade(updateTime);
    int teams = 0;
    SOLDIER_CLASS strongest = NONE;
    for (const ServerTeamSoldier* team : enemyKingdom().TeamSoldiers) {
        if (!kEnemy.accepts(*team)) continue;
        ++teams;
        // Relies on the order of SOLDIER_CLASS: a later class counts as stronger, and NONE has to
        // come first to serve as the seed.
        strongest = std::max(strongest, team->TeamBestJob);
    }
    // Two swordman teams are countered, while a single one, or an empty field, leads to an attack.
    if (teams >= 2 || IsDangerousClass(strongest))
        SpawnUnitAgainstEnemy(strongest);
    else
        SpawnUnitAttack();
}

void RivurazeAI_P1::SpawnUnitAgainstEnemy(SOLDIER_CLASS enemyClass) {
    if (_SelectedIndex < 0) {
        const std::vector<SOLDIER_CLASS> counters = GetAvaibleUnits(enemyClass);
        _SelectedIndex = slotOf(counters[static_cast<std::size_t>(dice().below(0, static_cast<int>(counters.size())))]);
    }
    const CharacterSoldierKind& card = EquippedSlots[static_cast<std::size_t>(_SelectedIndex)];
    // The choice survives a price that is too high, so the AI saves for this card instead of
    // drawing a cheaper one.
    if (!canPay(card)) return;
    AIManagerController->DeployArmy(card, GetAvaiableDeployPosition(enemyClass));
    _SelectedIndex = -1;
}

Vec2 RivurazeAI_P1::GetAvaiableDeployPosition(SOLDIER_CLASS enemyClass) {
    float x = 0;
    // Returning false ends the walk, so x belongs to the first unit whose team has that class.
    walkUnits(*kingdom, kEnemy, [&x, enemyClass](const ServerSoldier& unit) {
        const bool isFound = unit.GetTeamSoldier().TeamBestJob == enemyClass;
        if (isFound) x = unit.GetPosition().x;
        return !isFound;
    });
    constexpr float kNearWall = 2.2f;
    // An enemy at -1 is met at 0, one at 1.5 from x 1 and one at 2.5 from 3.15. Without a match x
    // stays 0, fails both tests and also ends at 3.15.
    if (x < 0) return {0, 0.6f};
    if (x > 0 && x < kNearWall) return {1, dice().real(-0.52f, 1.54f)};
    return {3.15f, 0.6f};
}

void RivurazeAI_P1::SpawnUnitAttack() {
    constexpr int kCount = static_cast<int>(std::size(kAttackers));
    // The index may come from SpawnUnitAgainstEnemy, where it counts EquippedSlots; one past the
    // end of kAttackers, such as 4 for the huntress, is drawn again.
    if (_SelectedIndex < 0 || _SelectedIndex >= kCount) _SelectedIndex = dice().below(0, kCount);
    const CharacterSoldierKind& card = kAttackers[_SelectedIndex];
    if (!canPay(card)) return;
    AIManagerController->DeployArmy(card, {frontX(0) + 0.5f, 0.6f});
    _SelectedIndex = -1;
}

// ---- the state of P2 and P3 ----

void PhaseAI::Initialize() {
    SimpleAI::Initialize();
    // Set after the base's Initialize, so that this first delay has the last word.
    _DelaySpawnTime = 3;
}

void PhaseAI::UpdateAI(float updateTime) {
    // The state comes first because chooseSlot and GetSoldierPosition read it. A card chosen under
    // an earlier state is kept, even while waiting for an upgrade.
    _State = chooseState();
    if (_State == AI_STATE::WAIT_UPGRADE)
        HandleUpgrade(updateTime);
    else if (_SelectedIndex < 0)
        _SelectedIndex = chooseSlot();
    HandleSpawnSoldier(updateTime);
}

AI_STATE PhaseAI::chooseState() const {
    const ServerKingdom& enemy = enemyKingdom();
    const Army own = armyOf(*kingdom), others = armyOf(enemy);
    const bool isEnemyWallStanding = !enemy.GetWallPillar().IBattleObjectIsDead();
    const auto isNear = [this](UnitSide side, const ServerKingdom& castleOf, float squaredDistance) {
        bool found = false;
        walkUnits(*kingdom, {.Side = side, .WallArchers = true, .Deploying = true}, [&](const ServerSoldier& unit) {
            const engine::Vec3 way = unit.GetPosition() - castleOf.GetMainPillar().GetPosition();
            // Each unit overwrites found, so the walk has to stop at the first hit.
            found = way.lengthSquared() <= squaredDistance;
            return !found;
        });
        return found;
    };

    // Against 6 enemy units, 3 are enough to attack while their wall stands, and 2 once it has
    // fallen.
    const bool attacks = own.units >= others.units / (isEnemyWallStanding ? 2 : 3);
    // Equal numbers count as a reason to defend only after the own wall has fallen. Both flags can
    // hold at once, as with 4 units against 6; the defending answers are then tested first.
    const bool defends = isWallStanding() ? own.units < others.units : own.units <= others.units;
    // Costs of 10 against 25 make it a rush, as 20 < 25. The distances are squared: 12 is about
    // 3.5 world units, the 16 below is 4.
    if (defends && (2 * own.cost < others.cost || (!isWallStanding() && isNear(UnitSide::ENEMY, *kingdom, 12))))
        return AI_STATE::RUSH_DEFEND;
    if (attacks && (2 * others.cost < own.cost || (!isEnemyWallStanding && isNear(UnitSide::OWN, enemy, 16))))
        return AI_STATE::RUSH_ATTACK;
    if (DelayForUpgrade()) return AI_STATE::WAIT_UPGRADE;
    return defends || !attacks ? AI_STATE::DEFEND : AI_STATE::ATTACK;
}

// ---- P2 ----

namespace {
// Must follow the order of EquippedSlots in the constructor, since chooseSlot returns these as
// slots.
enum { AXE_INDEX, TREANT_INDEX, RIDER_INDEX, ANGEL_INDEX, PRIEST_INDEX };
}

RivurazeAI_P2::RivurazeAI_P2() {
    EquippedSlots = {{{ORC, AXE}, {ELF, TREANT}, {ORC, RIDER}, {ELF, ANGEL}, {HUMAN, PRIEST}}};
}

int RivurazeAI_P2::chooseSlot() {
    switch (_State) {
        case AI_STATE::ATTACK:
            if (!isWallStanding()) return draw(0.5f) ? ANGEL_INDEX : TREANT_INDEX;
            // draw(least) succeeds with a chance of 1 - least, so this gives about 15% axe, 60%
            // angel and 25% rider.
            return draw(0.85f) ? AXE_INDEX : draw(0.3f) ? ANGEL_INDEX : RIDER_INDEX;
        case AI_STATE::DEFEND: return draw(0.5f) ? ANGEL_INDEX : PRIEST_INDEX;
        case AI_STATE::RUSH_ATTACK: return draw(0.5f) ? RIDER_INDEX : ANGEL_INDEX;
        default: return draw(0.66f) ? ANGEL_INDEX : draw(0.33f) ? AXE_INDEX : PRIEST_INDEX;
    }
}

Vec2 RivurazeAI_P2::GetSoldierPosition(const CharacterSoldierKind& card) {
    const Vec2 front{frontX(frontStart()), 0.35f};
    const auto atCastle = [this] { return draw(0.5f) ? Vec2{5, 2} : Vec2{4.5f, -1.2f}; };
    switch (card.SoldierClass) {
        case AXE: return front + Vec2{_State == AI_STATE::ATTACK ? 0.2f : 0.1f, 0};
        // front.x exceeds 0 only when the own wall has fallen, because frontX otherwise starts
        // from 0.
        case TREANT: return isDefending() ? atCastle() : Vec2{front.x > 0 ? 4.0f : 0.0f, front.y};
        case RIDER: return front + Vec2{0.15f, 0};
        case ANGEL:
            if (!isDefending() && _State != AI_STATE::WAIT_UPGRADE) return {front.x, draw(0.5f) ? 0.1f : 0.9f};
            if (front.x <= 1.5f && isWallStanding()) return {1.8f, draw(0.5f) ? 2.0f : -1.0f};
            // Reached only without a wall: with one, front.x is at most 0 and the line above has
            // returned.
            return {4, front.y};
        default:
            if (isDefending()) return atCastle();
            if (std::abs(front.x) <= 1.5f) return {front.x, draw(0.5f) ? 2.3f : -1.4f};
            return front + Vec2{0.2f, 0};
    }
}
