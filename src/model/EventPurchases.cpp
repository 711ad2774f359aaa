#include "model/EventPurchases.h"

#include "config/GameConfig.h"
#include "model/BundleInfoTO.h"
#include "model/MetaGameService.h"
#include "schema/land_progress.h"
#include "schema/player.h"
#include "schema/shop.h"

void RecordEventPurchase(PlayerTO& player, const GameConfig& config, std::string_view productId,
                         std::string_view ladderMetaGameId, int64_t nowMs) {
    for (const MetaGameTemplate& event : config.metaGames) {
        if (!productId.empty()) MetaGame::Of(event)->OnPurchase(productId, player, config, nowMs);
    }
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
