#pragma once
// Brings the game's events to the online service, many at once. They wait in memory until somebody is signed in, since
// the first lesson logs before that.
#include <deque>

#include "online/wire/Requests.h"
#include "services/Analytics.h"
#include "services/VornGameObject.h"

class AnalyticGoogleController : public VornGameObject, public IAnalytics {
public:
    void Initialize();
    void update(float updateTime) override;
    void paused(bool isPaused) override;
    void destroyed() override;
    void LogEvent(std::string_view eventName, std::string_view eventID, std::string_view eventValue) override;

private:
    void send();

    std::deque<online::Event> waiting_;
    online::EventsRequest batch_;  // on its way, or to be sent again
    bool isSending_ = false;
    double nextSending_ = 0;
};
