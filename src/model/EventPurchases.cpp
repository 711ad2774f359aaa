#include "model/EventPurchases.h"

#include "config/GameConfig.h"
#include "model/BundleInfoTO.h"
#include "model/EventNotes.h"
#include "model/MetaGameService.h"
#include "schema/land_progress.h"
#include "schema/player.h"
#include "schema/shop.h"

namespace {

// Several passes may share a product: the one that runs is meant, or, when its season has just ended, the latest.
MetaGameProgress* ProgressOfPass(PlayerTO& player, const GameConfig& config, std::string_view productId,
                                 int64_t nowMs) {
    MetaGameProgress* latest = nullptr;
    for (const auto* pass : MetaGameService::GetAllMetaGamesOfType<TravelPassMetaGameTemplate>(config)) {
        if (pass->productId != productId) continue;
        if (MetaGameService::IsInProgress(player, config, *pass, nowMs)) {
            return &MetaGameService::GetMetaGameProgress(player, *pass, config, nowMs);
        }
        MetaGameProgress* known = player.coreInfo->metaGameProgress.Find(pass->id);
        if (known && (!latest || known->startTime > latest->startTime)) latest = known;
    }
    return latest;
}

void RecordProduct(PlayerTO& player, const GameConfig& config, std::string_view productId, int64_t nowMs) {
    MetaGameProgress* pass = ProgressOfPass(player, config, productId, nowMs);
    if (pass) {
        // A season that has not begun for the player yet begins with what was bought since: BeginRunWhenDue.
        const MetaGameTemplate& event = *config.GetMetaGameById(pass->id);
        const bool isOfLastSeason = pass->startTime < MetaGameService::GetStartTime(player, config, event, nowMs);
        if (!isOfLastSeason) NoteOf(*pass, EventNote::Progressive).boolValue = true;
        pass->lastClaimedTime = nowMs;
    }
    for (const auto* bank : MetaGameService::GetAllMetaGamesOfType<PiggyBankMetaGameTemplate>(config)) {
        if (bank->productId != productId) continue;
        MetaGameProgress& broken = MetaGameService::GetMetaGameProgress(player, *bank, config, nowMs);
        broken.lastClaimedTime = nowMs;
        broken.lastClaimedLevel = -1;
    }
}

}  // namespace

void RecordEventPurchase(PlayerTO& player, const GameConfig& config, std::string_view productId,
                         std::string_view ladderMetaGameId, int64_t nowMs) {
    if (!productId.empty()) RecordProduct(player, config, productId, nowMs);
    const MetaGameTemplate* ladder = ladderMetaGameId.empty() ? nullptr : config.GetMetaGameById(ladderMetaGameId);
    if (ladder) MetaGameService::IncreaseClaimedLevel(player, *ladder, config, nowMs);
}

void RecordPurchase(PlayerTO& player, const GameConfig& config, std::string_view productId,
                    std::string_view ladderMetaGameId, int64_t nowMs) {
    RecordEventPurchase(player, config, productId, ladderMetaGameId, nowMs);
    const BundleProduct* bundle = config.GetBundleById(productId);
    if (bundle) RecordBundlePurchase(player, *bundle, config, nowMs);
    const IAPProduct* product = config.GetIAPProductById(productId);
    PlayerAdditionalStatsTO& stats = player.stats.Ensure();
    if (stats.firstPayItem.empty()) {
        stats.firstPayItem = protobuf::Str(productId);
        stats.firstPayLocation = std::as_const(player).coreInfo->landProgress->landNumber;
    }
    stats.lastPaidTime = nowMs;
    stats.totalUSDSpent += (product ? product->usdPrice : bundle ? bundle->usdPrice : 0) / 100.;
}
