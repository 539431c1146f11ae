/*
 * Shows how far the next kingdom level is and passes a press of the button on as an order.
 * UpdateGUI redraws everything from the values it is given and keeps only the level and its whole
 * waiting time, which the crown needs. A tutorial holds back both the ready panel and the press
 * outside of its upgrade step.
 */
#include "battle/screen/GUIUpgrade.h"

#include "battle/screen/ITutorialSteps.h"
#include "battle/session/PlayerOrders.h"
#include "engine/scene/ComponentTable.h"
#include "names/VornUtil.h"

using namespace engine;

void GUIUpgrade::created() {
    VornGameObject::created();
    show(false);
}

void GUIUpgrade::show(bool isReady) {
    UpgradeReadyPnl->setActive(isReady);
    LevelUpAlertGUI->setActive(isReady);
    UpgradeProcessPnl->setActive(!isReady);
}

void GUIUpgrade::UpdateGUI(float cooldownTime, float energyNextUpgrade, int level, bool isReadyUpgrade,
                           bool isEnoughEnergy) {
    const ITutorialSteps* tutorial = ITutorialSteps::current();
    show(_IsRunning && isReadyUpgrade && (!tutorial || tutorial->IsInUpgradeStep()));
    // The cooldown seen when the level changes counts as the whole wait: with 30 then and 12 now,
    // the crown is 0.6 full. The floor of 0.1 prevents a division by zero.
    if (std::exchange(waitsFor_, level) != level) wholeWait_ = std::max(cooldownTime, 0.1f);
    CrownFill->fillAmount = _IsRunning ? 1 - cooldownTime / wholeWait_ : 1;
    CostPnl->setActive(_IsRunning);
    if (!_IsRunning) {
        CooldownUpgradeTxt->setText("MAX");
        NextToUpgradeTxt->setText("--");
        return;
    }
    std::string cost = text(cutToInt(energyNextUpgrade));
    NextToUpgradeTxt->setText(cost);
    NextToUpgradeTxt2->setText(cost);
    // Levels count from 0 here, so level 0 reads as LEVEL 1.
    LevelTxt->setText(join("LEVEL ", level + 1));
    CooldownUpgradeTxt->setText(VornUtil::GetClockText(cooldownTime));
    UpgradeBtn->isInteractable = isEnoughEnergy;
    UpgradeDisableImg->setActive(!isEnoughEnergy);
}

void GUIUpgrade::OnUpgradeBtnPress() {
    ITutorialSteps* tutorial = ITutorialSteps::current();
    if (tutorial && !tutorial->IsInUpgradeStep()) return;
    // The step is done only if the upgrade was accepted.
    if (upgradeKingdom(*GameManagerController::Instance) && tutorial) tutorial->DoneTutStep();
}

COMPONENT(GUIUpgrade) {
    NEEDS(UpgradeReadyPnl, UpgradeProcessPnl, CrownFill, CostPnl, LevelUpAlertGUI, UpgradeDisableImg, UpgradeBtn,
          LevelTxt, CooldownUpgradeTxt, NextToUpgradeTxt, NextToUpgradeTxt2);
    HANDLES(OnUpgradeBtnPress);
}
