#pragma once
#include <string_view>

#include "engine/base/Vec.h"
#include "engine/scene/Component.h"

namespace engine {

// A small pulse that draws the eye to its object, for ever while it is active.
class Highlight final : public Component {
public:
    float growth = 0.08f, seconds = 0.8f;  // of one pulse

    void trigger(std::string_view name);  // "Play" and "Idle"
    bool isPlaying() const { return playing_; }

    void created() override;
    void activated(bool active) override;
    void update(float dt) override;

private:
    Vec3 scale_{1, 1, 1};
    float time_ = 0;
    bool playing_ = true;
};

}  // namespace engine
