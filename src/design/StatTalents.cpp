// The talents that raise or lower a figure of the design record, by a percentage of it plus a fixed amount.
#include <algorithm>
#include <cmath>

#include "design/Talent.h"
#include "engine/base/Vec.h"

namespace {

using enum TALENT_ID;

struct WholeFigure {
    TALENT_ID Id;
    int Ser_Soldier::*Figure;
};
constexpr WholeFigure kWholeFigures[] = {
    {HEALTH, &Ser_Soldier::Hp},
    {DAMAGE, &Ser_Soldier::MinDamage},
    {DAMAGE, &Ser_Soldier::MaxDamage},
    {SIZE, &Ser_Soldier::Size},
    {COST, &Ser_Soldier::Cost},
    {AREA_DAMAGE, &Ser_Soldier::Area_Damage},
    {NUMBER_SHOTS, &Ser_Soldier::NumberShoots},
    {NUMBER_TARGETS, &Ser_Soldier::NumberTargets},
    {SUB_SIZE, &Ser_Soldier::SubSize},
};

// Of a real figure, too, the percentage comes out as a whole number.
struct RealFigure {
    TALENT_ID Id;
    float Ser_Soldier::*Figure;
    float (*Round)(float) = [](float value) { return std::nearbyint(value); };
    float AmountUnit = 1;
};
constexpr RealFigure kRealFigures[] = {
    {MOVE_SPEED, &Ser_Soldier::Speed, [](float value) { return std::nearbyint(value); }, 0.01f},  // given in pixels
    {ATTACK_SPEED, &Ser_Soldier::Attack_Speed},
    {RANGE, &Ser_Soldier::Range},
    {RANGE_FIND, &Ser_Soldier::RangeFind},
    {RANGE_BACK, &Ser_Soldier::RangeBack},
    {MASS, &Ser_Soldier::Mass},
    {PHYSICS_BODY_SIZE_RADIUS, &Ser_Soldier::PhysicsBodySizeRadius},
    {DURATION, &Ser_Soldier::Duration},
    {ATTACK_BUFF, &Ser_Soldier::Attack_Buff},
    {ATTACK_SPEED_BUFF, &Ser_Soldier::Attack_Speed_Buff},
    {SPEED_BUFF, &Ser_Soldier::Speed_Buff},
    {STUN_TIME, &Ser_Soldier::StunTime},
    {RANGE_BOMB, &Ser_Soldier::RangeBomb},
    {CHAIN_COOLDOWN, &Ser_Soldier::ChainCooldown},
    {DEPLOY_TIME, &Ser_Soldier::Deploy_Time, [](float value) { return std::floor(value); }},
};

// A unit that hardly pauses between its attacks gives what is missing from the attack itself, which is then faster.
void shortenAttack(Ser_Soldier& record) {
    constexpr float kShortest = 0.1f;  // seconds
    const float time = std::max(record.AttackFrames + record.Attack_Speed, kShortest);
    record.AttackDealDamageFrameIndex *= time / record.AttackFrames;
    record.AttackFrames = time;
    record.Attack_Speed = 0;
}

}  // namespace

void Talent::ExecuteAtGetDesign(Ser_Soldier& record) const {
    bool hasPercentage = kind_->Parameters.starts_with('%');
    float share = hasPercentage ? values_[0] * 0.01f : 0;
    float amount = values_[hasPercentage ? 1 : 0];

    for (const WholeFigure& whole : kWholeFigures)
        if (whole.Id == kind_->Id) {
            int& figure = record.*whole.Figure;
            figure += engine::roundToInt(static_cast<float>(figure) * share) + static_cast<int>(amount);
        }
    for (const RealFigure& real : kRealFigures)
        if (real.Id == kind_->Id) {
            float& figure = record.*real.Figure;
            figure += real.Round(figure * share) + amount * real.AmountUnit;
        }
    if (record.Attack_Speed < 0) shortenAttack(record);
}
