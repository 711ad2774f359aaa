#include "start/MockPurchaser.h"

#include <sstream>

#include "app/GameReloader.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Log.h"
#include "offline/PurchaseAnswers.h"
#include "start/LoginDialog.h"
#include "start/MockGameRpcService.h"
#include "ui/RootUI.h"

static std::string PaidFile() {
    return DeviceFiles::Folder() + "/mockpurchase.txt";
}

void MockPurchaser::BuyProductID(const std::string& productId, const PurchaseCallbacks& callbacks,
                                 const std::string& ladderMetaGameId, const std::string&) {
    if (!cancels) DeviceFiles::Write(PaidFile(), productId + " " + ladderMetaGameId);
    globalContext.coroutineRepository->StartRoutine(SendConfirmation(&globalContext, callbacks));
}

Routine MockPurchaser::SendConfirmation(Ref<GlobalContext> context, PurchaseCallbacks callbacks) {
    constexpr double kResponseDelaySeconds = 1;
    const auto loading = context->rootUI->ShowLoadingScreen();
    co_await Wait{kResponseDelaySeconds};
    loading->Close();
    // A player who was away for long logs in first, and that login hands over the purchase.
    while (context->gameReloader->IsAsking() || context->rootUI->IsDialogOpen(LoginDialog::DialogID)) {
        co_await NextFrame{};
    }
    HandOverPaid(*context, callbacks);
}

void MockPurchaser::HandOverPaid(GlobalContext& context, const PurchaseCallbacks& callbacks) {
    // Without an offline server the purchase waits for the next offline login.
    auto* server = dynamic_cast<MockGameRpcService*>(context.gameRpcService.get());
    std::istringstream paid(server ? DeviceFiles::Read(PaidFile()).value_or("") : "");
    std::string productId, ladderMetaGameId;
    if (!(paid >> productId)) return callbacks.whenOver();
    paid >> ladderMetaGameId;
    DeviceFiles::Delete(PaidFile());
    const GameConfig& config = context.Config();
    if (!PurchaseAnswers::IsSold(config, productId)) {
        Log::Write(Log::Warning, "nobody sells " + productId);
        return callbacks.whenOver();
    }
    OfflineGame game{config, *context.player, server->memory, context.serverTime->NowMs()};
    const CurrencyList gained = PurchaseAnswers::Sell(productId, ladderMetaGameId, game);
    for (const RecordChange& change : game.owed) change(game.player);
    server->SaveSoon();
    callbacks.whenOver();
    HandOver(context, productId, gained, callbacks.onSuccessfulPurchase);
}
