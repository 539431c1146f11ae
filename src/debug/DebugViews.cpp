#include "debug/DebugViews.h"

#include <cmath>
#include <numbers>

#include "battle/model/HostServerGameManager.h"
#include "battle/model/ServerKingdom.h"
#include "battle/model/ServerSoldier.h"
#include "battle/model/ServerTeamSoldier.h"
#include "battle/session/GameManagerController.h"
#include "engine/controls/Canvas.h"
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Graphic.h"
#include "engine/controls/Input.h"
#include "engine/pictures/Font.h"
#include "engine/scene/Camera.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Screen.h"

using namespace engine;

namespace {

constexpr float kThin = 2;  // logical pixels
constexpr Color kHome{0.3f, 0.7f, 1, 0.9f}, kEnemy{1, 0.4f, 0.3f, 0.9f};
constexpr Color kActs{0.3f, 1, 0.4f, 0.9f}, kBlocks{1, 0.3f, 0.3f, 0.6f};

void circle(DrawList& list, const Camera& camera, Vec3 middle, float radius, Color color) {
    constexpr int kSides = 24;
    auto corner = [&](int i) {
        const float turn = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / kSides;
        return camera.worldToScreen(middle + Vec3(radius * std::cos(turn), radius * std::sin(turn), 0));
    };
    for (int i = 0; i < kSides; ++i) list.line(corner(i), corner(i + 1), kThin, color);
}

void label(DrawList& list, Vec2 middle, const std::string& text) {
    TextStyle style;
    style.size = 16;
    const TextBlock block(text, style);
    Affine place;
    place.tx = middle.x - block.size().x / 2;
    place.ty = middle.y;
    block.paint(list, place);
}

void frame(DrawList& list, Rect area, Color color) {
    const Vec2 corners[] = {area.min, {area.max.x, area.min.y}, area.max, {area.min.x, area.max.y}, area.min};
    for (int i = 0; i < 4; ++i) list.line(corners[i], corners[i + 1], kThin, color);
}

// Where touches end, for one control and all below it.
void touchAreas(DrawList& list, const SceneObject& object, bool acts) {
    const auto group = object.component<CanvasGroup>();
    if (!object.isActive() || (group && !group->blocksTouches)) return;
    acts = acts || object.component<PointerClickHandler>() || object.component<PointerDownHandler>() ||
           object.component<DragHandler>();
    if (const auto graphic = object.component<Graphic>(); graphic && graphic->catchesTouches)
        frame(list, graphic->worldBounds(), acts ? kActs : kBlocks);
    for (int i = 0; i < object.childCount(); ++i) touchAreas(list, *object.child(i), acts);
}

}  // namespace

Rect DebugViews::worldBounds() const { return screen().visible(); }

void DebugViews::paint(const Painter& painter) const {
    DrawList& list = painter.list;
    if (IsTouchAreas)
        for (const Canvas* canvas : screenCanvases(world())) touchAreas(list, canvas->object(), false);
    const GameManagerController* battle = GameManagerController::Instance;
    const HostServerGameManager* host = battle ? battle->host() : nullptr;
    const Camera* camera = Camera::main();
    if (!host || !camera) return;
    for (const auto& kingdom : host->ServerKingdoms) {
        const Color color = kingdom->GetIsHome() ? kHome : kEnemy;
        for (const ServerTeamSoldier* team : kingdom->TeamSoldiers) {
            if (IsTeams)
                label(list, camera->worldToScreen(team->Position),
                      join(team->TeamID, " ", enumName(team->State), " ", team->Soldiers.size()));
            for (const ServerSoldier* unit : team->Soldiers) {
                const IServerBattleObject* target = unit->GetEnemyTarget();
                if (IsRanges) circle(list, *camera, unit->GetPosition(), unit->Range + unit->BoundRange, color);
                if (IsTargets && target && !target->IBattleObjectIsDead())
                    list.line(camera->worldToScreen(unit->GetPosition()), camera->worldToScreen(target->GetPosition()),
                              kThin, color);
            }
        }
    }
}

COMPONENT(DebugViews) {}
