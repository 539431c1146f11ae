/*
 * Drives two notices that share no state. The titan warning drops a ribbon and pulses its group's
 * alpha until it is told to stop. The network notice registers itself with the running battle,
 * then samples the ping at each step and decides once per period whether it is visible.
 */
#include "battle/screen/BattleNotices.h"

#include "battle/client/Shake.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkManager.h"
#include "engine/scene/ComponentTable.h"

using namespace engine;

namespace {
constexpr float kPulseTime = 0.2f, kPulseFrom = 0.8f;
constexpr float kPingPeriod = 1;  // seconds

// By MINI_MAP.
constexpr Color kElements[] = {Color::rgb(0x7be05a), Color::rgb(0x8fe4ff), Color::rgb(0xb58aff), Color::rgb(0xff8a2b)};
// A null side takes the first colour. MiniMap indexes the table directly, so it must stay below
// four.
Color elementOf(const BattleSide* side) { return kElements[side ? static_cast<std::size_t>(side->MiniMap) : 0]; }
}  // namespace

void TitanAppearanceWarningGUI::created() {
    VornGameObject::created();
    TitanWarningTitleCG = object().component<CanvasGroup>();
    TitanWarningTitleCG->setAlpha(0);
}

void TitanAppearanceWarningGUI::PlayWarning() {
    constexpr float kAbove = 150, kFall = 0.6f, kTremble = 0.35f;
    // Ends a running pulse or fade-out, which would otherwise write the same alpha as the new
    // pulse between 0.8 and 1.
    tween::cancel(object());
    if (GameManagerController* battle = GameManagerController::Instance) {
        HomeEdge->setColor(elementOf(battle->Sides.home()));
        EnemyEdge->setColor(elementOf(battle->Sides.enemy()));
    }
    tween::moveLocalY(*Ribbon, 0, kFall).from(kAbove).ease(Ease::OUT_BOUNCE);
    shakeField(kTremble);
    tween::fade(object(), *TitanWarningTitleCG, 1, kPulseTime).from(kPulseFrom).thereAndBack(Tween::kForever);
}

void TitanAppearanceWarningGUI::StopWarning() {
    // The pulse repeats for ever, so it must be cancelled before the alpha can settle at 0.
    tween::cancel(object());
    tween::fade(object(), *TitanWarningTitleCG, 0, kPulseTime);
}

void NetworkNotificationHelperController::created() {
    VornGameObject::created();
    if (GameManagerController* battle = GameManagerController::Instance) battle->NetworkNotification_GC = this;
}

void NetworkNotificationHelperController::Initialize() { NetworkNotification->setActive(false); }

void NetworkNotificationHelperController::UpdateController(float updateTime) {
    const NetworkManager* network = NetworkManager::Instance;
    if (!network) return;  // the battle was left, and the menu is on its way
    _TimePing += updateTime;
    _TotalPingOnTime += static_cast<float>(network->GetPresentPing());
    // Counted before the division below, so the divisor is at least 1.
    ++_TotalFrames;
    if (_TimePing < kPingPeriod) return;
    // The mean is taken over frames: 60 frames that add up to 18000 give 300, which reaches a
    // limit of 250 and shows the notice.
    NetworkNotification->setActive(_TotalPingOnTime / static_cast<float>(_TotalFrames) >= LIMIT_TO_SHOW);
    // Sum, frame count and time start again together, or the next mean would mix two periods.
    _TimePing = _TotalPingOnTime = 0;
    _TotalFrames = 0;
}

COMPONENT(TitanAppearanceWarningGUI) { NEEDS(Ribbon, HomeEdge, EnemyEdge); }
COMPONENT(NetworkNotificationHelperController) {
    NEEDS(NetworkNotification);
    TAKES(LIMIT_TO_SHOW);
}
