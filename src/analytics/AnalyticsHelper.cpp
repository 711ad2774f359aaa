#include "analytics/AnalyticsHelper.h"

#include "app/GlobalContext.h"
#include "model/CurrencyHelper.h"

void AnalyticsHelper::SendEvent(const std::string& name, const EventProperties& properties) const {
    SendEventStatic(globalContext, name, properties);
}

void AnalyticsHelper::SendEventStatic(const GlobalContext& context, const std::string& name,
                                      const EventProperties& properties) {
    if (IsTaEventTrackingEnable(context)) context.outsideServices->eventAnalytics->Track(name, properties);
}

void AnalyticsHelper::LogLogout(const std::string& funcName) const {
    SendEvent("logout", {{"funcName", funcName}});
}
void AnalyticsHelper::LogLinkedAccount() const {
    SendEvent("account_link", {});
}

void AnalyticsHelper::LogRewardReceived(const std::string& rewardType, const std::string& data,
                                        const protobuf::MessageList<CurrencyAmount>& currencies) const {
    if (currencies.empty()) return;
    const auto amountOf = [&](CurrencyType type) {
        int64_t amount = 0;
        for (const CurrencyAmount& reward : currencies) {
            if (reward.currencyTemplateId == CurrencyHelper::CurrencyTemplateId(type)) amount += reward.amount;
        }
        return amount;
    };
    SendEvent("reward_received", {{"type", rewardType},
                                  {"para_1", data},
                                  {"coin", amountOf(CurrencyType::Standard)},
                                  {"energy", amountOf(CurrencyType::Energy)}});
}

void AnalyticsHelper::LogSignUpEvent(const GlobalContext& context, const std::string& loginId,
                                     const std::string& socialType, const std::string& playerId) {
    if (IsTaEventTrackingEnable(context)) context.outsideServices->eventAnalytics->LogIn(playerId);
    SendEventStatic(context, "SignUp", {{"id", loginId}, {"social", socialType}, {"playerId", playerId}});
}

bool AnalyticsHelper::IsTaEventTrackingEnable(const GlobalContext& context) {
    return context.IsNonDebug();
}
bool AnalyticsHelper::IsUaEventTrackingEnable(const GlobalContext& context) {
    return context.IsNonDebug();
}
