#pragma once
#include "engine/scene/Component.h"

namespace engine {

// Scenery behind a screen of controls, in its middle or a little beside it: grows where the window is higher than it,
// in place of ending in black strips.
class CoversScreen final : public Component {
public:
    void created() override;
    void update(float dt) override;
};

}  // namespace engine
