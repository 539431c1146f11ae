#include "menu/shell/MenuSwipeTabController.h"

#include <cmath>

#include "engine/controls/Input.h"
#include "engine/scene/ComponentTable.h"
#include "services/ChangingSettings.h"

using namespace engine;

namespace {
constexpr float kLongest = 0.2f, kLeastWay = 200;  // seconds, logical pixels
constexpr float kStill = 10;                       // pixels by which a list may move and nobody minds
}  // namespace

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
        heldAt_ = finger;
        listAt_ = listPlace();
        isHeld_ = isAllowed() && isListAtItsEnd();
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
           !(home && home->IsSearchingBattle()) && std::abs(listPlace() - listAt_) < kStill;
}

const ScrollView* MenuSwipeTabController::openList() const {
    for (const TabGUI* tab : menu_->TabGUIContents)
        if (tab->IsActive) return tab->object().find<ScrollView>();
    return nullptr;
}

bool MenuSwipeTabController::isListAtItsEnd() const {
    const ScrollView* list = openList();
    const float place = list ? list->normalizedPosition().y : 1;
    return place <= 0 || place >= 1;
}

float MenuSwipeTabController::listPlace() const {
    const ScrollView* list = openList();
    return list ? list->contentPosition().y : 0;
}

COMPONENT(MenuSwipeTabController) {}
