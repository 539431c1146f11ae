// Orcs that throw.
#include "battle/client/ClientSoldier.h"
#include "engine/scene/ComponentTable.h"
#include "names/UnitClass.h"

// Throws in chains of so many axes. In his rage he throws as fast as the host allows, and then he rests until the host
// lets the next chain begin.
class ClientSpearman : public ClientSoldier {
public:
    void Initialize(const Ser_Soldier& design, ClientTeamSoldier& team, int layer) override {
        ClientSoldier::Initialize(design, team, layer);
        thrown_ = 0;
        isRaging_ = isResting_ = false;
    }
    void StartSkill(engine::Vec3 place) override {
        ClientSoldier::StartSkill(place);
        isRaging_ = true;
        _IsAttackOnce = false;
    }
    void EndSkill(engine::Vec3) override {
        isRaging_ = false;
        isResting_ = true;
        SetPlayAnimation(SOLDIER_ANIMATION_NAME::STAND, true);
    }
    void ResetChainsShot() override {
        thrown_ = 0;
        _TimeToAttack = 0;
        _IsAttackOnce = isResting_ = false;
    }
    void SetAttackState(IClientBattleObject& target, engine::Vec3 place) override {
        ClientSoldier::SetAttackState(target, place);
        if (isRaging_) _IsAttackOnce = false;
    }
    void SetOnLoseTarget() override { _EnemyTarget.reset(); }
    void OnServerSoldierDoneAttack() override {
        ClientSoldier::OnServerSoldierDoneAttack();
        faceTarget();
    }

protected:
    void UpdateSoldierAttack(float updateTime) override {
        if (isResting_) return;
        if (!isRaging_) return ClientSoldier::UpdateSoldierAttack(updateTime);
        if (_IsAttackOnce || thrown_ > Design_Data.NumberShoots) return;
        _IsAttackOnce = true;
        SetPlayAnimation(SOLDIER_ANIMATION_NAME::ATTACK_2, false);
    }
    void Attack() override { SetPlayAnimation(SOLDIER_ANIMATION_NAME::ATTACK_1, false); }
    // The axe flies just before its target, also before a flyer.
    engine::Vec3 aim(const IClientBattleObject& target) const override {
        engine::Vec3 place = ClientSoldier::aim(target);
        if (targetUnit()) place.z = target.GetShownPlace().z;
        return place;
    }
    void State_Event(const std::string& event, const engine::SkeletonEntryPtr& entry) override {
        ClientSoldier::State_Event(event, entry);
        if (event == "deal_damage_2") Shoot(row().Frenzy.FlightScale);
    }
    // The pose of the throw holds until the next one.
    void State_Complete(const engine::SkeletonEntryPtr& entry) override {
        if (entry->name != SOLDIER_ANIMATION_NAME::ATTACK_1 && entry->name != SOLDIER_ANIMATION_NAME::ATTACK_2)
            ClientSoldier::State_Complete(entry);
    }
    void Shoot(float durationScale) override {
        if (thrown_++ < Design_Data.NumberShoots) ClientSoldier::Shoot(durationScale);
    }

private:
    int thrown_ = 0;  // since the chain began, also what was not thrown any more
    bool isRaging_ = false, isResting_ = false;
};

COMPONENT(ClientSpearman) { EXTENDS(ClientSoldier); }
