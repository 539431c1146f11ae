// Units of the air that burn, burst or carry something.
#include "battle/client/FlyingShot.h"
#include "battle/client/PoolingSystemHelper.h"
#include "battle/visuals/Effects.h"
#include "engine/scene/ComponentTable.h"
#include "names/UnitClass.h"

using engine::Vec3;

// Its bombs fall straight down, however far the target is aside. Hit once too often, it bursts.
class ClientBalloon : public ClientSoldier {
public:
    Vec3 GetModelCenterPos() const override { return GetShownPlace() + Vec3{0, 1.2f}; }

protected:
    Vec3 aim(const IClientBattleObject& target) const override { return {launchPlace().x, target.GetShownPlace().y}; }
    Vec3 launchPlace() const override { return bonePlace("load"); }
    void OnDeath() override {
        FlyingShot::burst(POOLING_NAME::BALLOON_EXPLOSION, Body->toWorld({0.1f, 1.2f}));
        ClientSoldier::OnDeath();
    }
};

class ClientDragon : public ClientSoldier {
public:
    void created() override {
        ClientSoldier::created();
        fire_ = addBodyEffect(*this, "Prefabs/Effects/DragonDeathFire", -0.0001f);
    }
    void Lose() override {
        ClientSoldier::Lose();
        burn();
    }

protected:
    // From the upper jaw at flyers, from the lower one at the ground.
    Vec3 launchPlace() const override {
        bool isUp = targetUnit() && targetUnit()->isFlying();
        return bonePlace(isUp ? "launch" : "launch_down");
    }
    void OnDeath() override {
        ClientSoldier::OnDeath();
        burn();
    }
    // The fire goes out, and a second later the body is gone.
    void State_Complete(const engine::SkeletonEntryPtr& entry) override {
        constexpr float kLies = 1;
        if (entry->name != row().Death && entry->name != SOLDIER_ANIMATION_NAME::DEATH)
            return ClientSoldier::State_Complete(entry);
        if (fire_) fire_->stop();
        after(kLies, [this] { DestroySoldier(); });
    }
    void Reset() override {
        if (fire_) fire_->clear();
        ClientSoldier::Reset();
    }

private:
    void burn() {
        if (fire_) fire_->restart();
    }
    engine::ParticleSystem* fire_ = nullptr;
};

// Electric ones have an aura that goes out when they die.
class ElectricFlyer : public ClientSoldier {
public:
    void created() override {
        ClientSoldier::created();
        aura_ = addBodyEffect(*this, "Prefabs/Effects/ElectricAura", -0.01f);
    }
    void Initialize(const Ser_Soldier& design, ClientTeamSoldier& team, int layer) override {
        ClientSoldier::Initialize(design, team, layer);
        if (aura_) aura_->restart();
    }

protected:
    void explode() {
        FlyingShot::burst(POOLING_NAME::BOMB_BAT_DEATH_EXPLOSION, bonePlace(SPINE_BONE_NAME::SOLDIER_HIP_BONE_NAME));
    }
    void OnDeath() override {
        explode();
        if (aura_) aura_->stop();
        ClientSoldier::OnDeath();
    }

    engine::ParticleSystem* aura_ = nullptr;
};

class ClientBombShip : public ElectricFlyer {
public:
    void created() override {
        constexpr float kLarge = 1.7f;  // it wraps the whole ship
        ElectricFlyer::created();
        if (aura_) aura_->object().setLocalScale(kLarge);
    }
};

// Has one attack in its life, which is its last: the host removes it then, unless a stun comes between.
class ClientBombBat : public ElectricFlyer {
public:
    void Initialize(const Ser_Soldier& design, ClientTeamSoldier& team, int layer) override {
        ElectricFlyer::Initialize(design, team, layer);
        isLastAttack_ = false;
    }
    void SetFindState() override {
        if (!isLastAttack_) ElectricFlyer::SetFindState();
    }
    void StartSkill(Vec3) override {
        isLastAttack_ = true;
        SetPlayAnimation(SOLDIER_ANIMATION_NAME::ATTACK_1, false);
    }

protected:
    void Attack() override {
        if (isLastAttack_) return;
        isLastAttack_ = true;
        ElectricFlyer::Attack();
    }
    void State_Event(const std::string& event, const engine::SkeletonEntryPtr& entry) override {
        ElectricFlyer::State_Event(event, entry);
        if (event == EVENT_SPINE_ANIMATION_NAME::DEAL_DAMAGE) explode();
    }
    // Nothing is left of it to flash or cry.
    void OnDeath() override {
        explode();
        DestroySoldier();
    }
    void State_Complete(const engine::SkeletonEntryPtr& entry) override {
        if (!isLastAttack_ || entry->name == SOLDIER_ANIMATION_NAME::DEATH) ElectricFlyer::State_Complete(entry);
    }

private:
    bool isLastAttack_ = false;
};

class ClientBombShipMinion : public ClientBombBat {
public:
    void StartSkill(Vec3 place) override {
        ClientSoldier::StartSkill(place);
        State = SOLDIER_STATE::ATTACK;
        SetPlayAnimation(SOLDIER_ANIMATION_NAME::ATTACK_1, false);
    }
};

COMPONENT(ClientBalloon) { EXTENDS(ClientSoldier); }
COMPONENT(ClientDragon) { EXTENDS(ClientSoldier); }
COMPONENT(ClientBombShip) { EXTENDS(ClientSoldier); }
COMPONENT(ClientBombBat) { EXTENDS(ClientSoldier); }
COMPONENT(ClientBombShipMinion) { EXTENDS(ClientSoldier); }
