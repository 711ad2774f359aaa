#include "events/specialland/SpecialLandActions.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "game/board/items/MergeItemService.h"
#include "game/lands/ShownLand.h"
#include "model/MetaGameService.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/board_audits.h"
#include "schema/config.h"

BoughtFeature BuildSpecialLandFeature(GlobalContext& context, const SpecialLandMetaGameTemplate& event,
                                      int32_t landFeatureOrder) {
    const GameConfig& config = context.Config();
    const Shared<LandTemplate> land = config.specialLands.Get(event.associatedSpecialLandOrder);
    const LandFeatureTemplate* feature = land ? std::as_const(land)->GetLandFeatureByOrder(landFeatureOrder) : nullptr;
    const MetaGameReward* offer = event.buildRewards.Find(landFeatureOrder);
    if (!feature || !offer) return {BoughtFeature::LandFeatureNotFound};
    const ShownLand shownLand = ShownLand::OfEvent(context, land);
    const auto isBuilt = [&](const LandFeatureTemplate& other) { return shownLand.StateOf(other).level >= 0; };
    if (isBuilt(*feature)) return {BoughtFeature::AlreadyBuilt};
    const int64_t nowMs = context.serverTime->NowMs();
    if (!MetaGameService::IsInProgress(*context.player, config, event, nowMs, {.timeAfterEnd = true})) {
        return {BoughtFeature::EventIsOver};  // the map leads here for some time after the end, so that counts, too
    }
    const PlayerCurrencyService& balances = *context.playerCurrencyService;
    PlayerCoreTO& core = *context.player->coreInfo;
    const CurrencyList price = PlayerCurrencyService::CombineCurrencyLists(offer->cost, {});
    if (!balances.HasEnoughCurrency(core, price)) return {BoughtFeature::NotEnoughCurrency};

    context.mergeItemService->SendMoveOrGenerateMergeItemsAudit();  // the server must know where the currency is from
    const AuditedCurrencies currencies(core.currencies);
    const int32_t landNumber = core.landProgress->landNumber;
    balances.ConsumeCurrencies(core, price);
    const bool isLastOne =
        std::ranges::all_of(land->landFeatures, [&](const auto& other) { return &other == feature || isBuilt(other); });
    CurrencyList forTheLand;
    if (isLastOne) forTheLand = config.GetRewardKeyCurrencyAmounts(event.landCompleteRewardKeys, landNumber);
    const CurrencyList rewards = PlayerCurrencyService::CombineCurrencyLists(
        config.GetRewardKeyCurrencyAmounts(offer->rewardkeys, landNumber), forTheLand);
    balances.TopUpCurrency(core, rewards);

    const auto change = std::make_shared<BuildSpecialLandMetaFeatureAuditChange>();
    change->audit.metaGameId = event.id;
    change->audit.landFeatureNumber = landFeatureOrder;
    Enact(context, change, currencies);
    context.analyticsHelper->LogClaimMetaGameReward(event.id, landFeatureOrder, 0, rewards);
    return {BoughtFeature::NoError, rewards};
}
