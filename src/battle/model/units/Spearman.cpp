// Throws harpoons in chains: one as every unit would, then two at a time in a frenzy until the chain is spent, then a
// pause until the count starts anew. A chain goes on with the next target.
#include "battle/model/units/Makers.h"
#include "battle/model/units/PlainUnit.h"
#include "names/UnitClass.h"

namespace {

class Spearman final : public PlainUnit {
public:
    Spearman() : PlainUnit(SOLDIER_CLASS::SPEARMAN) {}

    void Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController, int layerTeam) override {
        PlainUnit::Initialize(soldierData, teamController, layerTeam);
        _NumberChainShootsMax = soldierData.NumberShoots - 1;
        _CooldownResetNumberChainsTimeMax = soldierData.ChainCooldown;
    }

    void UpdateSoldier(float updateTime) override {
        PlainUnit::UpdateSoldier(updateTime);
        if (!_IsInBerserkState && !_IsStopCooldownSkill && !IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_STUNNING))
            CooldownNumberHit(updateTime);
    }

    void HandleUpdateAttack(float updateTime) override {
        if (_IsInBerserkState)
            UpdateBerserkState(updateTime);
        else
            UpdateSoldierAttack(updateTime);
    }

    // Neither of these two breaks off the throw under way.
    void ChangeFromFindToAttackState() override { State = SOLDIER_STATE::ATTACK; }
    void OnLoseEnemyTarget() override {
        const float timeToAttack = _TimeToAttack;
        const bool isAttackOnce = _IsAttackOnce;
        PlainUnit::OnLoseEnemyTarget();
        _TimeToAttack = timeToAttack;
        _IsAttackOnce = isAttackOnce;
    }

    void Attack(const Action&) override { throwHarpoon(1); }

    // The throw that opens a chain.
    void UpdateSoldierAttack(float updateTime) override {
        if (!_EnemyTarget) return;
        _TimeToAttack += AttackTimeScale * updateTime;
        if (_TimeToAttack >= AttackSpeed && !_IsStartAttack) {
            _IsStartAttack = true;
        } else if (_TimeToAttack < AttackSpeed + Design_Data.AttackDealDamageFrameIndex) {
            return;
        } else if (!_IsAttackOnce) {
            _IsAttackOnce = true;
            Attack(nullptr);
            // A chain of a single throw is spent without a frenzy, which would start the clock again.
            if (!isChainLeft()) _IsStopCooldownSkill = false;
        } else if (_TimeToAttack >= AttackSpeed + Design_Data.AttackFrames) {
            if (isChainLeft())
                StartBerserkSkill();
            else if (_NumberChainShootsMax == 0 && !isStillTarget(_EnemyTarget))
                OnLoseEnemyTarget();
        }
    }

private:
    // One round of the frenzy. At most one thing happens in a frame.
    struct Berserk {
        float time = 0;
        bool hasStarted = false, hasThrownFirst = false, hasThrownSecond = false;
    };

    bool isChainLeft() const { return _NumberChainShoots <= _NumberChainShootsMax; }

    void UpdateBerserkState(float updateTime) {
        if (!isStillTarget(_EnemyTarget)) {
            round_ = {};
            return OnLoseEnemyTarget();
        }
        if (!CheckIntoAttackRange(*_EnemyTarget)) StartFindEnemy(true);

        const UnitFrenzy& times = unitClass(JobClass).Frenzy;
        round_.time += AttackTimeScale * updateTime;
        if (!round_.hasStarted) {
            round_.hasStarted = true;
        } else if (round_.time >= times.First && !round_.hasThrownFirst) {
            round_.hasThrownFirst = true;
            Attack(nullptr);
        } else if (round_.time >= times.Second && !round_.hasThrownSecond) {
            round_.hasThrownSecond = true;
            throwHarpoon(times.FlightScale);
        } else if (round_.time >= times.End) {
            round_ = {};
            if (isChainLeft()) return DoneAttackRound();
            if (!_EnemyTarget->isUnit()) OnLoseEnemyTarget();
            EndBerserkSkill();
        }
    }

    // Hits what it was thrown at, whoever is the target by then. Counts even when the chain has nothing left to throw.
    void throwHarpoon(float flightScale) {
        if (isChainLeft())
            after(flightTime(distanceToTarget()) * flightScale, [this, target = _EnemyTarget] {
                if (!target->IBattleObjectIsDead()) strike(*target, Damage);
            });
        ++_NumberChainShoots;
    }

    void StartBerserkSkill() {
        round_ = {};
        _IsInBerserkState = true;
        _IsStopCooldownSkill = false;
        report<SoldierSkill>(GetPosition().xy());
    }

    void EndBerserkSkill() {
        _IsInBerserkState = false;
        _IsStopCooldownSkill = false;
        report<SoldierEndSkill>(GetPosition().xy());
    }

    void CooldownNumberHit(float updateTime) {
        _CooldownResetNumberChainsTime += updateTime;
        if (_CooldownResetNumberChainsTime <= _CooldownResetNumberChainsTimeMax) return;
        _IsStopCooldownSkill = true;
        _CooldownResetNumberChainsTime = _TimeToAttack = 0;
        _NumberChainShoots = 0;
        _IsAttackOnce = _IsStartAttack = false;
        report<SpearmanResetChains>();
    }

    int _NumberChainShootsMax = 0, _NumberChainShoots = 0;
    float _CooldownResetNumberChainsTimeMax = 0, _CooldownResetNumberChainsTime = 0;  // seconds
    bool _IsInBerserkState = false;
    Berserk round_;
    bool _IsStopCooldownSkill = false;
    bool _IsStartAttack = false;
};

}  // namespace

NewUnit makeSpearman() { return std::make_unique<Spearman>(); }
