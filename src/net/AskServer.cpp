#include "net/AskServer.h"

#include "config/GameConfig.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

static void ShowBalances(const GlobalContext& context, const CurrencyList& changed) {
    MainDialog* main = context.rootUI ? context.rootUI->GetMainDialog() : nullptr;
    for (const CurrencyAmount& one : changed) {
        const CurrencyTemplate* known = context.Config().GetCurrencyById(one.currencyTemplateId);
        if (main && known) main->RefreshCurrency(known->currencyType);
    }
}

bool TakePrice(GlobalContext& context, const CurrencyList& price) {
    PlayerCoreTO& core = *context.player->coreInfo;
    const PlayerCurrencyService& balances = *context.playerCurrencyService;
    if (!balances.HasEnoughCurrency(core, price) || !balances.ConsumeCurrencies(core, price)) return false;
    ShowBalances(context, price);
    return true;
}

void GiveBack(GlobalContext& context, BackEndServiceCommand& command) {
    const CurrencyList price = std::exchange(command.price, {});
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, price);
    ShowBalances(context, price);
}
