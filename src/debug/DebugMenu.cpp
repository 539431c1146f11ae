#include "debug/DebugMenu.h"

#include "engine/scene/ComponentTable.h"
#include "engine/scene/Resources.h"
#include "engine/templates/Template.h"
#include "menu/shell/Menu.h"

using namespace engine;

void addDebugMenu(World& world) {
    World::Use use(world);
    if (const auto menu = load<Template>("layouts/debug/menu")) menu->spawn().keep();
}

void DebugMenu::update(float) {
    IMenuScene* menu = IMenuScene::Instance;
    WinLosePnl->setActive(menu && menu->screen());
    Views->IsTargets = TargetsToggle->isOn();
    Views->IsRanges = RangesToggle->isOn();
    Views->IsTeams = TeamsToggle->isOn();
    Views->IsTouchAreas = TouchToggle->isOn();
}

void DebugMenu::OnOpenBtnTouch() { Panel->setActive(!Panel->isActiveSelf()); }

COMPONENT(DebugMenu) {
    NEEDS(Panel, WinLosePnl, TargetsToggle, RangesToggle, TeamsToggle, TouchToggle, Views);
    HANDLES(OnOpenBtnTouch);
}
