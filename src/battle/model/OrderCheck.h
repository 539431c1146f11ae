#pragma once
// What the player of another device can have ordered. That device refuses by itself what he cannot pay and where he may
// not deploy, but its program may be anybody's, so the host looks again when it carries an order out. A slow line
// brings orders late and in heaps; there is room for that.
#include "battle/model/StaminaObject.h"

class ServerKingdom;
struct SpawnArmy;

class OrderCheck {
public:
    explicit OrderCheck(const ServerKingdom& kingdom);
    void startClock() { account_.StartRunning(); }
    void updateClock(float updateTime) { account_.UpdateStamina(updateTime); }

    // False when no screen can have given the order; otherwise it is paid.
    bool accepts(const SpawnArmy& order);
    bool acceptsUpgrade();

private:
    bool pay(int price);

    const ServerKingdom& kingdom_;
    StaminaObject account_;  // may go below 0, unlike the kingdom's own
};
