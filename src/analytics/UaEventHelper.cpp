#include "analytics/UaEventHelper.h"

#include "services/OutsideServices.h"

namespace {
void uaSendEvent(OutsideServices& services, const std::string& eventName,
                 std::map<std::string, std::string> properties) {
    properties["ta_distinct_id"] = services.eventAnalytics->DistinctId();
    services.attribution->Report(eventName, properties);
}
}  // namespace

void UaEventHelper::uaAppInstall(OutsideServices& services) {
    uaSendEvent(services, "Af_App_Install", {{"app_Install", "True"}});
}
void UaEventHelper::uaAppLaunchFirstTime(OutsideServices& services) {
    uaSendEvent(services, "Af_App_launch", {{"app_launch", "True"}});
}
void UaEventHelper::uaAppOpenEveryTime(OutsideServices& services) {
    uaSendEvent(services, "Af_App_Open", {{"app_open", "True"}});
}
