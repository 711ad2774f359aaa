#include "shop/bundles/AvailableBundles.h"

#include "app/ExitFiles.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/Products.h"
#include "config/ScheduleHelper.h"
#include "engine/core/Milliseconds.h"
#include "model/BundleInfoTO.h"
#include "model/PlayerHelper.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/progress.h"
#include "schema/shop.h"
#include "shop/bundles/BundleTimerService.h"

namespace {

const BundleInfoTO* InfoOf(const PlayerTO& player, std::string_view iapId) {
    return std::as_const(player.gameData->bundles).Find(iapId);
}

// A player who has bought the bundle that leads to this one sees it before its land.
bool ComesAfterPurchase(const PlayerTO& player, const BundleProduct& bundle, int64_t nowMs) {
    if (bundle.availableAfterPurchaseWithoutAnyLimit.empty()) return false;
    const BundleInfoTO* bought = InfoOf(player, bundle.availableAfterPurchaseWithoutAnyLimit);
    return bought && bought->numPurchases > 0 &&
           bought->lastPurchaseTime + bundle.availableAfterPurchaseCooldownMins * MinuteMS <= nowMs;
}

bool IsOfLand(const PlayerTO& player, const BundleProduct& bundle, int64_t nowMs) {
    const int land = player.coreInfo->landProgress->landNumber;
    if (bundle.lastAvailableLandNumber > 0 && land > bundle.lastAvailableLandNumber) return false;
    return land >= bundle.firstAvailableLandNumber || ComesAfterPurchase(player, bundle, nowMs);
}

}  // namespace

bool ShopHelper::IsBundleAvailable(GlobalContext& context, const BundleProduct& bundle) {
    const GameConfig& config = context.Config();
    PlayerTO& player = *context.player;
    const int64_t now = context.serverTime->NowMs();
    const BundleProductMatrix* content =
        config.GetBundleProductMatrix(bundle.iapId, player.coreInfo->landProgress->landNumber);
    if (!content || !IsOfLand(player, bundle, now)) return false;
    if (!content->gachaIds.empty() && !PlayerHelper::AreChestsUnlocked(*player.coreInfo, config)) return false;
    if (GetRemainingPurchases(context, bundle) == 0) return false;
    for (const protobuf::Str& required : bundle.requiredPurchases) {
        const BundleInfoTO* bought = InfoOf(player, required);
        if (!bought || bought->numPurchases < 1) return false;
    }
    if (!bundle.schedule) return true;
    if (!ScheduleHelper::IsInProgress(bundle.schedule, now)) return false;
    if (!bundle.HasTimeLimit()) return true;
    const BundleInfoTO* info = InfoOf(player, bundle.iapId);
    const int64_t pause = bundle.limitedBundleBetweenAvailableCooldownMins * MinuteMS;
    if (info && (info->availableUntilTime == 0 || now > info->availableUntilTime + pause)) {
        player.gameData->bundles.Find(bundle.iapId)->availableUntilTime = now + bundle.bundleTimeLimitMins * MinuteMS;
        ExitFiles::SaveLocalBundleInfoFile(player);  // at once: the time must not begin anew when the game is killed
    }
    return GetTimeToBundleEndMS(context, bundle) > 0;
}

int64_t ShopHelper::GetTimeToBundleEndMS(const GlobalContext& context, const BundleProduct& bundle) {
    const int64_t now = context.serverTime->NowMs();
    const int64_t scheduleLeft =
        bundle.schedule ? ScheduleHelper::GetEndTime(bundle.schedule, now) - now : std::numeric_limits<int64_t>::max();
    const BundleInfoTO* info = InfoOf(*context.player, bundle.iapId);
    if (info && info->availableUntilTime > 0) {  // the offer ends with its schedule, too
        return std::max<int64_t>(0, std::min(info->availableUntilTime - now, scheduleLeft));
    }
    if (bundle.schedule && !bundle.HasTimeLimit()) return scheduleLeft;
    return std::min(scheduleLeft, bundle.bundleTimeLimitMins * MinuteMS -
                                      context.bundleTimerService->GetTimeSinceBundleStartMS(bundle));
}

std::vector<const BundleProduct*> ShopHelper::GetAllAvailableShopBundles(GlobalContext& context) {
    std::vector<const BundleProduct*> available;
    for (const BundleProduct& bundle : context.Config().bundles) {
        const BundleInfoTO* info = InfoOf(*context.player, bundle.iapId);
        if (!bundle.availableInShop || (info && info->state == BundleState::Unavailable)) continue;
        if (IsBundleAvailable(context, bundle)) available.push_back(&bundle);
    }
    return available;
}

const BundleProduct* ShopHelper::GetCheapestShopBundle(GlobalContext& context, CurrencyType wanted) {
    const GameConfig& config = context.Config();
    const int land = context.LandNumber();
    const BundleProduct* cheapest = nullptr;
    for (const BundleProduct* bundle : GetAllAvailableShopBundles(context)) {
        if (cheapest && cheapest->usdPrice <= bundle->usdPrice) continue;
        for (const CurrencyAmount& given : config.GetBundleProductMatrix(bundle->iapId, land)->currencies) {
            const CurrencyTemplate* currency = config.GetCurrencyById(given.currencyTemplateId);
            if (currency && currency->currencyType == wanted) cheapest = bundle;
        }
    }
    return cheapest;
}

int ShopHelper::GetRemainingPurchases(const GlobalContext& context, const BundleProduct& bundle) {
    const BundleInfoTO* info = InfoOf(*context.player, bundle.iapId);
    if (!info || bundle.maxPurchases < 1) return -1;
    const bool isNewRun = info->ShouldResetPurchases(bundle, context.serverTime->NowMs());
    return isNewRun ? bundle.maxPurchases : std::max(0, bundle.maxPurchases - info->numPurchases);
}
