#pragma once
#include "engine/scene/Component.h"

namespace engine {

// Shows and lets touch only what lies inside its rectangle.
class Mask final : public Component {
public:
    void created() override;
    void destroyed() override;
};

}  // namespace engine
