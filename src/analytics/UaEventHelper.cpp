#include "analytics/UaEventHelper.h"

#include <charconv>

#include "analytics/AnalyticsHelper.h"
#include "services/OutsideServices.h"

namespace {

void uaSendEvent(OutsideServices& services, const std::string& eventName, std::map<std::string, std::string> properties,
                 const std::string& playerId = {}) {
    std::map<std::string, std::string> ids = {{"ta_distinct_id", services.eventAnalytics->DistinctId()}};
    if (!playerId.empty()) ids["ta_account_id"] = playerId;
    properties.insert(ids.begin(), ids.end());
    services.attribution->SetAdditionalData(ids);
    services.attribution->Report(eventName, properties);
}

std::string PriceText(double usd) {  // with a point whatever the device's language
    char text[32];
    const auto end = std::to_chars(std::begin(text), std::end(text), usd, std::chars_format::general, 15).ptr;
    return {text, end};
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
void UaEventHelper::uaRegistration(OutsideServices& services, const std::string& playerId,
                                   const std::string& socialType, const std::string& loginId) {
    uaSendEvent(services, "Af_Registration",
                {{"account_id", playerId}, {"login_id", loginId}, {"login_type", socialType}}, playerId);
}
void UaEventHelper::uaLogin(OutsideServices& services, const std::string& playerId, const std::string& socialType) {
    uaSendEvent(services, "Af_Login", {{"account_id", playerId}, {"login_type", socialType}}, playerId);
}
void UaEventHelper::uaPurchase(OutsideServices& services, const std::string& playerId, int32_t currentLevel,
                               const StorePurchase& purchase) {
    uaSendEvent(services, "Af_Purchase",
                {{"account_id", playerId},
                 {"current_level", std::to_string(currentLevel)},
                 {"af_revenue", PriceText(purchase.Usd())},
                 {"purchase_type", purchase.purchaseType},
                 {"af_currency", "USD"},
                 {"package_id", purchase.storeProductId},
                 {"pay_success", "True"},
                 {"iap_type", purchase.iapType}},
                playerId);
}
