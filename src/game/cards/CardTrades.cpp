#include "game/cards/CardTrades.h"

#include <algorithm>

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/core/DateUtils.h"
#include "game/cards/CardCache.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/progress.h"
#include "schema/progress_audits.h"

using protobuf::Make;

int64_t CardTrades::TradableTime(const GlobalContext& context, const ChestTemplate& chest) {
    const RewardChestInfo* traded = context.Player().gameData->rewardChests.Find(chest.chestId);
    if (!traded || traded->lastTradedTime == 0) return 0;
    return traded->lastTradedTime + DateUtils::MinutesToMillis(chest.tradeCost->minsBetweenTrades);
}
bool CardTrades::HasEnoughStars(const GlobalContext& context, const ChestTemplate& chest) {
    return context.cardCache->duplicateCardStars() >= chest.tradeCost->starsRequiredToTrade;
}
bool CardTrades::IsTradable(const GlobalContext& context, const ChestTemplate& chest) {
    return context.LandNumber() >= chest.tradeCost->levelRequired && HasEnoughStars(context, chest) &&
           TradableTime(context, chest) <= context.serverTime->NowMs();
}

int CardTrades::TradesOnOffer(const GlobalContext& context) {
    int count = 0;
    for (const ChestTemplate* chest : context.Config().GetSortedChestTemplates()) {
        if (!chest->tradeCost) continue;
        const bool isInReach =
            context.LandNumber() >= chest->tradeCost->levelRequired && HasEnoughStars(context, *chest);
        if (!isInReach) break;
        if (TradableTime(context, *chest) < context.serverTime->NowMs()) ++count;
    }
    return count;
}

// ---- Which cards go

std::vector<CardTrades::SpareCard> CardTrades::SpareCards(const GlobalContext& context) {
    std::vector<SpareCard> spare;
    for (const auto& [id, copies] : context.cardCache->playerCardCurrencies()) {
        const CurrencyTemplate* card = context.Config().GetCurrencyById(id);
        if (card && copies > 1) spare.push_back({card, copies - 1});
    }
    std::ranges::stable_sort(
        spare, {}, [](const SpareCard& one) { return std::pair(one.card->rarity, one.card->requiredLandNumber); });
    return spare;
}

CardTrades::Choice CardTrades::ChooseAutomatically(const std::vector<SpareCard>& spareCards, int64_t starsRequired) {
    Choice choice;
    for (const SpareCard& spare : spareCards) {
        if (starsRequired <= 0) break;
        const int64_t stars = CardCache::GetStars(*spare.card);
        const int64_t copies = std::min(spare.copies, (starsRequired + stars - 1) / stars);
        choice[spare.card->id.str()] = copies;
        starsRequired -= copies * stars;
    }
    return choice;
}

int64_t CardTrades::StarsOf(const Choice& choice, const GameConfig& config) {
    int64_t stars = 0;
    for (const auto& [id, copies] : choice) stars += copies * CardCache::GetStars(*config.GetCurrencyById(id));
    return stars;
}

// ---- The trade

bool CardTrades::Trade(GlobalContext& context, const ChestTemplate& chest, const Choice& choice) {
    const int64_t stars = StarsOf(choice, context.Config());
    if (!IsTradable(context, chest) || stars < chest.tradeCost->starsRequiredToTrade) return false;
    CurrencyList cards;
    for (const auto& [id, copies] : choice) {
        if (copies > 0) cards.Add(Make<CurrencyAmount>(id, copies));
    }
    const PlayerCurrencyService& balances = *context.playerCurrencyService;
    PlayerTO& player = *context.player;
    if (!balances.HasEnoughCurrency(player.coreInfo->lessUsedCurrencies, cards)) return false;

    const auto change = std::make_shared<TradeCardsForChestAuditChange>();
    const AuditedCurrencies currencies(player.coreInfo->lessUsedCurrencies);
    balances.ConsumeCurrencies(player.coreInfo->lessUsedCurrencies, cards);
    context.cardCache->UpdateCardCache(cards, false);
    change->audit.chestId = chest.chestId;
    change->audit.cardsToTrade = cards;
    Enact(context, change, currencies);
    context.analyticsHelper->LogGainChest("TradeCard", chest.chestId, 1);
    return true;
}

bool CardTrades::SkipCooldown(GlobalContext& context, const ChestTemplate& chest) {
    PlayerCoreTO& core = *context.player->coreInfo;
    const CurrencyList price = PlayerCurrencyService::CombineCurrencyLists(chest.tradeCost->costToRemoveCooldown, {});
    if (!context.player->gameData->rewardChests.Contains(chest.chestId) ||
        !context.playerCurrencyService->HasEnoughCurrency(core, price))
        return false;
    const auto change = std::make_shared<ResetChestCooldownAuditChange>();
    const AuditedCurrencies currencies(core.currencies);
    context.playerCurrencyService->ConsumeCurrencies(core, price);
    change->audit.chestId = chest.chestId;
    Enact(context, change, currencies);
    context.analyticsHelper->LogSpendCurrency("TradeCardCostToRemoveCooldown", price, "TradeCardCostToRemoveCooldown");
    return true;
}
