/*
 * Lights a card's frame while a finger is down and opens the unit's details on a short tap. The
 * press time noted on the way down is what the click is measured against.
 */
#include "menu/cards/TouchHandler.h"

#include "engine/scene/ComponentTable.h"
#include "menu/shell/Menu.h"
#include "services/AudioController.h"

using namespace engine;

namespace {
constexpr double kTapSeconds = 0.3;  // a longer touch is none
}

void TouchHandler::OnPointerDown(const PointerEvent&) {
    pressedAt_ = world().time();
    AudioController::get().PlayButtonSound();
    EquippmentSlot->SetHightLight(true);
}

void TouchHandler::OnPointerUp(const PointerEvent&) { EquippmentSlot->SetHightLight(false); }

void TouchHandler::OnPointerClick(const PointerEvent&) {
    const bool isLesson = menuScreen().lesson() != nullptr;
    // A tap of 0.25 seconds counts, one of 0.4 doesn't.
    if (!isLesson && world().time() - pressedAt_ <= kTapSeconds) showUnitDetail(EquippmentSlot->Kind);
}

COMPONENT(TouchHandler) { NEEDS(EquippmentSlot); }
