// Has two lives: when its mount is shot down, the rider fights on as a goblin on foot, with hit points of its own.
#include <algorithm>

#include "battle/model/units/Makers.h"
#include "battle/model/units/PlainUnit.h"
#include "design/DesignHelper.h"

namespace {

class WingsRider final : public PlainUnit {
public:
    WingsRider() : PlainUnit(SOLDIER_CLASS::WINGS_RIDER) {}

    // The harpoon finds whomever the rider aims at when it lands.
    void Attack(const Action&) override {
        after(flightTime(distanceToTarget()), [this] {
            if (isStillTarget(_EnemyTarget)) strike(*_EnemyTarget, Damage);
        });
    }

    void CheckDeathState() override {
        if (_IsFallingDown) return;
        if (!_IsRising || _CurrentHp > 0) return PlainUnit::CheckDeathState();
        report<SoldierDeath>();  // of the mount: the view goes on with the rider
        _IsRising = false;
        FallDown();
    }

    void Upgrade(const Ser_Soldier& upgradeData) override {
        PlainUnit::Upgrade(_IsRising ? upgradeData : goblinDesign(upgradeData.Level));
    }

private:
    Ser_Soldier goblinDesign(int level) const {
        const TalentTree& branches = Design_Data.TalentExecution.SoldierKind.TalentBranchSelectedIndices;
        return DesignHelper::GetDesignSoldierData(SOLDIER_RACE::ORC, SOLDIER_CLASS::HORDE, level, branches[0],
                                                  branches[1], branches[2]);
    }

    void FallDown() {
        _IsFallingDown = true;
        Design_Data = goblinDesign(Design_Data.Level);
        Design_Data.Hp = DesignHelper::GetDesignWingsRiderFalldownHP(Design_Data.Level);
        _CurrentHp = Design_Data.Hp;
        AttackSpeed = Design_Data.Attack_Speed;
        Range = Design_Data.Range;
        SoldierType = Design_Data.SoldierType;
        TargetTypes = Design_Data.Target_Types;
        // Without a command: the view drops their looks with the mount.
        std::erase_if(BuffedList, [](const BuffEffect& buff) {
            return buff.Buff_Type == BUFF_EFFECT_TYPE::DEBUFF_STUNNING ||
                   buff.Buff_Type == BUFF_EFFECT_TYPE::DEBUFF_ATTACK_DOWN;
        });
        UpdateBuffToStates();
        _TimeToAttack = 0;
        _IsAttackOnce = false;
        _EnemyTarget = nullptr;
        State = SOLDIER_STATE::STAND;
        after(0.45f, [this] {
            _IsFallingDown = false;
            StartFindEnemy(true);
        });
    }

    bool _IsRising = true;  // on its mount
    bool _IsFallingDown = false;
};

}  // namespace

NewUnit makeWingsRider() { return std::make_unique<WingsRider>(); }
