#include "battle/model/OrderCheck.h"

#include "battle/model/FieldGeometry.h"
#include "battle/model/HostServerGameManager.h"
#include "battle/protocol/Command.h"
#include "design/DesignHelper.h"
#include "names/GameSettings.h"

namespace {

constexpr float kLate = 10.4f;  // seconds that an order may come late: the longest cut of a line, and its way

// What he may have gained and spent meanwhile, whatever the level of his kingdom.
float credit() {
    const Ser_OverallParameters best = DesignHelper::GetDesignOverall(GAME_SETTING::MAX_LEVEL);
    return kLate * best.StaminaOneRound / best.StaminaRegenerate;
}

// The farthest that the deploy-limit line ever goes; where it stood when he let go of the card, nobody knows here.
bool isDeployable(engine::Vec3 place, const ServerKingdom& kingdom) {
    const FieldGeometry& field = FieldGeometry::get();
    const engine::Rect& box = field.BoxField;
    const bool isInside = place.x >= box.min.x && place.x <= box.max.x && place.y >= box.min.y && place.y <= box.max.y;
    const ServerKingdom* enemy = kingdom.GetHost().GetEnemyKingdom(kingdom.ClientID);
    const bool hasWall = enemy && !enemy->GetWallPillar().IBattleObjectIsDead();
    const float ahead = kingdom.GetIsHome() ? place.x : -place.x;
    return isInside && ahead <= (hasWall ? field.MaxLimitPos : field.MaxCastleLimitPos);
}

}  // namespace

OrderCheck::OrderCheck(const ServerKingdom& kingdom) : kingdom_(kingdom), account_(kingdom.StaminaManager) {}

bool OrderCheck::accepts(const SpawnArmy& order) {
    return order.Level == kingdom_.Level && kingdom_.card(order.Race, order.Class) &&
           isDeployable(order.Position, kingdom_) && pay(kingdom_.design(order.Race, order.Class).Cost);
}

bool OrderCheck::acceptsUpgrade() {
    const UpgradeObject& next = kingdom_.UpgradeManager;
    if (kingdom_.Level >= GAME_SETTING::MAX_LEVEL || next.CooldownUpgrade > kLate || !pay(next.EnergyUpgrade))
        return false;
    account_.Upgrade(DesignHelper::GetDesignOverall(kingdom_.Level + 1));
    return true;
}

bool OrderCheck::pay(int price) {
    const float left = account_.GetCurrentStamina() - static_cast<float>(price);
    if (left < -credit()) return false;
    account_.SetCurrentStamina(left);
    return true;
}
