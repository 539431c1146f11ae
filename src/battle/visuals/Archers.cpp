// Archers that choose their shot by the way it has to go.
#include "battle/client/ClientSoldier.h"
#include "battle/visuals/Effects.h"
#include "engine/scene/ComponentTable.h"

class ClientHuntress : public ClientSoldier {
public:
    // She switches without gliding from one to the next.
    void SetPlayAnimation(std::string_view name, bool isLoop) override {
        ClientSoldier::SetPlayAnimation(name, isLoop);
        if (const engine::SkeletonEntryPtr& entry = skeleton().current()) entry->mixDuration = 0;
    }

protected:
    void Attack() override {
        constexpr float kFar = 1.75f;
        IClientBattleObject* target = _EnemyTarget.get();
        bool isFar = target && wayTo(*target) > kFar;
        SetPlayAnimation(isFar ? SOLDIER_ANIMATION_NAME::ATTACK_3 : SOLDIER_ANIMATION_NAME::ATTACK_1, false);
    }
    // Split arrows come one by one, with the targets that the host has found for them.
    void Shoot(float durationScale) override {
        if (!Design_Data.TalentExecution.GetTalent(Design_Data.Level, TALENT_ID::HUNTRESS_SPLIT_ARROW))
            ClientSoldier::Shoot(durationScale);
    }
};

// His arrows burn, on the string too, and the host finds their targets.
class ClientFletcher : public ClientSoldier {
public:
    void created() override {
        ClientSoldier::created();
        fire_ = addEffect(*this, "Prefabs/Effects/FletcherFlameOnBow", {0, 0, -1});
    }
    void UpdateSoldier(float updateTime) override {
        ClientSoldier::UpdateSoldier(updateTime);
        int arrow = skeleton().bone("fire_mapping");
        if (fire_ && fire_->isPlaying() && arrow >= 0)
            fire_->object().setLocalPosition(engine::Vec3(skeleton().bonePlace(arrow), -1));
    }

protected:
    void Attack() override {
        constexpr float kFar = 2;
        std::string_view animation = SOLDIER_ANIMATION_NAME::ATTACK_1;
        if (IClientBattleObject* target = _EnemyTarget.get()) {
            if (target->GetTransform().position().y - object().position().y < -kFar)
                animation = SOLDIER_ANIMATION_NAME::ATTACK_3;
            else if (wayTo(*target) > kFar)
                animation = SOLDIER_ANIMATION_NAME::ATTACK_2;
        }
        SetPlayAnimation(animation, false);
    }
    void State_Event(const std::string& event, const engine::SkeletonEntryPtr& entry) override {
        ClientSoldier::State_Event(event, entry);
        if (!fire_) return;
        const bool isFighting = State == SOLDIER_STATE::FIND || State == SOLDIER_STATE::ATTACK;  // not yet to come
        if (event == "fire_mapping_on" && isFighting) fire_->play();
        if (event == "fire_mapping_off") fire_->stop();
    }
    void Shoot(float) override {}
    void OnDeath() override {
        if (fire_) fire_->stop();
        ClientSoldier::OnDeath();
    }

private:
    engine::ParticleSystem* fire_ = nullptr;
};

COMPONENT(ClientHuntress) { EXTENDS(ClientSoldier); }
COMPONENT(ClientFletcher) { EXTENDS(ClientSoldier); }
