#include "tools/brakmoor/page/Marks.h"

#include <emscripten.h>

#include "battle/session/GameManagerController.h"
#include "engine/base/AssetFolder.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/TexturePages.h"

namespace {

class Marks : public engine::Component {
public:
    void update(float) override {
        if (engine::bakedFilesCome() && world().frame() % 50 == 0)
            engine::bakedFilesCome() = !EM_ASM_INT(return Module.files.areThere);
        if (engine::texturePages().arrived < 1) return;
        if (!std::exchange(isPlayable_, true)) EM_ASM(Module.onPlayable());
        const GameManagerController* battle = GameManagerController::Instance;
        if (engine::texturePages().isCovered || !battle || !battle->Pace.hasBegun()) return;
        if (!std::exchange(hasFought_, true)) EM_ASM(performance.mark('battle'));
    }

private:
    bool isPlayable_ = false, hasFought_ = false;
};

}  // namespace

void addMarks(engine::World& world) {
    engine::bakedFilesCome() = true;
    engine::SceneObject& object = world.create("Marks");
    object.keep();
    object.add<Marks>();
}
