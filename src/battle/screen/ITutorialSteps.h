#pragma once
// What the battle tutorial holds back in the player's hands, and what it wants to hear from them.
#include "battle/session/BattleInterfaces.h"
#include "engine/base/Vec.h"

class ITutorialSteps : public IBattleTutorial {
public:
    // That of the current battle; null in every other mode.
    static ITutorialSteps* current();

    virtual bool IsInUpgradeStep() const = 0;
    virtual bool IsDoneStepSecondHuntress() const = 0;  // the next thing to teach is the upgrade
    virtual SOLDIER_CLASS DeployTutClass() const = 0;   // the only card that answers until all is taught
    // Whether a team may be dropped here.
    virtual bool CheckSpawnTutBaseOnTutMark(engine::Vec2 place) const = 0;
    virtual engine::Vec2 GetGUIDeployMarkPostion() const = 0;  // of the mark, on the screen
    virtual void DoneTutStep() = 0;
};
