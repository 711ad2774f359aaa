#include "start/MockPurchaser.h"

#include "app/GameReloader.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "engine/device/Log.h"
#include "model/EventPurchases.h"
#include "model/PlayerCurrencyService.h"
#include "offline/PurchaseRules.h"
#include "start/LoginDialog.h"
#include "start/MockGameRpcService.h"
#include "ui/RootUI.h"

void MockPurchaser::BuyProductID(const std::string& productId, const PurchaseCallbacks& callbacks,
                                 const std::string& ladderMetaGameId, const std::string&) {
    globalContext.rootUI->ShowLoadingScreen();
    globalContext.coroutineRepository->StartRoutine(
        SendConfirmation(&globalContext, productId, callbacks, ladderMetaGameId, cancels));
}

Routine MockPurchaser::SendConfirmation(Ref<GlobalContext> context, std::string productId, PurchaseCallbacks callbacks,
                                        std::string ladderMetaGameId, bool isCancelled) {
    constexpr double kResponseDelaySeconds = 1;
    co_await Wait{kResponseDelaySeconds};
    context->rootUI->CloseLoadingScreen();
    // Who was away for long logs in first: it belongs into the record that is loaded then.
    while (context->gameReloader->IsAsking() || context->rootUI->IsDialogOpen(LoginDialog::DialogID)) {
        co_await NextFrame{};
    }
    if (isCancelled) {
        callbacks.whenOver();
        co_return;
    }
    const GameConfig& config = context->Config();
    if (!PurchaseRules::IsSold(config, productId)) {
        Log::Write(Log::Warning, "nobody sells " + productId);
        callbacks.whenOver();
        co_return;
    }
    PlayerTO& player = *context->player;
    const int64_t now = context->serverTime->NowMs();
    const CurrencyList gained = PurchaseRules::ContentOf(config, player, productId, now);
    context->playerCurrencyService->TopUpCurrency(*player.coreInfo, gained);
    RecordPurchase(player, config, productId, ladderMetaGameId, now);
    if (auto* server = dynamic_cast<MockGameRpcService*>(context->gameRpcService.get())) server->SaveSoon();
    callbacks.whenOver();
    HandOver(*context, productId, gained, callbacks.onSuccessfulPurchase);
}
