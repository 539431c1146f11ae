// Blows that the ground feels.
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientSoldier.h"
#include "battle/visuals/Effects.h"
#include "engine/scene/ComponentTable.h"

// The rigs tell a first, heavy blow ("atk1") from the others ("atk2").
class ClientGiant : public ClientSoldier {
protected:
    void State_Event(const std::string& event, const engine::SkeletonEntryPtr& entry) override {
        ClientSoldier::State_Event(event, entry);
        // Null for a lost target as well as for one that is no wall, so other targets are never
        // shaken.
        auto* wall = dynamic_cast<ClientWall*>(_EnemyTarget.get());
        if (!wall) return;
        // Only the beginning of the name is compared, so events with something after "atk1" count
        // too.
        if (event.starts_with("atk1")) wall->ShakeGate(1);
        if (event.starts_with("atk2")) wall->ShakeGate(0.5f);
    }
};

// Shakes walls as the giant does, and sends out its wave at each "atk2" event, whatever the target
// is.
class ClientBeast : public ClientGiant {
public:
    void created() override {
        ClientGiant::created();
        wave_ = addEffect(*this, "Prefabs/Effects/BeastWave", {0.7f, 0, -1});
    }

protected:
    void State_Event(const std::string& event, const engine::SkeletonEntryPtr& entry) override {
        // The giant's part must be called, or the beast's blows would no longer shake a wall.
        ClientGiant::State_Event(event, entry);
        if (event.starts_with("atk2") && wave_) wave_->restart();
    }

private:
    engine::ParticleSystem* wave_ = nullptr;
};

COMPONENT(ClientGiant) { EXTENDS(ClientSoldier); }
COMPONENT(ClientBeast) { EXTENDS(ClientSoldier); }
