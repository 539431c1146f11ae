/*
 * Gives each titan a sigil chosen by its level and ties it to the unit's life: made anew in
 * Initialize(), lit when the march begins, stopped at death. The four kinds share all of this and
 * add nothing to it; they exist to be registered under names of their own.
 */
#include "battle/client/HealthDisplay.h"
#include "battle/visuals/Effects.h"
#include "engine/base/Text.h"
#include "engine/scene/ComponentTable.h"

// A sigil glows on the ground under a titan, another one for each wave of them.
class ClientBaseTitan : public ClientSoldier {
public:
    void Initialize(const Ser_Soldier& design, ClientTeamSoldier& team, int layer) override {
        constexpr int kSigils = 5;
        ClientSoldier::Initialize(design, team, layer);
        // A unit that is initialized again would otherwise keep its old sigil under the new one.
        if (sigil_) sigil_->object().discard();
        // The level is held between 1 and 5: level 0 takes sigil 1, level 3 takes 3 and level 7
        // takes 5.
        sigil_ = addEffect(*this, engine::join("Prefabs/Effects/TitanSigil", std::clamp(design.Level, 1, kSigils)),
                           {0, 0.1f, 0.01f});
    }
    void SetMarchingState() override {
        ClientSoldier::SetMarchingState();
        if (sigil_) sigil_->play();
    }

protected:
    void OnDeath() override {
        ClientSoldier::OnDeath();
        if (sigil_) sigil_->stop();
        HealthDisplayController->Reset();  // full once more: they fall unbroken
    }

private:
    engine::ParticleSystem* sigil_ = nullptr;
};

class ClientLeafagon : public ClientBaseTitan {};
class ClientSkelegon : public ClientBaseTitan {};
class ClientFreezagon : public ClientBaseTitan {};
class ClientMagmagon : public ClientBaseTitan {};

COMPONENT(ClientLeafagon) { EXTENDS(ClientSoldier); }
COMPONENT(ClientSkelegon) { EXTENDS(ClientSoldier); }
COMPONENT(ClientFreezagon) { EXTENDS(ClientSoldier); }
COMPONENT(ClientMagmagon) { EXTENDS(ClientSoldier); }
