#include "analytics/AnalyticsHelper.h"

#include "app/GlobalContext.h"

void AnalyticsHelper::SendEvent(const std::string& name, const EventProperties& properties) const {
    if (IsTaEventTrackingEnable(globalContext)) globalContext.outsideServices->eventAnalytics->Track(name, properties);
}

void AnalyticsHelper::LogLogout(const std::string& funcName) const {
    SendEvent("logout", {{"funcName", funcName}});
}

bool AnalyticsHelper::IsTaEventTrackingEnable(const GlobalContext& context) {
    return context.IsNonDebug();
}
bool AnalyticsHelper::IsUaEventTrackingEnable(const GlobalContext& context) {
    return context.IsNonDebug();
}
