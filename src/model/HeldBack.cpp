#include "model/HeldBack.h"

HeldBack::HeldBack(const PlayerCurrencyService& balances, const CurrencyList& credited)
    : amounts(std::make_shared<CurrencyList>(PlayerCurrencyService::CombineCurrencyLists(credited, {}))) {
    std::erase_if(balances.heldBack, [](const auto& held) { return held.expired(); });
    balances.heldBack.push_back(amounts);
}
HeldBack::HeldBack(const PlayerCurrencyService& balances, const CurrencyAmount& credited)
    : HeldBack(balances, ListOf(credited)) {}

void HeldBack::LetGo() const {
    if (amounts) *amounts = {};
}

bool HeldBack::IsForgotten(const PlayerCurrencyService& balances) const {
    return amounts &&
           std::ranges::none_of(balances.heldBack, [this](const auto& held) { return held.lock() == amounts; });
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
