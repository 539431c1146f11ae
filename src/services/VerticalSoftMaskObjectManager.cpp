/*
 * Sets the depth of the fade at each edge of the window from how far the list reaches past it.
 */
#include "services/VerticalSoftMaskObjectManager.h"

#include <algorithm>

#include "engine/controls/ScrollView.h"
#include "engine/scene/ComponentTable.h"

void VerticalSoftMaskObjectManager::update(float) {
    engine::Rectangle& window = *object().rectangle();
    const engine::Rectangle& list = *object().component<engine::ScrollView>()->content();
    const engine::Rect shown = window.worldBounds(), whole = list.worldBounds();
    // A list that reaches 10 below fades over 10, one that reaches 100 over Softness; one that
    // ends inside gives a negative distance and so 0.
    window.fadeBelow = std::clamp(shown.min.y - whole.min.y, 0.0f, Softness);
    window.fadeAbove = std::clamp(whole.max.y - shown.max.y, 0.0f, Softness);
}

COMPONENT(VerticalSoftMaskObjectManager) { TAKES(Softness); }
