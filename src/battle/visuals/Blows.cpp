// Close fighters whose weapons leave something in the air.
#include "battle/visuals/Effects.h"
#include "engine/scene/ComponentTable.h"

// Sparks fly at every event that reaches it, whatever its name, while the centaur waits for the
// one that deals damage.
class ClientAxe : public ClientSoldier {
public:
    void created() override {
        ClientSoldier::created();
        sparks_ = addEffect(*this, "Prefabs/Effects/AxeSparks", {0.13f, 0.17f, -0.05f});
    }

protected:
    void State_Event(const std::string& event, const engine::SkeletonEntryPtr& entry) override {
        ClientSoldier::State_Event(event, entry);
        // Stays null without a template. A restart lets one system serve every blow.
        if (sparks_) sparks_->restart();
    }

private:
    engine::ParticleSystem* sparks_ = nullptr;
};

class ClientCentaurus : public ClientSoldier {
public:
    void created() override {
        ClientSoldier::created();
        slash_ = addEffect(*this, "Prefabs/Effects/CentaurSlash", {0.45f, 0.35f, -3});
    }

protected:
    void State_Event(const std::string& event, const engine::SkeletonEntryPtr& entry) override {
        ClientSoldier::State_Event(event, entry);
        // Other events of the swing leave the slash alone.
        if (event == EVENT_SPINE_ANIMATION_NAME::DEAL_DAMAGE && slash_) slash_->restart();
    }

private:
    engine::ParticleSystem* slash_ = nullptr;
};

// Shows when two of its talents work.
class ClientCavalry : public ClientSoldier {
public:
    // Place and talent must both match, or nothing is shown: blocking counts when damage is taken,
    // the pillar bonus when attacking. Each call makes a copy of its own, which showOnce() removes
    // after one second, so two quick blocks may overlap and no pointer is kept.
    void ActiveTalentSkillAtClient(TALENT_SKILL_ACTIVE_PLACE_ID place, TALENT_ID talent) override {
        constexpr float kSeconds = 1;
        if (place == TALENT_SKILL_ACTIVE_PLACE_ID::TAKE_DAMAGE && talent == TALENT_ID::BLOCK_RANGE_DAMAGE)
            showOnce(*this, "Prefabs/Effects/BlockTalent", {0, 0.25f, -1}, kSeconds);
        if (place == TALENT_SKILL_ACTIVE_PLACE_ID::ATTACK && talent == TALENT_ID::BONUS_DAMAGE_ON_PILLAR)
            showOnce(*this, "Prefabs/Effects/BonusDamageOnPillarTalent", {0.125f, 1, -1}, kSeconds);
    }
};

COMPONENT(ClientAxe) { EXTENDS(ClientSoldier); }
COMPONENT(ClientCentaurus) { EXTENDS(ClientSoldier); }
COMPONENT(ClientCavalry) { EXTENDS(ClientSoldier); }
