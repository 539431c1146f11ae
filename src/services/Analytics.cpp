#include "services/Analytics.h"

IAnalytics& IAnalytics::get() {
    struct Nobody final : IAnalytics {
        void LogEvent(std::string_view, std::string_view, std::string_view) override {}
    };
    static Nobody nobody;
    return Instance ? *Instance : nobody;
}
