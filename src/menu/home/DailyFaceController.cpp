/*
 * Slides a face of the daily tournament in and out and counts down once a second to its next
 * opening or end. Initialize has to run before the first Show, because all movement is measured
 * from the height it keeps. ProcessTimeOfEvent starts the count and Hide stops it.
 */
#include "menu/home/DailyFaceController.h"

#include "engine/scene/ComponentTable.h"
#include "names/VornUtil.h"

using namespace engine;

namespace {
constexpr float kMoveSeconds = 0.35f, kBelow = 40;
constexpr int kSunday = 0, kMonday = 1, kSaturday = 6;

// The beginning of the next such day after now.
DateTime nextDay(int weekday, DateTime now) {
    DateTime day = now;
    // At least one day is added, so a Monday asked for Monday gives the next week's. From
    // Wednesday 15:00 to Saturday it goes three days on, then back to 0:00, which leaves 2 days
    // and 9 hours.
    do day = day + TimeSpan::hours(24);
    while (day.weekday() != weekday);
    return day - TimeSpan::seconds(static_cast<double>(day.secondsOfDay()));
}
}  // namespace

void DailyFaceController::Initialize() { restY_ = object().localPosition().y; }

void DailyFaceController::Show(bool isAnim, Action callback) {
    CanvasGroup& group = *object().component<CanvasGroup>();
    if (isAnim)
        return motion_.play(object(), group,
                            {restY_ - kBelow, restY_, kMoveSeconds, Ease::OUT_BACK, 0, 1, kMoveSeconds},
                            std::move(callback));
    motion_.cut();
    setLocalY(object(), restY_);
    group.setAlpha(1);
    if (callback) callback();
}

void DailyFaceController::Hide(bool isAnim, Action callback) {
    counting_.stop();
    auto end = [this, callback = std::move(callback)] {
        // The face is moved away and stays active, so Show has to set both height and alpha again.
        setLocalY(object(), SlideMotion::kHiddenY);
        if (callback) callback();
    };
    motion_.cut();
    if (!isAnim) return end();
    motion_.play(object(), *object().component<CanvasGroup>(),
                 {restY_, restY_ - kBelow, kMoveSeconds, Ease::IN_BACK, 1, 0, kMoveSeconds}, end);
}

bool DailyFaceController::isOpenToday() const {
    const int today = world().clock().utcNow().weekday();
    return today != kSaturday && today != kSunday;
}

void DailyFaceController::ProcessTimeOfEvent() {
    counting_.stop();
    counting_ = start(countDown());
}

Routine DailyFaceController::countDown() {
    for (;;) {
        const DateTime now = world().clock().utcNow();
        const bool isOpen = isOpenToday();
        ShowOpen(isOpen);
        const TimeSpan left = nextDay(isOpen ? kSaturday : kMonday, now) - now;
        TimeProcessTxt->setText(join(left.days(), " DAY:", VornUtil::GetDayClockText(left)));
        co_await seconds(1);
    }
}

COMPONENT(DailyFaceController) { NEEDS(TimeTitleTxt, TimeProcessTxt); }
