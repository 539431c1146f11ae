#pragma once
// Small notices over a battle: a titan is coming, and the connection is bad.
#include "battle/session/BattleInterfaces.h"
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "services/VornGameObject.h"

class TitanAppearanceWarningGUI : public VornGameObject {
public:
    void created() override;
    void PlayWarning();  // pulses until it is stopped
    void StopWarning();

    engine::SceneObject* Ribbon = nullptr;
    engine::Image *HomeEdge = nullptr, *EnemyEdge = nullptr;  // of the screen; each glows like the titan of its side

private:
    engine::Checked<engine::CanvasGroup> TitanWarningTitleCG;
};

// Shows itself while the mean ping of the last second is too long. Stepped in online battles only.
class NetworkNotificationHelperController : public VornGameObject, public IBattleController {
public:
    void created() override;
    void Initialize() override;
    void UpdateController(float updateTime) override;

    float LIMIT_TO_SHOW = 250;  // ms
    engine::SceneObject* NetworkNotification = nullptr;

private:
    float _TimePing = 0, _TotalPingOnTime = 0;
    int _TotalFrames = 0;
};
