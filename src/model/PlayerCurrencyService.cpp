#include "model/PlayerCurrencyService.h"

#include <charconv>
#include <cmath>

#include "model/CurrencyHelper.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/quests.h"

CurrencyId::CurrencyId(CurrencyType type) : id(CurrencyHelper::CurrencyTemplateId(type)) {}

CurrencyList ListOf(const CurrencyId& id, int64_t amount) {
    CurrencyList list;
    list.Add(protobuf::Make<CurrencyAmount>(std::string_view(id), amount));
    return list;
}

int64_t AmountOf(const Balances& balances, const CurrencyId& id) {
    const CurrencyAmount* balance = balances.Find(id);
    return balance ? balance->amount : 0;
}
int64_t AmountOf(const CurrencyList& amounts, const CurrencyId& id) {
    int64_t sum = 0;
    for (const CurrencyAmount& one : amounts) {
        if (one.currencyTemplateId == std::string_view(id)) sum += one.amount;
    }
    return sum;
}

ConsumeCurrencyResult PlayerCurrencyService::ConsumeCurrency(Balances& balances, const CurrencyId& id,
                                                             int64_t amount) const {
    CurrencyAmount* balance = balances.Find(id);
    if (!balance) return {};
    const int64_t left = balance->amount - amount;
    if (left < 0) return {ConsumeCurrencyStatus::NoEnoughCurrency, left};
    balance->amount = left;
    return {ConsumeCurrencyStatus::Success, left};
}
bool PlayerCurrencyService::ConsumeCurrencies(Balances& balances, const CurrencyList& prices) const {
    return std::ranges::all_of(prices, [&](const CurrencyAmount& price) {
        return ConsumeCurrency(balances, price.currencyTemplateId, price.amount).status ==
               ConsumeCurrencyStatus::Success;
    });
}

void PlayerCurrencyService::TopUpCurrency(Balances& balances, const CurrencyId& id, int64_t amount) const {
    if (!std::string_view(id).empty()) balances.Ensure(id, &CurrencyAmount::currencyTemplateId).amount += amount;
}
void PlayerCurrencyService::TopUpCurrency(Balances& balances, const CurrencyList& rewards) const {
    for (const CurrencyAmount& reward : rewards) TopUpCurrency(balances, reward.currencyTemplateId, reward.amount);
}

Shared<CurrencyAmount> PlayerCurrencyService::GetCurrency(Balances& balances, const CurrencyId& id) const {
    if (std::string_view(id).empty()) return {};
    balances.Ensure(id, &CurrencyAmount::currencyTemplateId);
    return balances.Get(id);
}
int64_t PlayerCurrencyService::GetTotalAvailableCurrencyAmount(Balances& balances, const CurrencyId& id) const {
    const Shared<CurrencyAmount> balance = GetCurrency(balances, id);
    return balance->amount;
}

bool PlayerCurrencyService::HasEnoughCurrency(const Balances& balances, const CurrencyId& id, int64_t amount) const {
    return !std::string_view(id).empty() && AmountOf(balances, id) >= amount;
}
bool PlayerCurrencyService::HasEnoughCurrency(const Balances& balances, const CurrencyList& prices) const {
    return std::ranges::all_of(prices, [&](const CurrencyAmount& price) {
        return HasEnoughCurrency(balances, price.currencyTemplateId, price.amount);
    });
}
bool PlayerCurrencyService::DoesPlayerHaveAnyEnergy(PlayerCoreTO& core) const {
    return AmountOf(core, CurrencyType::Energy) > 0;
}
bool PlayerCurrencyService::UseShield(PlayerCoreTO& core) const {
    return ConsumeCurrency(core, CurrencyType::Shields, 1).status == ConsumeCurrencyStatus::Success;
}

int64_t PlayerCurrencyService::GetHeldAmount(std::string_view id) const {
    int64_t sum = 0;
    for (const auto& one : heldBack) {
        if (const std::shared_ptr<const CurrencyList> held = one.lock()) sum += AmountOf(*held, id);
    }
    return sum;
}
int64_t PlayerCurrencyService::GetShownAmount(const PlayerCoreTO& core, const CurrencyId& id) const {
    const int64_t forSale = pending && pending->currencyTemplateId == std::string_view(id) ? pending->amount : 0;
    return std::max<int64_t>(AmountOf(core, id) + forSale - GetHeldAmount(id), 0);
}

double PlayerCurrencyService::TruncateToSignificantDigits(double value, int digits) {
    if (value == 0) return 0;
    const double unit = std::pow(10, std::floor(std::log10(std::abs(value))) + 1 - digits);
    return unit * std::trunc(value / unit);
}

CurrencyList PlayerCurrencyService::CombineCurrencyLists(const CurrencyList& a, const CurrencyList& b) {
    CurrencyList combined;
    for (const CurrencyList* list : {&a, &b}) {
        for (const CurrencyAmount& currency : *list) {
            const auto known = std::ranges::find_if(combined, [&](const CurrencyAmount& other) {
                return other.currencyTemplateId == currency.currencyTemplateId;
            });
            if (known == combined.end()) {
                combined.Add(currency.Clone());
            } else {
                known->amount += currency.amount;
            }
        }
    }
    return combined;
}

bool PlayerCurrencyServiceV2::IsCardCurrency(const CurrencyAmount& currency, const GameConfig& config) {
    const CurrencyTemplate* known = config.GetCurrencyById(currency.currencyTemplateId);
    return known && known->currencyType == CurrencyType::Cards;
}

int64_t PlayerCurrencyServiceV2::CalcUsedEnergyByItemLevel(int32_t level) {
    constexpr int32_t kHighest = 62;
    return level < 1 ? 0 : int64_t{1} << std::min(level - 1, kHighest);
}

int64_t PlayerCurrencyServiceV2::CalcUsedEnergyQuest(const QuestTemplate& quest) {
    int64_t energy = 0;
    for (const auto& groupIdAndLevel : quest.itemLevelsRequired) {
        const std::string_view text = groupIdAndLevel;
        const size_t hyphen = text.find('-');
        if (hyphen == text.npos) continue;
        int32_t level = 0;
        std::from_chars(text.data() + hyphen + 1, text.data() + text.size(), level);
        energy += CalcUsedEnergyByItemLevel(level);
    }
    return energy;
}
