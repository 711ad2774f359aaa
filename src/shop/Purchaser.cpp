#include "shop/Purchaser.h"

#include <nlohmann/json.hpp>

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/Products.h"
#include "engine/core/After.h"
#include "engine/core/Contains.h"
#include "engine/device/Log.h"
#include "events/base/EventKeeper.h"
#include "game/board/items/MergeItemService.h"
#include "model/BundleInfoTO.h"
#include "model/EventPurchases.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "net/AskServer.h"
#include "schema/config.h"
#include "schema/control.h"
#include "schema/events.h"
#include "schema/land_progress.h"
#include "schema/player.h"
#include "schema/progress.h"
#include "schema/request_types.h"
#include "schema/shop.h"
#include "schema/shop_requests.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/rewards/ShowRewards.h"

namespace {

// Parts of a receipt that cannot be read are sent empty: the server decides.
Shared<IAPReceipt> ReadReceipt(const std::string& text) {
    auto receipt = protobuf::Make<IAPReceipt>();
    const nlohmann::json json = nlohmann::json::parse(text, nullptr, false);
    const auto read = [&](const char* name) {
        const auto found = json.find(name);
        return found != json.end() && found->is_string() ? found->get<std::string>() : std::string();
    };
    if (!json.is_object()) return receipt;
    receipt->Store = read("Store");
    receipt->TransactionID = read("TransactionID");
    receipt->Payload = read("Payload");
    return receipt;
}

// The ladder to which a purchase belongs that got stuck. The store does not say, so it is the one on which this is the
// player's next step.
std::string LadderOf(const GlobalContext& context, const std::string& productId) {
    for (const auto* ladder : MetaGameService::GetInProgressMetaGamesOfType<LadderMetaGameTemplate>(
             *context.player, context.Config(), context.serverTime->NowMs())) {
        const auto next = static_cast<size_t>(MetaGameService::CalculateCurrentStageIndex(*ladder, *context.player));
        if (next < ladder->stages.size() && ladder->stages[next].bundleId == productId) return ladder->id.str();
    }
    return {};
}

constexpr const char* kUnconfirmed = "BuyProduct_ValidationFailureMessagePrefix";

const char* MessageOf(ProcessInAppPurchaseRespStatus status, bool isBundle) {
    switch (status) {
        case ProcessInAppPurchaseRespStatus::AlreadyProcessed:
            return "BuyProduct_AlreadyProcessedMessage";
        case ProcessInAppPurchaseRespStatus::UnknownStore:
            return "BuyProduct_UnknownStoreMessage";
        case ProcessInAppPurchaseRespStatus::UnavailableBundle:
            return isBundle ? "BuyBundle_UnavailableBundle" : kUnconfirmed;
        default:
            return kUnconfirmed;
    }
}

}  // namespace

// ---- The store

Store& Purchaser::TheStore() const {
    return *globalContext.outsideServices->store;
}

void Purchaser::InitializePurchasing() {
    constexpr double kAnswerSeconds = 30;
    const GameConfig& config = globalContext.Config();
    if (openedFor == &config || opening.Running()) return;
    opening = StartRoutine(After(Wait{kAnswerSeconds}, Action()));
    std::vector<StoreProduct> sold;
    for (const IAPProduct& product : config.products) sold.push_back({product.iapId.str(), product.isConsumable});
    for (const BundleProduct& bundle : config.bundles) sold.push_back({bundle.iapId.str(), true});
    TheStore().Open(std::move(sold), Callback<Purchase>::To<&Purchaser::OnPurchase>(this),
                    {this, [this, &config](bool succeeded) { OnOpened(succeeded ? &config : nullptr); }});
}
void Purchaser::OnOpened(const GameConfig* soldBy) {
    opening.Stop();
    if (!soldBy) return globalContext.LogOnLoggly("Purchasing", "OnInitialized: Failed.");
    Log::Write(Log::Info, "OnInitialized: PASS");
    openedFor = soldBy;
    onOpened();
}

Routine Purchaser::WaitForPurchasingInit(Ref<GlobalContext> context) {
    constexpr double kPatienceSeconds = 5, kStepSeconds = 0.25;
    context->purchaser().InitializePurchasing();
    if (!context->purchaser().opening.Running()) co_return;
    const auto loading = context->rootUI->ShowLoadingScreen();
    for (double waited = 0; waited < kPatienceSeconds && context->purchaser().opening.Running();
         waited += kStepSeconds) {
        co_await Wait{kStepSeconds};
    }
}

std::optional<StorePrice> Purchaser::PriceOf(const std::string& productId) const {
    return openedFor ? TheStore().PriceOf(productId) : std::nullopt;
}

// ---- A purchase

