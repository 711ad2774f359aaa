#include "model/PlayerCurrencyService.h"

#include "model/CurrencyHelper.h"

using CurrencyHelper::CurrencyTemplateId;

ConsumeCurrencyResult PlayerCurrencyService::ConsumeCurrency(PlayerCoreTO& core, std::string_view templateId,
                                                             int64_t amount) {
    CurrencyAmount* balance = core.currencies.Find(templateId);
    if (!balance) return {};
    const int64_t left = balance->amount - amount;
    if (left < 0) return {ConsumeCurrencyStatus::NoEnoughCurrency, left};
    balance->amount = left;
    return {ConsumeCurrencyStatus::Success, left};
}
ConsumeCurrencyResult PlayerCurrencyService::ConsumeCurrency(PlayerCoreTO& core, CurrencyType type, int64_t amount) {
    return ConsumeCurrency(core, CurrencyTemplateId(type), amount);
}

void PlayerCurrencyService::TopUpCurrency(PlayerCoreTO& core, std::string_view templateId, int64_t amount) {
    GetCurrency(core, templateId).amount += amount;
    onToppedUp(templateId, amount);
}
void PlayerCurrencyService::TopUpCurrency(PlayerCoreTO& core, CurrencyType type, int64_t amount) {
    TopUpCurrency(core, CurrencyTemplateId(type), amount);
}
void PlayerCurrencyService::TopUpCurrency(PlayerCoreTO& core, const protobuf::MessageList<CurrencyAmount>& amounts) {
    for (const CurrencyAmount& currency : amounts) TopUpCurrency(core, currency.currencyTemplateId, currency.amount);
}

CurrencyAmount& PlayerCurrencyService::GetCurrency(PlayerCoreTO& core, std::string_view templateId) {
    if (CurrencyAmount* balance = core.currencies.Find(templateId)) return *balance;
    Shared<CurrencyAmount> balance = protobuf::Make<CurrencyAmount>();
    balance->currencyTemplateId = templateId;
    core.currencies.Put(templateId, balance);
    return *balance;
}
CurrencyAmount& PlayerCurrencyService::GetCurrency(PlayerCoreTO& core, CurrencyType type) {
    return GetCurrency(core, CurrencyTemplateId(type));
}
int64_t PlayerCurrencyService::GetTotalAvailableCurrencyAmount(PlayerCoreTO& core, CurrencyType type) {
    return GetCurrency(core, type).amount;
}
bool PlayerCurrencyService::HasEnoughCurrency(const PlayerCoreTO& core, std::string_view templateId,
                                              int64_t amount) const {
    const CurrencyAmount* balance = core.currencies.Find(templateId);
    return (balance ? balance->amount : 0) >= amount;
}
