#include "game/cards/ReceivedCards.h"

#include "game/cards/CardCache.h"
#include "game/cards/CardSetCompleteDialog.h"
#include "game/cards/ReceivedCardDialog.h"
#include "schema/currency_types.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

void ReceivedCards::Credit(GlobalContext& context, const CurrencyList& cards, bool isGiven) {
    Balances& balances = context.player->coreInfo->lessUsedCurrencies;
    if (isGiven) {
        context.playerCurrencyService->TopUpCurrency(balances, cards);
    } else {
        context.playerCurrencyService->ConsumeCurrencies(balances, cards);
    }
    context.cardCache->UpdateCardCache(cards, isGiven);
    context.rootUI->NotifyDialogsOfCurrencyChange(CurrencyType::Cards);
    if (MainDialog* main = context.rootUI->GetMainDialog()) main->RefreshNotifications();
}

void ReceivedCards::ShowCompleted(GlobalContext& context, const CardActions::CompletedSets& completed) {
    if (completed.sets.empty()) return;
    const Action show(&context,
                      [&context, completed] { context.rootUI->Open<CardSetCompleteDialog>(completed, Action()); });
    auto* received = context.rootUI->GetDialog<ReceivedCardDialog>();
    if (!received) return show();
    received->Closed.Add({&context, [show](const std::string&) { show(); }});
}
