/*
 * Turns the horizontal distance between the content and the current page's place into the
 * picture's alpha.
 */
#include "services/StateSpacingLineController.h"

#include <cmath>

#include "engine/scene/ComponentTable.h"

namespace {
constexpr float kGone = 30;  // pixels between the view and its page
}

void StateSpacingLineController::update(float) {
    const float page = ScrollSnap_GC->pagePosition(ScrollSnap_GC->currentPage()).x;
    const float away = std::abs(page - ScrollSnap_GC->contentPosition().x);
    // Alpha is 1 at no distance, 0.5 at 15 pixels and 0 from 30 on.
    object().component<engine::Image>()->setAlpha(std::max(1 - away / kGone, 0.0f));
}

COMPONENT(StateSpacingLineController) { NEEDS(ScrollSnap_GC); }
