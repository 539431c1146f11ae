#pragma once
// The roots that bind a stunned unit: they grow, hold, and wither away. A rope stays with its unit for the next stun
// and goes back to the pool with it.
#include "engine/pictures/Skeleton.h"
#include "services/VornGameObject.h"

class ClientSoldier;

class DruidMagicRope : public VornGameObject {
public:
    void created() override;
    void Initialize(ClientSoldier& unit);
    void ShowCheckTieAnim();  // ties, unless it holds already
    void DieTieAnim();
    void UpdateMagicRope();  // around the feet, or the body of a unit that flies now

private:
    engine::Checked<engine::Skeleton> skeleton_;
    engine::Ref<ClientSoldier> unit_;
};