void Purchaser::BuyProductID(const std::string& productId, const PurchaseCallbacks& callbacks,
                             const std::string& ladderMetaGameId, const std::string& purchaseType) {
    running = {productId, callbacks, ladderMetaGameId, purchaseType};
    isInTransition = true;
    const LocalisationRepository& texts = *globalContext.localisation;
    if (!openedFor) {
        InitializePurchasing();
        return ShowMessage(texts.GetTranslation("BuyProduct_NotInitialisedMessage"));
    }
    const GameConfig& config = globalContext.Config();
    // A product that the configuration does not name would be paid for and never come.
    const bool isSold = config.GetIAPProductById(productId) || config.GetBundleById(productId);
    if (!isSold || !PriceOf(productId)) return ShowMessage(texts.GetTranslation("BuyProduct_IdNotFoundMessage"));
    if (const Paid* paid = FindUnconfirmed(productId)) return AskAgain(Paid(*paid));
    loading = globalContext.rootUI->ShowLoadingScreen();
    StartRoutine(EndTransitionLater(++number));
    Log::Write(Log::Info, "Purchasing product asychronously: '" + productId + "'");
    TheStore().Buy(productId);
}

// Nobody pays a second time for what is on its way.
void Purchaser::AskAgain(const Paid& paid) {
    const auto asked = paid.asked.lock();
    if (asked && !asked->IsOver()) return ShowMessage(globalContext.localisation->GetTranslation(kUnconfirmed));
    loading = globalContext.rootUI->ShowLoadingScreen();
    Verify(paid.purchase);
}

// A store that says nothing keeps nobody from playing. What was bought is credited whenever it comes.
Routine Purchaser::EndTransitionLater(int purchaseNumber) {
    constexpr double kPatienceSeconds = 180;
    co_await Wait{kPatienceSeconds};
    if (purchaseNumber == number) CloseTransition();
}
void Purchaser::CloseTransition() {
    if (!std::exchange(isInTransition, false)) return;
    loading = nullptr;
    running.callbacks.whenOver();
}
void Purchaser::ShowMessage(const std::string& text) {
    CloseTransition();
    globalContext.rootUI->Say(text);
}

void Purchaser::OnPurchase(const Purchase& purchase) {
    // A store that is opened anew brings what is being confirmed once more.
    if (unconfirmed.contains({purchase.productId, purchase.receipt})) return;
    if (purchase.result == ServiceResult::Success) {
        Verify(purchase);
    } else if (purchase.result == ServiceResult::Cancelled) {
        CloseTransition();
    } else {
        OnPurchaseFailed(purchase);
    }
}

// Tries once more, as an unknown reason may be a passing one.
void Purchaser::OnPurchaseFailed(const Purchase& purchase) {
    if (purchase.result == ServiceResult::Failed && isInTransition && !std::exchange(running.wasRetried, true)) {
        return TheStore().Buy(purchase.productId);
    }
    const char* reason = purchase.result == ServiceResult::Refused ? "refused" : "unknown";
    Log::Write(Log::Info, "the store does not sell " + purchase.productId + ": " + reason);
    // The text may say which and why; for players it need not.
    ShowMessage(globalContext.localisation->GetFormattedTranslation("BuyProduct_FailedMessageFormat",
                                                                    purchase.productId, reason));
}

// ---- Its receipt

const Purchaser::Paid* Purchaser::FindUnconfirmed(const std::string& productId) const {
    const auto first = unconfirmed.lower_bound({productId, ""});
    return first != unconfirmed.end() && first->first.first == productId ? &first->second : nullptr;
}

// The store does not say which purchase it means: the running one, one that is being confirmed, or one that got stuck.
Purchaser::Running Purchaser::WhatIsBought(const std::string& productId) const {
    if (running.productId == productId) return running;
    if (const Paid* paid = FindUnconfirmed(productId)) return paid->bought;
    return {.productId = productId, .ladderMetaGameId = LadderOf(globalContext, productId)};
}

// Does nothing during a login, which replaces the record and this purchaser. The store brings the purchase again when
// it opens for the next one.
void Purchaser::Verify(const Purchase& purchase, bool isAwaited) {
    if (!globalContext.rootUI->GetMainDialog()) return;
    const GameConfig& config = globalContext.Config();
    PlayerTO& player = *globalContext.player;
    const IAPProduct* product = config.GetIAPProductById(purchase.productId);
    const BundleProduct* bundle = product ? nullptr : config.GetBundleById(purchase.productId);
    if (!product && !bundle) {  // the store keeps it until the configuration has it again
        Log::Write(Log::Warning, "ProcessPurchase: FAIL. Unrecognized product: '" + purchase.productId + "'");
        if (isAwaited) ShowMessage(globalContext.localisation->GetTranslation("BuyProduct_IdNotFoundMessage"));
        return;
    }
    globalContext.mergeItemService->SendMoveOrGenerateMergeItemsAudit();  // a piggy bank holds what merges have earned
    const auto command = std::make_shared<ProcessInAppPurchaseCommand>();
    ReqProcessInAppPurchase& request = command->request;
    request.receipt = ReadReceipt(purchase.receipt);
    request.isDebug = purchase.receipt.empty();
    for (const CurrencyAmount& owned : std::as_const(player.coreInfo->currencies)) {
        request.currenciesBefore.Add(owned.Clone());
    }
    Running bought = WhatIsBought(purchase.productId);
    bought.isAwaited = isAwaited;
    if (product) {
        request.product = product->Clone();
    } else {
        request.bundleProductId = bundle->iapId;
        const BundleInfoTO* known = std::as_const(player.gameData->bundles).Find(bundle->iapId);
        request.resetBundle = known && known->ShouldResetPurchases(*bundle, globalContext.serverTime->NowMs());
        if (!bought.ladderMetaGameId.empty()) request.ladderMetaGameId = bought.ladderMetaGameId;
    }
    if (const auto* wait = config.root->requestWaitTimes.Find("ProcessInAppPurchase")) {
        command->waitTime = wait->waitTimeSecs;
    }
    unconfirmed.insert_or_assign({purchase.productId, purchase.receipt}, Paid{purchase, bought, command});
    if (!askingAgain.Running()) askingAgain = StartRoutine(AskUntilConfirmed());
    using Answered = Callback<const RespProcessInAppPurchase&>;
    const auto hear = [this, purchase, bought, asked = command.get()](const RespProcessInAppPurchase& response) {
        OnVerified(purchase, bought, asked->request, response);
    };
    const Answered answered(this, hear);
    AskServer(globalContext, command, answered, {this, [this, bought] { TellWithout(bought, kUnconfirmed); }});
}

