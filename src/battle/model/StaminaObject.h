#pragma once
// The stamina that pays for deployments and kingdom upgrades. Host, views and computer opponent keep one a kingdom; the
// host's decides.
#include <string>

#include "battle/protocol/BattleSnapshot.h"
#include "design/Records.h"

class StaminaObject {
public:
    // Starts with 5 and stands still until StartRunning.
    StaminaObject(std::string clientID, const Ser_OverallParameters& level);

    float GetCurrentStamina() const { return _CurrentStamina; }
    float GetMaxStamina() const { return _MaxStamina; }
    void SetCurrentStamina(float stamina) { _CurrentStamina = stamina; }
    void StartRunning() { Running = true; }
    void StopRunning() { Running = false; }
    void UpdateStamina(float updateTime);
    bool SpendStamina(int cost);                       // false without a change when it does not suffice
    void Upgrade(const Ser_OverallParameters& level);  // what it holds stays
    // For this device's own side, every frame: the host hears of its stamina every 1.5 s.
    bool isReportDue(float updateTime);
    // Takes over what the other device has reported; makes up for 0.3 s on the way. The clock value is not used.
    void RefreshStamina(float reportedStamina, float clockValue);
    StaminaJSONData ExportToNetworkData() const;
    void ImportNetworkData(const StaminaJSONData& data);

    std::string ClientID;
    int Level = 1;
    bool Running = false;

private:
    float _CurrentStamina = 5, _MaxStamina = 0;
    float _StaminaPerTotalTime = 0, _TotalTimeUpdate = 1;  // gained in so many seconds
    float _ReportStaminaTime = 0;
};
