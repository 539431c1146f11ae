// Keeps a battle's camera at 100 pixels a world unit. Every screen then shows the same width of the field, and a taller
// one more land above and below.
#include "engine/scene/Camera.h"
#include "engine/scene/ComponentTable.h"

class CameraFixSize : public engine::Component {
public:
    void created() override { update(0); }
    void update(float) override {
        object().component<engine::Camera>()->orthographicSize = engine::screen().height / 2 / engine::kPixelsPerUnit;
    }
};

COMPONENT(CameraFixSize) {}
