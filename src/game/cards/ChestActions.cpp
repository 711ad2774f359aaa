#include "game/cards/ChestActions.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "engine/device/Random.h"
#include "game/board/items/MergeItemService.h"
#include "game/cards/CardCache.h"
#include "model/Days.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/progress.h"
#include "schema/request_types.h"
#include "schema/rewards.h"

using protobuf::Make;

CurrencyList ChestActions::PriceOf(const GlobalContext& context, const ChestTemplate& chest, ChestLocation location) {
    if (location == ChestLocation::TribeMarket) {
        return PlayerCurrencyService::CombineCurrencyLists(chest.costInMarket, {});
    }
    const ChestLevelMatrix* row = context.Config().GetChestRewardMatrix(chest.chestId, context.LandNumber());
    return row ? PlayerCurrencyService::CombineCurrencyLists(row->cost, {}) : CurrencyList();
}

int ChestActions::CardsIn(const ChestTemplate& chest) {
    int cards = 0;
    for (const ChestItemPool& pool : chest.pools) cards += pool.numOfItems;
    return cards;
}

namespace {

// Draws which of the cards are shown as the event's bonus; the player gets all of them. Other rewards are dealt as one
// entry with their amount.
void SetBonusApart(const GlobalContext& context, const RespOpenChest& response, ChestActions::Content& content) {
    constexpr int64_t kMostOfOne = 20;  // copies of one card that are dealt; the player gets all
    std::vector<protobuf::Str> cards;
    for (const CurrencyAmount& gained : response.currencies) {
        if (PlayerCurrencyServiceV2::IsCardCurrency(gained, context.Config())) {
            cards.insert(cards.end(), static_cast<size_t>(std::clamp<int64_t>(gained.amount, 0, kMostOfOne)),
                         gained.currencyTemplateId);
        } else {
            content.dealt.Add(gained.Clone());
        }
    }
    const ChestTemplate* chest = context.Config().GetChestById(response.chestId);
    const size_t usual = chest ? static_cast<size_t>(ChestActions::CardsIn(*chest)) : cards.size();
    while (!cards.empty() && cards.size() + content.dealt.size() > usual) {
        const auto chosen = cards.begin() + Random::Below(static_cast<int>(cards.size()));
        content.bonus.Add(Make<CurrencyAmount>(*chosen, 1));
        cards.erase(chosen);
    }
    for (const protobuf::Str& card : cards) content.dealt.Add(Make<CurrencyAmount>(card, 1));
    if (!content.bonus.empty()) context.analyticsHelper->LogClaimMetaGameReward("CardsFlurry", 1, 0, {});
}

}  // namespace

ChestActions::Content ChestActions::Receive(GlobalContext& context, const ReqOpenChest& request,
                                            const RespOpenChest& response) {
    Content content;
    content.crates = response.rewardCrates;
    SetBonusApart(context, response, content);

    const GameConfig& config = context.Config();
    const PlayerCurrencyService& balances = *context.playerCurrencyService;
    PlayerCoreTO& core = *context.player->coreInfo;
    // A chest that was won may have waited in the record; one of the board never did, and has no id in the request.
    if (request.isRewardChest) PlayerService::RemoveChests(*context.player->gameData, {request.chestId.str()});
    if (request.chestLocation == ChestLocation::TribeMarket) CountMarketPurchase(core, response.chestId, 1);
    const bool newCardsBringStars = config.root->starRewards->rewardStarOnGainCard;
    int64_t stars = 0;
    for (const CurrencyAmount& gained : response.currencies) {
        const CurrencyTemplate* known = config.GetCurrencyById(gained.currencyTemplateId);
        if (!known) continue;
        const bool isCard = known->currencyType == CurrencyType::Cards;
        if (!isCard) content.currencies.Add(gained.Clone());
        const bool isNew = isCard && context.cardCache->GetCopies(known->id) < 1;
        if (isNew && content.newCards.insert(known->id.str()).second && newCardsBringStars) {
            stars += CardCache::GetStars(*known);
            context.analyticsHelper->LogStarLevelUp(CardCache::GetStars(*known));
        }
        balances.TopUpCurrency(isCard ? core.lessUsedCurrencies : core.currencies, gained.currencyTemplateId,
                               gained.amount);
    }
    if (stars > 0) {
        balances.TopUpCurrency(core, CurrencyType::Stars, stars);
        content.currencies.Add(Make<CurrencyAmount>(std::string_view(CurrencyId(CurrencyType::Stars)), stars));
    }
    content.heldBack = HeldBack(balances, content.currencies);
    context.cardCache->UpdateCardCache(response.currencies, true);
    context.analyticsHelper->LogGainCurrency("OpenChest", response.currencies);
    content.completed = CardActions::CreditCompletedSets(context, response.newlyCompletedCardSets, "OpenChest");
    if (!content.crates.empty()) context.mergeItemService->CreateMergeItemCrates(content.crates);
    return content;
}
