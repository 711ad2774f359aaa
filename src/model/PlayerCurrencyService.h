// The player's balances. Consuming more than there is fails and leaves the balance as it was.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Callback.h"
#include "schema/player.h"

enum class ConsumeCurrencyStatus { Success, NoEnoughCurrency };

struct ConsumeCurrencyResult {
    ConsumeCurrencyStatus status = ConsumeCurrencyStatus::NoEnoughCurrency;
    int64_t balanceAfterConsumed = 0;  // when it was short: the negative balance it would have left
};

class PlayerCurrencyService {
public:
    [[nodiscard]] ConsumeCurrencyResult ConsumeCurrency(PlayerCoreTO& core, std::string_view templateId,
                                                        int64_t amount);
    [[nodiscard]] ConsumeCurrencyResult ConsumeCurrency(PlayerCoreTO& core, CurrencyType type, int64_t amount);

    void TopUpCurrency(PlayerCoreTO& core, std::string_view templateId, int64_t amount);
    void TopUpCurrency(PlayerCoreTO& core, CurrencyType type, int64_t amount);
    void TopUpCurrency(PlayerCoreTO& core, const protobuf::MessageList<CurrencyAmount>& amounts);

    // The live entry of the balances, made with amount 0 when there is none.
    CurrencyAmount& GetCurrency(PlayerCoreTO& core, std::string_view templateId);
    CurrencyAmount& GetCurrency(PlayerCoreTO& core, CurrencyType type);
    int64_t GetTotalAvailableCurrencyAmount(PlayerCoreTO& core, CurrencyType type);
    bool HasEnoughCurrency(const PlayerCoreTO& core, std::string_view templateId, int64_t amount) const;

    // After a balance grew: template id and by how much.
    Event<std::string_view, int64_t> onToppedUp;
};
