#include "offline/PurchaseAnswers.h"

#include <algorithm>

#include "config/Products.h"
#include "model/BundleInfoTO.h"
#include "model/CurrencyHelper.h"
#include "model/EventNotes.h"
#include "model/EventPurchases.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "offline/Answers.h"
#include "schema/device_files.h"
#include "schema/events.h"
#include "schema/land_progress.h"
#include "schema/shop.h"
#include "schema/shop_requests.h"

namespace {

constexpr std::string_view kPiggyBank = "PiggyBankProduct";

// The highest goal that is reached, not the one in progress. Who has paid had reached the first at least: a receipt
// that got stuck may come in the bank's next run, and is for what it held before.
CurrencyList ContentOfPiggyBank(const GameConfig& config, PlayerTO& player, int64_t nowMs) {
    const auto* bank = MetaGameService::GetCurrentMetaGameOfType<PiggyBankMetaGameTemplate>(player, config, nowMs);
    if (!bank || bank->goals.empty()) return {};
    const MetaGameProgress& run = MetaGameService::GetMetaGameProgress(player, *bank, config, nowMs);
    int64_t saved = NoteOf(run, EventNote::Progressive).longValue;
    if (saved < bank->goals[0].pointsRequired) saved = NoteOf(run, kUntakenPointsNote).longValue;
    const PiggyBankGoal* reached = &bank->goals[0];
    for (const PiggyBankGoal& goal : bank->goals) {
        if (goal.pointsRequired <= saved) reached = &goal;
    }
    if (reached->rewardKeys.empty()) return {};
    const CurrencyAmount* amount =
        config.GetRewardKeyCurrencyAmount(reached->rewardKeys[0], player.coreInfo->landProgress->landNumber);
    return amount ? ListOf(*amount) : CurrencyList();
}

}  // namespace

bool PurchaseAnswers::IsSold(const GameConfig& config, std::string_view productId) {
    const IAPProduct* product = config.GetIAPProductById(productId);
    if (!product) return config.GetBundleById(productId);
    // Without its event a piggy bank has nothing in it: the store keeps the payment until the configuration has it
    // again.
    return product->name != kPiggyBank ||
           MetaGameService::GetFirstMetaGameTemplateOfType<PiggyBankMetaGameTemplate>(config);
}

void PurchaseAnswers::ListOffers(OfflineGame& game) {
    for (const BundleProduct& offer : game.config.bundles) {
        // An offer for a limited time notes there when it ends: otherwise its countdown would begin anew with each
        // start of the game.
        if (offer.showOnStartup || offer.HasTimeLimit()) BundleInfoOf(*game.player.gameData, offer.iapId);
    }
}

CurrencyList PurchaseAnswers::ContentOf(const GameConfig& config, PlayerTO& player, std::string_view productId,
                                        int64_t nowMs) {
    const int land = player.coreInfo->landProgress->landNumber;
    const IAPProduct* product = config.GetIAPProductById(productId);
    if (!product) {
        const BundleProductMatrix* bundle = config.GetBundleProductMatrix(productId, land);
        return bundle ? bundle->currencies : CurrencyList();
    }
    if (product->name == kPiggyBank) return ContentOfPiggyBank(config, player, nowMs);
    const int64_t amount = product->GetRewardAmount(land, config);
    return amount > 0 ? ListOf(CurrencyHelper::CurrencyOf(*product), amount) : CurrencyList();
}

CurrencyList PurchaseAnswers::Sell(const std::string& productId, const std::string& ladderMetaGameId,
                                   OfflineGame& game) {
    CurrencyList content = ContentOf(game.config, game.player, productId, game.nowMs);
    game.Owe(content);
    game.Owe([productId, ladderMetaGameId](const RecordNow& record) {
        RecordPurchase(record.player, record.config, productId, ladderMetaGameId, record.nowMs);
    });
    return content;
}

// Every receipt is good, once: a store sends it again until the game has confirmed it.
static Shared<RespProcessInAppPurchase> AnswerPurchase(const ReqProcessInAppPurchase& request, OfflineGame& game) {
    const std::string id = request.product ? request.product->iapId.str() : request.bundleProductId.str();
    if (!PurchaseAnswers::IsSold(game.config, id)) return Refused(ProcessInAppPurchaseRespStatus::Failure);
    const protobuf::Str transaction = request.receipt ? request.receipt->TransactionID : protobuf::Str();
    auto& paid = game.memory.Of<LastingServerMemory>().receipts;
    if (std::ranges::find(paid, transaction) != paid.end()) {
        return Refused(ProcessInAppPurchaseRespStatus::AlreadyProcessed);
    }
    if (!transaction.empty()) paid.push_back(transaction);
    auto response = protobuf::Make<RespProcessInAppPurchase>();
    response->purchaseTime = game.nowMs;
    response->currenciesGained = PurchaseAnswers::Sell(id, request.ladderMetaGameId.str(), game);
    return response;
}
OFFLINE_ANSWER(ProcessInAppPurchase, AnswerPurchase)
