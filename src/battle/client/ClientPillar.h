#pragma once
// The buildings of a side as this device shows them: its castle and its wall.
//
// The host model decides what hits a building and when it falls; the views flash, smoke, burn, change with the level of
// the kingdom and collapse.
#include <array>
#include <string>
#include <vector>

#include "battle/client/IClientBattleObject.h"
#include "battle/protocol/BattleTypes.h"
#include "design/Records.h"
#include "engine/pictures/Particles.h"
#include "engine/pictures/Skeleton.h"
#include "engine/pictures/SpriteRenderer.h"
#include "services/VornGameObject.h"

class ClientKingdom;
class ClientQueen;
class HealthTextDisplay;
class PillarDamageEffectController;
struct PillarJSONData;

class ClientPillar : public VornGameObject, public IClientBattleObject {
public:
    // Sets it up at the place of its record, looking towards the enemy.
    virtual void Initialize(const Ser_Pillar& pillarData, int layer);
    virtual void UpdatePillar(float /*updateTime*/) {}
    // Takes the looks of the land that its player fights from.
    virtual void RefreshSpinePillar(MINI_MAP land);

    // ---- what the host's commands ask for ----
    virtual void Injure(int attackPower, int currentHp, int maxHp, SOLDIER_RACE enemyRace, SOLDIER_CLASS enemyClass);
    void Die();
    void FoundTargetEnemy(IClientBattleObject* target) { _EnemyTarget = target; }  // null: it has lost it
    virtual void Upgrade(int level);  // keeps the share of hit points that it has left
    void ImportNetworkData(const PillarJSONData& data);

    // ---- as a target ----
    void IBattleObjectInjure(int /*power*/) override {}
    bool IBattleObjectIsDead() const override { return State == PILLAR_STATE::DEATH; }
    engine::SceneObject& GetTransform() const override { return object(); }
    engine::Vec3 GetModelCenterPos() const override { return object().position(); }
    engine::Vec3 GetBoundOffset() const override { return {Design_Data.BoundOffsetX, Design_Data.BoundOffsetY}; }
    float GetBoundRange() const override { return Design_Data.BoundRange; }

    int GetCurrentHp() const { return _CurrentHp; }
    IClientBattleObject* EnemyTarget() const { return _EnemyTarget.get(); }  // what it aims at
    bool isHome() const;                                                     // on the side of this device's player

    std::string ClientID;
    int KingdomID = 0, PillarID = 0;  // 0 the castle, 1 the wall
    PILLAR_STATE State = PILLAR_STATE::LIVE;
    bool IsMainPillar = false;
    int MaxHp = 0;  // at the present level
    Ser_Pillar Design_Data;

protected:
    virtual void Death() = 0;
    virtual int maxHpOfLevel(int level) const = 0;
    virtual void showLevel(int level, bool isAnim) = 0;
    engine::Checked<ClientKingdom> kingdom() const;  // null when no battle runs around it

    MINI_MAP land_ = MINI_MAP::HOLLY;
    int _CurrentHp = 0;
    engine::Ref<IClientBattleObject> _EnemyTarget;
};

class ClientCastle : public ClientPillar {
public:
    void Initialize(const Ser_Pillar& pillarData, int layer) override;
    void RefreshSpinePillar(MINI_MAP land) override;
    void Injure(int attackPower, int currentHp, int maxHp, SOLDIER_RACE enemyRace, SOLDIER_CLASS enemyClass) override;
    void Upgrade(int level) override;

    const engine::Rect& BoundBox() const { return boundBox_; }  // where no ground team can be deployed

    ClientQueen* Queen = nullptr;
    HealthTextDisplay* HealthDisplayController = nullptr;
    PillarDamageEffectController* PillarDamageEffect = nullptr;
    engine::Skeleton* Body = nullptr;
    engine::SpriteRenderer* Ruin = nullptr;  // unseen until it falls
    engine::ParticleSystem* RuinSmoke = nullptr;
    engine::SceneObject* HealthPlace = nullptr;  // where the number hangs
    engine::ParticleSystem *LevelUpEff = nullptr, *BreakEff = nullptr;

protected:
    void Death() override;
    int maxHpOfLevel(int level) const override;
    void showLevel(int level, bool isAnim) override;

private:
    void showRuin(float fall);

    engine::Rect boundBox_;
};

// The gate opens for the side's own units that come from the castle, and closes behind them.
class ClientWall : public ClientPillar {
public:
    enum class GATE_STATE { OPEN, ANIMATING, CLOSE };

    void Initialize(const Ser_Pillar& pillarData, int layer) override;
    void UpdatePillar(float updateTime) override;
    void Injure(int attackPower, int currentHp, int maxHp, SOLDIER_RACE enemyRace, SOLDIER_CLASS enemyClass) override;
    void Upgrade(int level) override;

    void OpenGate();
    void CloseGate();
    void ShakeGate(float strength);  // a heavy blow: 1 for the strongest
    GATE_STATE GateState() const { return gateState_; }

    engine::Skeleton *Gate = nullptr, *UpColumn = nullptr, *DownColumn = nullptr;
    PillarDamageEffectController *PillarDamageEffect = nullptr, *BreakingPillarDamageEffect = nullptr;
    std::vector<engine::ParticleSystem*> LevelUpEff, BreakEff;
    engine::SpriteRenderer *AshUp = nullptr, *AshBottom = nullptr;

protected:
    void Death() override;
    int maxHpOfLevel(int level) const override;
    void showLevel(int level, bool isAnim) override;

private:
    bool hasUnitAtGate(bool isToOpen) const;

    GATE_STATE gateState_ = GATE_STATE::CLOSE;
    engine::Ref<engine::Tween> shake_;  // the gate's last one
};
