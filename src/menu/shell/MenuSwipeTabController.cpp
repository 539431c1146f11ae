#include "menu/shell/MenuSwipeTabController.h"

#include "engine/controls/Input.h"
#include "engine/controls/ScrollView.h"
#include "engine/scene/ComponentTable.h"
#include "services/ChangingSettings.h"

using namespace engine;

namespace {
constexpr float kLongest = 0.2f, kLeastWay = 200;  // seconds, logical pixels
}

void MenuSwipeTabController::started() { menu_ = object().find<MenuGUIController>(); }

void MenuSwipeTabController::update(float updateTime) {
    const Input& input = world().system<Input>();
    const Vec2 finger = input.pointerPosition();
    const ICardsTab* cards = menu_->GetTabCardEquipment();
    const bool isOverBar = finger.x < menu_->LeftTabDeactivePnl->object().rectangle()->worldBounds().max.x;
    if (isOverBar || (cards && cards->IsDraggingCard())) {
        isHeld_ = false;
        return;
    }
    if (input.pointerWentDown()) {
        isHeld_ = isListAtItsEnd();  // else it is the list that he swipes, also where it comes to its end
        heldAt_ = finger;
        heldFor_ = 0;
    } else if (input.pointerWentUp() && std::exchange(isHeld_, false)) {
        const float way = finger.y - heldAt_.y;
        if (heldFor_ > kLongest || std::abs(way) < kLeastWay || !isAllowed()) return;
        way > 0 ? menu_->SelectDownTab() : menu_->SelectUpTab();
    }
    heldFor_ += updateTime;
}

bool MenuSwipeTabController::isAllowed() const {
    const IHomeTab* home = menu_->GetTabStartBattleGUI();
    return GAME_SETTING::GAME_MODE != GAME_MODE::TUTORIAL && !menu_->IsBlocked() && !menu_->DialogPnl->IsShown() &&
           !(home && home->IsSearchingBattle()) && isListAtItsEnd();
}

bool MenuSwipeTabController::isListAtItsEnd() const {
    for (const TabGUI* tab : menu_->TabGUIContents) {
        const ScrollView* list = tab->IsActive ? tab->object().find<ScrollView>() : nullptr;
        const float place = list ? list->normalizedPosition().y : 1;
        if (place > 0 && place < 1) return false;
    }
    return true;
}

COMPONENT(MenuSwipeTabController) {}
