#include "battle/model/StaminaObject.h"

#include <algorithm>
#include <utility>

StaminaObject::StaminaObject(std::string clientID, const Ser_OverallParameters& level) : ClientID(std::move(clientID)) {
    Upgrade(level);
}

void StaminaObject::Upgrade(const Ser_OverallParameters& level) {
    Level = level.Level;
    _MaxStamina = static_cast<float>(level.MaxStamina);
    _StaminaPerTotalTime = level.StaminaOneRound;
    _TotalTimeUpdate = level.StaminaRegenerate;
}

void StaminaObject::UpdateStamina(float updateTime) {
    if (!Running || _CurrentStamina >= _MaxStamina) return;
    _CurrentStamina = std::min(_CurrentStamina + _StaminaPerTotalTime * (updateTime / _TotalTimeUpdate), _MaxStamina);
}

bool StaminaObject::SpendStamina(int cost) {
    if (_CurrentStamina < static_cast<float>(cost)) return false;
    _CurrentStamina -= static_cast<float>(cost);
    return true;
}

bool StaminaObject::isReportDue(float updateTime) {
    constexpr float kReportTime = 1.5f;
    _ReportStaminaTime += updateTime;
    if (_ReportStaminaTime < kReportTime) return false;
    _ReportStaminaTime -= kReportTime;
    return true;
}

void StaminaObject::RefreshStamina(float reportedStamina, float) {
    constexpr float kTravelTime = 0.3f;
    _CurrentStamina = std::min(reportedStamina + _StaminaPerTotalTime * (kTravelTime / _TotalTimeUpdate), _MaxStamina);
}

StaminaJSONData StaminaObject::ExportToNetworkData() const {
    StaminaJSONData data;
    data.CurrentStamina = snapshotField<std::uint8_t>(_CurrentStamina);
    data.MaxStamina = snapshotField<std::uint8_t>(_MaxStamina);
    data.StaminaPerTotalTime = snapshotField<std::int16_t>(_StaminaPerTotalTime * 10000);
    data.TotalTimeUpdate = snapshotField<std::int16_t>(_TotalTimeUpdate);
    return data;
}

void StaminaObject::ImportNetworkData(const StaminaJSONData& data) {
    _CurrentStamina = data.CurrentStamina;
    _MaxStamina = data.MaxStamina;
    _StaminaPerTotalTime = static_cast<float>(data.StaminaPerTotalTime) / 10000;
    _TotalTimeUpdate = std::max<float>(data.TotalTimeUpdate, 1);
}
