#include "net/AskServer.h"

bool TakePrice(GlobalContext& context, const CurrencyList& price) {
    PlayerCoreTO& core = *context.player->coreInfo;
    const PlayerCurrencyService& balances = *context.playerCurrencyService;
    return balances.HasEnoughCurrency(core, price) && balances.ConsumeCurrencies(core, price);
}

void GiveBack(GlobalContext& context, BackEndServiceCommand& command) {
    const CurrencyList price = std::exchange(command.price, {});
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, price);
}
