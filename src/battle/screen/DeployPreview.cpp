/*
 * Shows the player what a drag would lead to, through three independent parts. The alert marks are
 * matched anew against the dragged team's targets on each update, and the list of alerts owns the
 * marks. The label grows and shrinks by tweens that cancel one another. The field areas are
 * measured from the object's own left edge to the limit line, and follow that line only while they
 * are displayed.
 */
#include "battle/screen/DeployPreview.h"

#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/FieldController.h"
#include "battle/client/HealthDisplay.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/session/GameManagerController.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Screen.h"

using namespace engine;

namespace {
constexpr float kMarkAbove = 0.2f;                     // the unit's bar
constexpr float kMarkZ = -3;                           // in front of the unit's bar
constexpr float kBobHeight = 0.1f, kBobTime = 0.5f;    // world units, seconds
constexpr float kHiddenScale = 0.01f;                  // of the label's own
constexpr float kLabelTime = 0.3f, kHideWait = 0.02f;  // seconds
constexpr float kFadeTime = 0.12f;
}  // namespace

// ---- marks over the enemies ----

void AlertObjectManager::UpdateAlertManager(const ClientTeamSoldier& dragged) {
    // Mark and sweep: all flags are cleared, each soldier's target sets its own again, and what
    // stays unconfirmed is removed. A mark whose enemy is still a target thus survives from call
    // to call.
    for (Alert& alert : AlertObjectList) alert.isConfirmed = false;
    for (ClientSoldier* soldier : dragged.Soldiers) {
        const Ser_Soldier& design = soldier->Design_Data;
        Vec3 place = soldier->object().position();
        ClientSoldier* target = KingdomManagerClient::current()->GetNearestEnemyTargetForHome(
            soldier->ClientID, place, design.Range, design.RangeFind, design.Target_Types);
        // Behind a fence it would not be attacked, and the unit doesn't look further.
        if (target && !FieldGeometry::get().CheckLineIntersectWithFence(place, target->object().position()))
            confirm(*target);
    }
    // The mark is destroyed together with its entry, because nothing else here holds a pointer to
    // it.
    std::erase_if(AlertObjectList, [](const Alert& alert) {
        if (!alert.isConfirmed) alert.mark->destroy();
        return !alert.isConfirmed;
    });
    // Placing must follow the sweep: it dereferences the soldier without a check, and only entries
    // confirmed in this very call are sure to have one.
    for (const Alert& alert : AlertObjectList) place(alert);
}

void AlertObjectManager::confirm(ClientSoldier& target) {
    // Several soldiers may share a target, which still gets one mark. Its start time is kept, so
    // the bobbing doesn't begin again.
    for (Alert& alert : AlertObjectList)
        if (alert.soldier == &target) {
            alert.isConfirmed = true;
            return;
        }
    if (SwordAlertPrefabs) AlertObjectList.push_back({&SwordAlertPrefabs->spawn(), target, world().time(), true});
}

// The marks don't hang on their units, which go back to the pool at any time.
void AlertObjectManager::place(const Alert& alert) const {
    const ClientSoldier& soldier = *alert.soldier.get();
    const SceneObject& carrier =
        soldier.HealthDisplayController ? soldier.HealthDisplayController->object() : soldier.object();
    // A sawtooth: the mark rises by 0.1 in half a second and drops back at once. At an age of 0.75
    // s the remainder is 0.25 s, which gives 0.05.
    float bob = static_cast<float>(std::fmod(world().time() - alert.since, kBobTime)) / kBobTime * kBobHeight;
    Vec3 bar = carrier.position();
    alert.mark->setPosition({bar.x, bar.y + kMarkAbove + bob, soldier.object().position().z + kMarkZ});
}

void AlertObjectManager::Clean() {
    for (const Alert& alert : AlertObjectList) alert.mark->destroy();
    AlertObjectList.clear();
}

// ---- the team's name ----

void DeployTextObject::created() {
    VornGameObject::created();
    HideDeployText(false);
}

void DeployTextObject::DisplayDeployText(bool isAnim) {
    SceneObject& label = Text->object();
    // Stops a hiding that is still under way, which would otherwise shrink the label again and
    // make it transparent.
    tween::cancel(label);
    // Replaces the whole colour, alpha included, since hiding leaves the alpha at 0.
    SetColor({});
    if (isAnim)
        tween::scale(label, {1, 1, 1}, kLabelTime);
    else
        label.setLocalScale(1);
}

void DeployTextObject::HideDeployText(bool isAnim) {
    SceneObject& label = Text->object();
    tween::cancel(label);
    // The end state of both ways of hiding: at once, or after the shrinking tween.
    auto vanish = [this] {
        Text->setAlpha(0);
        Text->object().setLocalScale(kHiddenScale);
    };
    if (!isAnim) return vanish();
    tween::scale(label, {kHiddenScale, kHiddenScale, kHiddenScale}, kLabelTime).delay(kHideWait).then(vanish);
}

// ---- the field ----

void FieldGUI::Initialize() {
    Rect field = FieldGeometry::get().BoxField;
    // The object stands on the field's left edge, and updateAreas measures from there, so this
    // must be set before it is called.
    object().setPosition({field.min.x, field.center().y, object().position().z});
    object().rectangle()->setSize(field.size() * kPixelsPerUnit);
    updateAreas();
}

void FieldGUI::UpdateController(float) {
    if (_IsDisplay) updateAreas();
}

void FieldGUI::updateAreas() {
    Vec2 size = FieldGeometry::get().BoxField.size() * kPixelsPerUnit;
    // For a field from x -4 to 4 with the limit at 1, blue is 5 units wide and red gets the other
    // 3, starting where blue ends.
    float width = (FieldController::Instance->LimitPos() - object().position().x) * kPixelsPerUnit;
    BlueAreaImg->setSize({width, size.y});
    RedAreaImg->setSize({size.x - width, size.y});
    BlueAreaImg->object().setLocalPosition({});
    RedAreaImg->object().setLocalPosition({width, 0});
}

void FieldGUI::show(bool isDisplay) {
    // The areas aren't updated while hidden, so they are brought up to date before they fade in.
    if (isDisplay && !_IsDisplay) updateAreas();
    _IsDisplay = isDisplay;
    tween::fade(object(), *object().component<CanvasGroup>(), isDisplay ? 1 : 0, kFadeTime);
}

COMPONENT(AlertObjectManager) { TAKES(SwordAlertPrefabs); }
COMPONENT(DeployTextObject) { NEEDS(Text); }
COMPONENT(FieldGUI) { NEEDS(RedAreaImg, BlueAreaImg); }
