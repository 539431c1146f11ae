#pragma once
// A new player's first battle, as its lesson asks for it.
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/screen/GUIController.h"
#include "battle/screen/TutorialGameplayController.h"
#include "battle/session/GameManagerController.h"
#include "names/UnitClass.h"
#include "support/Player.h"

namespace firstbattle {

inline TutorialGameplayController& lesson() { return *TutorialGameplayController::Instance; }
inline engine::Vec2 cardOf(SOLDIER_CLASS soldierClass) {
    for (const GUISlot* slot : GUIController::Instance->EquippedSlots[0]->Slots)
        if (slot->Kind.SoldierClass == soldierClass) return slot->object().position().xy();
    return {};
}
inline std::size_t teams() {
    std::size_t count = 0;
    for (const ClientTeamSoldier* team : KingdomManagerClient::current()->HomeKingdom()->Army)
        count += team->TeamBestJob != SOLDIER_CLASS::BOW_MAN;
    return count;
}

// Plays every card that is asked for, until the castle shall rise. Before each, the player does something else.
template <class Before>
void playCards(Before before) {
    using enum SOLDIER_CLASS;
    int step = 0;
    for (SOLDIER_CLASS asked : {GIANT, SWORDMAN, HUNTRESS, HUNTRESS}) {
        ++step;
        ASSERT_TRUE(player::comes([&] { return lesson().CurrentStep() == step; })) << "step " << step;
        EXPECT_EQ(lesson().DeployTutClass(), asked);
        const BattleSide& home = *GameManagerController::Instance->Sides.home();
        ASSERT_TRUE(player::comes([&] {
            return home.StaminaManager.GetCurrentStamina() >=
                   static_cast<float>(home.design(unitClass(asked).Race, asked).Cost);
        }));
        before();
        player::drag(cardOf(asked), lesson().GetGUIDeployMarkPostion());
        EXPECT_TRUE(player::comes([&] { return teams() == static_cast<std::size_t>(step); })) << "step " << step;
    }
    ASSERT_TRUE(player::comes([&] { return engine::World::current().find("UpgradeBtn"); }));
    EXPECT_TRUE(lesson().IsInUpgradeStep());
}

}  // namespace firstbattle
