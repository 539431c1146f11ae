#include "tools/brakmoor/page/Marks.h"

#include <emscripten.h>

#include "battle/session/GameManagerController.h"
#include "engine/base/AssetFolder.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/TexturePages.h"
#include "tools/brakmoor/page/WarmUp.h"

EM_JS(bool, filesAreThere, (), { return Files.areThere(); });
EM_JS(void, pageGiveWay, (), { Page.giveWay(); });
EM_JS(void, pageMarkBattle, (), { performance.mark('battle'); });

namespace {

class Marks : public engine::Component {
public:
    void update(float) override {
        if (engine::bakedFilesCome() && world().frame() % 50 == 0) engine::bakedFilesCome() = !filesAreThere();
        // Below a loading screen, or where one would be when the game begins in the midst of a scene.
        constexpr std::uint64_t kStart = 10;  // frames
        const engine::TexturePages& pages = engine::texturePages();
        if (pages.cover || (pages.arrived < 1 && world().frame() > kStart)) warmUp_.step();
        if (pages.arrived < 1) return;
        if (!std::exchange(isPlayable_, true)) pageGiveWay();
        const GameManagerController* battle = GameManagerController::Instance;
        if (pages.isCovered || !battle || !battle->Pace.hasBegun()) return;
        if (!std::exchange(hasFought_, true)) pageMarkBattle();
    }

private:
    bool isPlayable_ = false, hasFought_ = false;
    WarmUp warmUp_;
};

}  // namespace

void addMarks(engine::World& world) {
    engine::bakedFilesCome() = true;
    engine::SceneObject& object = world.create("Marks");
    object.keep();
    object.add<Marks>();
}
