#include "design/Talent.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace {

using enum TALENT_ID;

constexpr TalentKind kKinds[] = {
    {HEALTH, "HealthTalent", "%#"},
    {DAMAGE, "DamageTalent", "%#"},
    {SIZE, "Size Talent", "%#"},
    {MOVE_SPEED, "Speed Talent", "%#"},
    {ATTACK_SPEED, "Attack Speed Talent", "%."},
    {RANGE, "Range Talent", "%."},
    {RANGE_FIND, "Range Find Talent", "%."},
    {COST, "Cost Talent", "%#"},
    {RANGE_BACK, "Range Back Talent", "%."},
    {MASS, "Mass Talent", "%."},
    {PHYSICS_BODY_SIZE_RADIUS, "Physics Body Size Radius Talent", "%."},
    {AREA_DAMAGE, "Area Damage Talent", "%#"},
    {DURATION, "Duration Talent", "%."},
    {ATTACK_BUFF, "Raw Bonus Talent", "."},
    {ATTACK_SPEED_BUFF, "Attack Speed Buff Talent", "."},
    {SPEED_BUFF, "Speed Buff Talent", "%."},
    {STUN_TIME, "Stun Time Talent", "%."},
    {RANGE_BOMB, "Range Bomb Talent", "%."},
    {NUMBER_SHOTS, "Number Shoots Talent", "%#"},
    {NUMBER_TARGETS, "Number Targets Talent", "%#"},
    {SUB_SIZE, "Subsize Talent", "%#"},
    {CHAIN_COOLDOWN, "Chain Cooldown Talent", "%."},
    {DEPLOY_TIME, "DeployTime Talent", "%."},
    {CHANCE_DEAL_ADDITIONAL_DAMAGE, "Chance Additional Damage Percentage Talent", "%%#"},
    {CHANCE_RESTORE_HP_PER_HIT, "Chance Restore Health per Hit Talent", "%%#"},
    {CHANCE_SLOW, "Chance Slow target Talent", "%."},
    {DEATH_EXPLOSION, "Death Explosion Talent", "#."},
    {BLOCK_RANGE_DAMAGE, "Block Range Damage Talent", "#"},
    {BLOCK_MELEE_DAMAGE, "Block Melee Damage Talent", "#"},
    {BONUS_DAMAGE_ON_PILLAR, "Bonus Damage On Pillar Talent", "%#"},
    {CHANCE_STUN, "Chance Stun target Talent", "%."},
    {SACRIFICE_HEALTH_TO_DAMAGE, "Chance Sacrifice Talent", "%##"},
    {KNOCK_BACK_TALENT, "", ""},  // nothing comes of it yet
    {HUNTRESS_SPLIT_ARROW, "Huntress Split Arrow Talent", "#"},
};
constexpr TalentKind kNoTalent{BASE, "", ""};

const TalentKind& kindOf(TALENT_ID id) {
    auto kind = std::ranges::find(kKinds, id, &TalentKind::Id);
    return kind == std::end(kKinds) ? kNoTalent : *kind;
}

std::optional<float> parse(std::string_view text, char parameter) {
    if (parameter != '#') return engine::parseFloat(text);
    auto whole = engine::parseInt(text);
    return whole ? std::optional(static_cast<float>(*whole)) : std::nullopt;
}

}  // namespace

Talent::Talent(TALENT_ID id, std::span<const std::string_view> values, std::vector<std::string> shown)
    : kind_(&kindOf(id)), shown_(std::move(shown)) {
    for (std::size_t i = 0; i < kind_->Parameters.size(); ++i) {
        std::string_view text = i < values.size() ? values[i] : std::string_view();
        if (auto value = parse(text, kind_->Parameters[i])) {
            values_[i] = *value;
            continue;
        }
        engine::log::error("<>==### SetParametersFromDesign ", kind_->LogText, ": value ", i + 1, " is \"", text, "\"");
        values_ = {};
        return;
    }
}

TALENT_ID Talent::GetTalentID() const { return kind_->Id; }

std::vector<std::string> Talent::GetDisplayValueParameter() const {
    if (!shown_.empty()) return shown_;
    std::vector<std::string> texts;
    // Without signs: a text says itself that something is reduced.
    for (std::size_t i = 0; i < kind_->Parameters.size(); ++i)
        texts.push_back(engine::join(std::abs(values_[i]), kind_->Parameters[i] == '%' ? "%" : ""));
    return texts;
}
