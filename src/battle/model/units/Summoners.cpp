// Treant and necromancer: every few seconds they stand still and call a team of minions.
#include "battle/model/units/Makers.h"
#include "battle/model/units/PlainUnit.h"
#include "names/UnitClass.h"

namespace {

struct SummonRules {
    float SpawnTime, EndTime;  // seconds from the beginning of a summon
    bool ClockWaitsForSummon;  // or runs on while one is due, and then asks again
};

class Summoner final : public PlainUnit {
public:
    Summoner(SOLDIER_CLASS soldierClass, const SummonRules& rules) : PlainUnit(soldierClass), rules_(rules) {}

    void Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController, int layerTeam) override {
        PlainUnit::Initialize(soldierData, teamController, layerTeam);
        _SkillCooldown = soldierData.Cooldown;
    }

    // During a summon nothing else happens to it: it neither moves nor dies, and its buffs stand still.
    void UpdateSoldier(float updateTime) override {
        if (_IsInSummonState)
            UpdateSummon(updateTime);
        else
            PlainUnit::UpdateSoldier(updateTime);

        if (State == SOLDIER_STATE::DEPLOY || IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_STUNNING) ||
            (rules_.ClockWaitsForSummon ? _CooledSkill : _IsInSummonState))
            return;
        _SkillCooldownTime += updateTime;
        if (_SkillCooldownTime < _SkillCooldown) return;
        _CooledSkill = true;
        _SkillCooldownTime = 0;
        if (State == SOLDIER_STATE::FIND) SetSummonState();
    }

    bool IsInStateNeedStopMarching() const override { return _IsInSummonState; }

    // As every unit's, but a blow always plays to its end, the round's end is not stretched by a change of its speed,
    // and a summon that is due begins there.
    void UpdateSoldierAttack(float updateTime) override {
        _TimeToAttack += AttackTimeScale * updateTime;
        if (!isStillTarget(_EnemyTarget)) {
            if (_TimeToAttack >= AttackSpeed + Design_Data.AttackFrames * AttackTimeScale) OnLoseEnemyTarget();
            return;
        }
        if (_TimeToAttack < AttackSpeed + Design_Data.AttackDealDamageFrameIndex) return;
        if (!_IsAttackOnce) {
            _IsAttackOnce = true;
            Attack([this] { strike(*_EnemyTarget, Damage); });
            return;
        }
        if (_TimeToAttack < AttackSpeed + Design_Data.AttackFrames) return;

        _IsAttackOnce = false;
        _TimeToAttack = 0;
        DoneAttackRound();
        if (_CooledSkill)
            SetSummonState();
        else if (!CheckIntoAttackRange(*_EnemyTarget))
            StartFindEnemy(true);
    }

private:
    void SetSummonState() {
        _SummonTime = 0;
        _IsInSummonState = true;
        _Velocity = {};
        report<SoldierSkill>(GetPosition().xy());
    }

    void UpdateSummon(float updateTime) {
        _SummonTime += updateTime;
        if (_SummonTime >= rules_.SpawnTime && !_IsSummoned) {
            _IsSummoned = true;
            Summon();
        } else if (_SummonTime >= rules_.EndTime) {
            _CooledSkill = _IsInSummonState = _IsSummoned = false;
            report<SoldierEndSkill>(GetPosition().xy());
            OnLoseEnemyTarget();
        }
    }

    // Where it stands; before a building, a step to the left.
    void Summon() {
        engine::Vec3 position = GetPosition() + engine::Vec3(0, 0.15f);
        if (_EnemyTarget && !_EnemyTarget->isUnit()) {
            const bool isAhead = (_EnemyTarget->GetPosition().x >= position.x) == kingdom().GetIsHome();
            position.x += isAhead ? -BoundRange : BoundRange;
        }
        const UnitClass& minion = unitClass(unitClass(JobClass).Minion);
        kingdom().GetHost().UseSpawnCommand(ClientID, minion.Race, minion.Class, Design_Data.Level, position);
    }

    SummonRules rules_;
    float _SkillCooldown = 0, _SkillCooldownTime = 0, _SummonTime = 0;  // seconds
    bool _CooledSkill = false;                                          // a summon is due
    bool _IsInSummonState = false, _IsSummoned = false;
};

}  // namespace

NewUnit makeTreant() { return std::make_unique<Summoner>(SOLDIER_CLASS::TREANT, SummonRules{0.4f, 2.05f, true}); }
NewUnit makeNecromancer() {
    return std::make_unique<Summoner>(SOLDIER_CLASS::NECROMANCER, SummonRules{0.415f, 2.33f, false});
}