// A server that has refused may have been out of order for a moment. One that goes on refusing is left in peace.
Routine Purchaser::AskUntilConfirmed() {
    constexpr double kFirstPauseSeconds = 10, kLongestPauseSeconds = 60;
    for (double pause = kFirstPauseSeconds; !unconfirmed.empty(); pause = std::min(2 * pause, kLongestPauseSeconds)) {
        co_await Wait{pause};
        for (const auto& [key, paid] : std::map(unconfirmed)) {
            const auto asked = paid.asked.lock();
            if (!asked || asked->IsOver()) Verify(paid.purchase, false);
        }
    }
}

void Purchaser::TellWithout(const Running& bought, const char* textKey) {
    if (bought.productId == running.productId) CloseTransition();  // or else the player is buying something else
    if (bought.isAwaited) globalContext.rootUI->Say(globalContext.localisation->GetTranslation(textKey));
}

void Purchaser::OnVerified(const Purchase& purchase, const Running& bought, const ReqProcessInAppPurchase& request,
                           const RespProcessInAppPurchase& response) {
    using Status = ProcessInAppPurchaseRespStatus;
    if (response.status == Status::NoError || response.status == Status::AlreadyProcessed) {
        unconfirmed.erase({purchase.productId, purchase.receipt});
        TheStore().Confirm(purchase);
    }
    if (response.status != Status::NoError) return TellWithout(bought, MessageOf(response.status, !request.product));
    Credit(bought, request, response);
    if (bought.productId == running.productId) CloseTransition();
    HandOver(globalContext, bought.productId, response.currenciesGained, bought.callbacks.onSuccessfulPurchase);
}

void Purchaser::HandOver(GlobalContext& context, const std::string& productId, const CurrencyList& gained,
                         const Action& show) {
    context.eventKeeper->LookAgain();
    if (show) return show();
    const BundleProductMatrix* content = context.Config().GetBundleProductMatrix(productId, context.LandNumber());
    Rewards rewards{.currencies = gained, .heldBack = HeldBack(*context.playerCurrencyService, gained)};
    if (content) rewards.gachaIds.assign(content->gachaIds.begin(), content->gachaIds.end());
    for (const std::string& chest : rewards.gachaIds) context.analyticsHelper->LogGainChest("Purchase", chest, 1);
    const auto showWhenFree = [&context, rewards](const Action& whenSeen) {
        const auto unopened = PlayerService::CollateUnclaimedChests(*context.player->gameData, context.Config());
        Rewards left = rewards;  // other rewards open all chests that wait
        std::erase_if(left.gachaIds, [&](const std::string& chest) { return !Contains(unopened, chest); });
        ShowRewards(context, std::move(left), whenSeen);
    };
    context.dialogQueue->AddPopupToQueue({&context, showWhenFree});
}

void Purchaser::Credit(const Running& bought, const ReqProcessInAppPurchase& request,
                       const RespProcessInAppPurchase& response) {
    PlayerTO& player = *globalContext.player;
    globalContext.playerCurrencyService->TopUpCurrency(*player.coreInfo, response.currenciesGained);
    RecordPurchase(player, globalContext.Config(), bought.productId, bought.ladderMetaGameId, response.purchaseTime);
    const BundleProduct* bundle = globalContext.Config().GetBundleById(bought.productId);
    const int usdCents = request.product ? request.product->usdPrice : bundle ? bundle->usdPrice : 0;
    globalContext.analyticsHelper->LogIAPSuccess({.storeProductId = bought.productId,
                                                  .description = bundle ? bundle->name.str() : "",
                                                  .usdCents = usdCents,
                                                  .purchaseType = bought.purchaseType,
                                                  .iapType = request.product ? "Product" : "Bundle"},
                                                 response.currenciesGained);
}
