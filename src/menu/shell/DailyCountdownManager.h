#pragma once
// Waits for the next daily reward, tells the home tab how long that is, and offers it as soon as it is there.
#include "menu/shell/Menu.h"
#include "services/VornGameObject.h"

class DailyCountdownManager : public VornGameObject {
public:
    void StartCountDown();
    void StopCountdown() { counting_.stop(); }

    static bool CheckNewDailyBonusAvaible();
    static engine::DateTime GetDailyDateThrehold();  // when the reward after one claimed now comes

private:
    engine::Routine countDown();
    engine::RoutineHandle counting_;
};
