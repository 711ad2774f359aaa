// The player's balances: what there is, paying and earning.
//
//     PlayerCoreTO& core = *context.player->coreInfo;
//     const auto paid = context.playerCurrencyService->ConsumeCurrency(core, CurrencyType::Premium, 5);
//     if (paid.status != ConsumeCurrencyStatus::Success) return;  // too little: nothing was taken
//     context.playerCurrencyService->TopUpCurrency(core, CurrencyType::Energy, 100);
//
// The server must hear of it too: docs/server.md. Cards have a table of their own: pass `core.lessUsedCurrencies` in
// place of `core`. A currency without an entry counts as 0.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "config/CurrencyList.h"
#include "schema/currency.h"
#include "schema/forward/config.h"
#include "schema/forward/quests.h"
#include "schema/player.h"

enum class ConsumeCurrencyStatus { Success, NoEnoughCurrency };

struct ConsumeCurrencyResult {
    ConsumeCurrencyStatus status = ConsumeCurrencyStatus::NoEnoughCurrency;
    int64_t balanceAfterConsumed = 0;  // when it was short: the negative balance it would have left
};

struct CurrencyChange {  // a reward that came out larger than was expected
    CurrencyType currencyType = {};
    int64_t previousValue = 0, newValue = 0;
};

using Balances = protobuf::Table<protobuf::Str, CurrencyAmount>;

// A currency by its id or by its type.
class CurrencyId {
public:
    CurrencyId(CurrencyType type);
    CurrencyId(std::string_view id) : id(id) {}
    CurrencyId(const std::string& id) : id(id) {}
    CurrencyId(const char* id) : id(id) {}
    CurrencyId(const protobuf::Str& id) : id(std::string_view(id)) {}
    operator std::string_view() const { return id; }

private:
    std::string id;
};

// A price or a reward in one currency.
CurrencyList ListOf(const CurrencyId& id, int64_t amount);
inline CurrencyList ListOf(const CurrencyAmount& one) {
    return ListOf(one.currencyTemplateId, one.amount);
}

// 0 for what has no entry. The record stays as it is.
int64_t AmountOf(const Balances& balances, const CurrencyId& id);
inline int64_t AmountOf(const PlayerCoreTO& core, const CurrencyId& id) {
    return AmountOf(core.currencies, id);
}
int64_t AmountOf(const CurrencyList& amounts, const CurrencyId& id);  // one that is named twice counts twice

class PlayerCurrencyService {
public:
    ConsumeCurrencyResult ConsumeCurrency(Balances& balances, const CurrencyId& id, int64_t amount) const;
    [[nodiscard]] ConsumeCurrencyResult ConsumeCurrency(PlayerCoreTO& core, const CurrencyId& id,
                                                        int64_t amount) const {
        return ConsumeCurrency(core.currencies, id, amount);
    }
    [[nodiscard]] ConsumeCurrencyResult ConsumeCurrency(PlayerCoreTO& core, const CurrencyAmount& price) const {
        return ConsumeCurrency(core.currencies, price.currencyTemplateId, price.amount);
    }
    // In order, up to the first that is short; what was taken before stays taken. Ask HasEnoughCurrency first, with a
    // list that names each currency once.
    bool ConsumeCurrencies(Balances& balances, const CurrencyList& prices) const;
    bool ConsumeCurrencies(PlayerCoreTO& core, const CurrencyList& prices) const {
        return ConsumeCurrencies(core.currencies, prices);
    }

    void TopUpCurrency(Balances& balances, const CurrencyId& id, int64_t amount) const;
    void TopUpCurrency(PlayerCoreTO& core, const CurrencyId& id, int64_t amount) const {
        TopUpCurrency(core.currencies, id, amount);
    }
    void TopUpCurrency(PlayerCoreTO& core, const CurrencyAmount& reward) const {
        TopUpCurrency(core.currencies, reward.currencyTemplateId, reward.amount);
    }
    void TopUpCurrency(Balances& balances, const CurrencyList& rewards) const;
    void TopUpCurrency(PlayerCoreTO& core, const CurrencyList& rewards) const {
        TopUpCurrency(core.currencies, rewards);
    }

    // The live entry, made with amount 0 when there is none; null for an empty id.
    Shared<CurrencyAmount> GetCurrency(Balances& balances, const CurrencyId& id) const;
    Shared<CurrencyAmount> GetCurrency(PlayerCoreTO& core, const CurrencyId& id) const {
        return GetCurrency(core.currencies, id);
    }
    int64_t GetTotalAvailableCurrencyAmount(Balances& balances, const CurrencyId& id) const;  // makes the entry, too
    int64_t GetTotalAvailableCurrencyAmount(PlayerCoreTO& core, const CurrencyId& id) const {
        return GetTotalAvailableCurrencyAmount(core.currencies, id);
    }

    // These leave the record as it is. A price that names no currency cannot be paid.
    bool HasEnoughCurrency(const Balances& balances, const CurrencyId& id, int64_t amount) const;
    bool HasEnoughCurrency(const Balances& balances, const CurrencyList& prices) const;
    bool HasEnoughCurrency(const PlayerCoreTO& core, const CurrencyId& id, int64_t amount) const {
        return HasEnoughCurrency(core.currencies, id, amount);
    }
    bool HasEnoughCurrency(const PlayerCoreTO& core, const CurrencyAmount& price) const {
        return HasEnoughCurrency(core.currencies, price.currencyTemplateId, price.amount);
    }
    bool HasEnoughCurrency(const PlayerCoreTO& core, const CurrencyList& prices) const {
        return HasEnoughCurrency(core.currencies, prices);
    }
    bool DoesPlayerHaveAnyEnergy(PlayerCoreTO& core) const;
    bool UseShield(PlayerCoreTO& core) const;

    // The price of an item that is up for sale but not yet sold: displays show it as if the player had it.
    const Shared<CurrencyAmount>& pendingCurrency() const { return pending; }
    void SetPendingCurrency(Shared<CurrencyAmount> amount) { pending = std::move(amount); }
    void ClearPendingCurrency() { pending = {}; }
    // What screens show: with the pending amount, without what is held back (ui/currency/HeldBack.h), but never less
    // than 0.
    int64_t GetShownAmount(const PlayerCoreTO& core, const CurrencyId& id) const;
    int64_t GetHeldAmount(std::string_view id) const;

    static double TruncateToSignificantDigits(double value, int digits);  // 12345 with 2: 12000
    // Each currency once, in the order of their first appearance. The lists stay as they are.
    static CurrencyList CombineCurrencyLists(const CurrencyList& a, const CurrencyList& b);

private:
    friend class HeldBack;
    Shared<CurrencyAmount> pending;
    mutable std::vector<std::weak_ptr<const CurrencyList>> heldBack;
};

// For features that handle cards: which table holds a currency, and what merged items have cost.
//
//     service.TopUpCurrency(PlayerCurrencyServiceV2::BalancesOf(core, true), cardId, 1);
class PlayerCurrencyServiceV2 {
public:
    static Balances& BalancesOf(PlayerCoreTO& core, bool isLessUsed) {
        return isLessUsed ? core.lessUsedCurrencies : core.currencies;
    }
    static bool IsCardCurrency(const CurrencyAmount& currency, const GameConfig& config);
    static bool IsLessUsedCurrency(const CurrencyAmount& currency, const GameConfig& config) {
        return IsCardCurrency(currency, config);
    }
    static int64_t CalcUsedEnergyByItemLevel(int32_t level);  // in merging: each level takes two of the one below
    static int64_t CalcUsedEnergyQuest(const QuestTemplate& quest);
};
