/*
 * Until the battle's tutorial reports its complete step, the regular update does nothing and only
 * SpawnTutorialUnit deploys; from then on a random pick between two classes goes through the
 * inherited HandleSpawnSoldier.
 */
#include "battle/ai/RivurazeAI_Tut.h"

#include "battle/model/FieldGeometry.h"
#include "battle/session/GameManagerController.h"

namespace {
bool isAllTaught() {
    const IBattleTutorial* tutorial = GameManagerController::Instance->Tutorial_GC;
    return tutorial && tutorial->IsInCompleteStep();
}
}  // namespace

void RivurazeAI_Tut::UpdateAI(float updateTime) {
    if (!isAllTaught()) return;
    // A choice still pending is kept and not drawn again.
    if (_SelectedIndex < 0)
        _SelectedIndex = slotOf(dice().chance(50) ? SOLDIER_CLASS::SWORDMAN : SOLDIER_CLASS::HUNTRESS);
    HandleSpawnSoldier(updateTime);
}

void RivurazeAI_Tut::SpawnTutorialUnit() {
    _SelectedIndex = slotOf(SOLDIER_CLASS::SWORDMAN);
    HandleSpawnSoldier(0);
}

engine::Vec2 RivurazeAI_Tut::GetSoldierPosition(const CharacterSoldierKind&) {
    return FieldGeometry::get().TutorialBot.at(isAllTaught() ? 1 : 0);
}
