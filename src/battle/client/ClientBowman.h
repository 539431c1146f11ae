#pragma once
// An archer on the wall. He stays where he was put, and his bar shows the hit points of the wall under him.
#include "battle/client/ClientSoldier.h"

class HealthTextDisplay;

class ClientBowman : public ClientSoldier {
public:
    void UpdateSoldier(float updateTime) override;
    void SetMarchingState() override;
    void SetFindState() override;
    void SetAttackState(IClientBattleObject& target, engine::Vec3 place) override;

    // The wall was hit; only one archer of a side shows the bar.
    void Injure(int wallHp, int wallMaxHp, bool isDisplay);
    void UpgradeHpText(int wallHp);

protected:
    void Attack() override;
    void InitializeHealthDisplay() override;
    void UpdateHealthCoreByTween(int currentHp, int maxHp, bool isDisplay) override;

private:
    HealthTextDisplay* display_ = nullptr;
};
