// Units that call others to the field, and stand still with their whole team until these have come.
#include "battle/visuals/Effects.h"
#include "engine/scene/ComponentTable.h"
#include "services/AudioController.h"

// StartSkill() raises a flag that holds back the unit's own updates and is reported through
// IsInStateNeedStopMarching(); EndSkill() lowers it again. In between, the "summon_key" event of
// the animation calls OnSummon(), where each kind adds what belongs to its spell.
class Summoner : public ClientSoldier {
public:
    void Initialize(const Ser_Soldier& design, ClientTeamSoldier& team, int layer) override {
        ClientSoldier::Initialize(design, team, layer);
        // Death does not lower the flag, so a unit that fell in the middle of a spell would
        // otherwise begin its next life unable to move.
        isSummoning_ = false;
        if (effect_) effect_->clear();
    }
    void UpdateSoldier(float updateTime) override {
        if (!isSummoning_) ClientSoldier::UpdateSoldier(updateTime);
    }
    void StartSkill(engine::Vec3 place) override {
        ClientSoldier::StartSkill(place);
        isSummoning_ = true;
        SetPlayAnimation(SOLDIER_ANIMATION_NAME::ATTACK_2, false);
    }
    // Lowering the flag is what lets UpdateSoldier() go on.
    void EndSkill(engine::Vec3) override {
        isSummoning_ = false;
        if (effect_) effect_->stop();
    }
    bool IsInStateNeedStopMarching() const override { return isSummoning_; }

protected:
    void State_Event(const std::string& event, const engine::SkeletonEntryPtr& entry) override {
        ClientSoldier::State_Event(event, entry);
        if (event == "summon_key") OnSummon();
    }
    virtual void OnSummon() = 0;  // the moment of the spell
    void OnDeath() override {
        if (effect_) effect_->stop();
        ClientSoldier::OnDeath();
    }
    void playSound(std::string_view sound) { AudioController::get().PlaySound(sound); }

    // Set by each kind in its created(); null when the template is missing, hence the checks.
    engine::ParticleSystem* effect_ = nullptr;

private:
    bool isSummoning_ = false;
};

// Effect and sound both wait for the event.
class ClientTreant : public Summoner {
public:
    void created() override {
        Summoner::created();
        effect_ = addEffect(*this, "Prefabs/Effects/TreantSummon", {0, 0, -0.1f});
    }

protected:
    void OnSummon() override {
        if (effect_) effect_->restart();
        playSound(AudioClipDefines::EFFECT_SUMMON_BUSH_TREANT);
    }
};

// His effect begins with the skill itself; the event brings only the sound.
class ClientNecromancer : public Summoner {
public:
    void created() override {
        Summoner::created();
        effect_ = addEffect(*this, "Prefabs/Effects/NecomancerSummon", {0, 0, 2});
    }
    void StartSkill(engine::Vec3 place) override {
        Summoner::StartSkill(place);
        if (effect_) effect_->restart();
    }

protected:
    void OnSummon() override { playSound(AudioClipDefines::EFFECT_SUMMON_SKELETON_SUMMONER); }
    // The sigil goes out with him.
    void OnDeath() override {
        // Comes before the base class, which would only stop the effect.
        if (effect_) effect_->clear();
        Summoner::OnDeath();
    }
};

COMPONENT(ClientTreant) { EXTENDS(ClientSoldier); }
COMPONENT(ClientNecromancer) { EXTENDS(ClientSoldier); }
