#include "offline/MarketStock.h"

#include "schema/audit_types.h"
#include "schema/player_audits.h"
#include "schema/progress.h"
#include "schema/shop.h"
#include "schema/tribe.h"

bool CanBeBought(const MarketOrder& order, const OfflineGame& game) {
    const PlayerCoreTO& core = game.Core();
    const TribeTO* tribe = game.player.tribeInfos.Find(core.playerTribeInfo->tribeId);
    const InGamePurchaseInfo* before = core.tribeMarketPurchaseInfos.Find(order.good);
    return tribe && std::as_const(*tribe).tribeBasicInfo->xpLevel >= order.unlockTribeLevel &&
           (before ? int32_t{before->amount} : 0) + order.amount <= order.stock;
}

void CheckPurchase(const PurchaseInGameProductAudit& purchase, const OfflineGame& game) {
    if (purchase.productLocation != ProductLocation::TribeMarket) return;
    const InGameProduct* product = game.config.tribeMarketProducts.Find(purchase.id);
    const bool isSold = product && CanBeBought({.good = purchase.id,
                                                .amount = purchase.amount,
                                                .stock = product->maxInventoryInPeriod,
                                                .unlockTribeLevel = product->unlockTribeXpLevel},
                                               game);
    if (!isSold) throw RequestRefused("the tribe's market does not sell that: " + purchase.id);
}
