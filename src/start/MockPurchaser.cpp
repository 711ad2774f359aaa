#include "start/MockPurchaser.h"

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "app/SmallStores.h"
#include "engine/device/Device.h"
#include "model/BundleInfoTO.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/events.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/progress.h"
#include "schema/shop.h"
#include "start/MockGameRpcService.h"
#include "ui/RootUI.h"

namespace {

constexpr std::string_view kPiggyBank = "PiggyBankProduct";

CurrencyList ContentOf(const IAPProduct& product, GlobalContext& context) {
    CurrencyList content;
    const int64_t amount =
        product.GetRewardAmount(context.player->coreInfo->landProgress->landNumber, context.Config());
    const protobuf::Str currency =
        product.name.empty() ? protobuf::Str(CurrencyId(product.currencyType)) : product.name;
    if (amount > 0) content.Add(protobuf::Make<CurrencyAmount>(currency, amount));
    return content;
}

// The highest goal that is reached, not the one in progress.
CurrencyList ContentOfPiggyBank(GlobalContext& context) {
    const GameConfig& config = context.Config();
    const auto* bank = MetaGameService::GetFirstMetaGameTemplateOfType<PiggyBankMetaGameTemplate>(config);
    if (!bank) return {};
    const int64_t saved =
        MetaGameService::GetProgressiveAmount(*context.player, *bank, config, context.serverTime->NowMs());
    const PiggyBankGoal* reached = nullptr;
    for (const PiggyBankGoal& goal : bank->goals) {
        if (goal.pointsRequired <= saved) reached = &goal;
    }
    CurrencyList content;
    if (!reached || reached->rewardKeys.empty()) return content;
    const CurrencyAmount* amount =
        config.GetRewardKeyCurrencyAmount(reached->rewardKeys[0], context.player->coreInfo->landProgress->landNumber);
    if (amount) content.Add(amount->Clone());
    return content;
}

CurrencyList ContentOfBundle(const BundleProduct& product, GlobalContext& context) {
    PlayerTO& player = *context.player;
    auto& bundles = player.gameData->bundles;
    if (!bundles.Contains(product.iapId)) {
        Shared<BundleInfoTO> added = protobuf::Make<BundleInfoTO>();
        added->iapId = product.iapId;
        bundles.Put(product.iapId, added);
    }
    BundleInfoTO& bundle = *bundles.Find(product.iapId);
    ++bundle.numPurchases;
    bundle.lastPurchaseTime = context.serverTime->NowMs();
    bundle.state = BundleState::Purchased;
    const BundleProductMatrix* content =
        context.Config().GetBundleProductMatrix(product.iapId, player.coreInfo->landProgress->landNumber);
    return content ? content->currencies : CurrencyList();
}

}  // namespace

void MockPurchaser::BuyProductID(const std::string& productId, const PurchaseCallbacks& callbacks, const std::string&,
                                 const std::string&) {
    globalContext.coroutineRepository->StartRoutine(SendConfirmation(&globalContext, productId, callbacks));
}

Routine MockPurchaser::SendConfirmation(Ref<GlobalContext> context, std::string productId,
                                        PurchaseCallbacks callbacks) {
    constexpr double kResponseDelaySeconds = 1;
    co_await Wait{kResponseDelaySeconds};
    context->rootUI->CloseLoadingScreen();
    callbacks.whenOver();
    const GameConfig& config = context->Config();
    const IAPProduct* product = config.GetIAPProductById(productId);
    const BundleProduct* bundle = config.GetBundleById(productId);
    if (!product && !bundle) {
        Log::Write(Log::Warning, "nobody sells " + productId);
        co_return;
    }
    const bool isPiggyBank = product && product->name == kPiggyBank;
    const CurrencyList content = isPiggyBank ? ContentOfPiggyBank(*context)
                                 : product   ? ContentOf(*product, *context)
                                             : ContentOfBundle(*bundle, *context);
    context->playerCurrencyService->TopUpCurrency(*context->player->coreInfo, content);
    if (auto* server = dynamic_cast<MockGameRpcService*>(context->gameRpcService.get())) server->SaveSoon();
    callbacks.onSuccessfulPurchase();
}
