#include "ui/currency/HeldBack.h"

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
