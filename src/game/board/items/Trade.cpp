// Items that the player can use for what they hold, or sell.
#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "game/board/items/MergeItemService.h"
#include "model/EventNotes.h"
#include "model/MetaGameService.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/board.h"
#include "schema/board_audits.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/progress.h"
#include "schema/rewards.h"
#include "schema/tournaments.h"

const CurrencyAmount* MergeItemService::GetRewardCurrencyAmount(const MergeItemTO& item) const {
    const ItemLevelTemplate* level = LevelOf(item);
    return level ? globalContext.Config().GetRewardKeyCurrencyAmount(level->rewardKeyForGainCurrency, LandNumber())
                 : nullptr;
}
CurrencyList MergeItemService::GetMergeItemCurrencyRewards(const MergeItemTO& item) const {
    CurrencyList rewards;
    const ItemLevelTemplate* level = LevelOf(item);
    if (!level) return rewards;
    for (const protobuf::Str& key : {level->rewardKeyForGainCurrency, level->additionalRewardKeyForGainCurrency}) {
        const CurrencyAmount* reward = globalContext.Config().GetRewardKeyCurrencyAmount(key, LandNumber());
        if (reward) rewards.Add(reward->Clone());
    }
    return rewards;
}

bool MergeItemService::IsOfEndedEvent(const MergeItemTO& item) const {
    const CurrencyList rewards = GetMergeItemCurrencyRewards(item);
    for (const auto status : {CanClaimFruitLottoCurrencies(rewards), CanClaimJigsawLottoCurrencies(rewards)}) {
        if (status == ClaimFruitLottoCurrencyStatus::INACTIVE) return true;
    }
    const GameConfig& config = globalContext.Config();
    return MetaGameService::IsCurrencyMetaGameCurrency(rewards, config) &&
           !MetaGameService::AnyInProgressMetaGamesWithCurrencyIds(rewards, *globalContext.player, config,
                                                                   globalContext.serverTime->NowMs());
}

// How many of a fruit are of use: as many as the column that wants most of it.
static int64_t MostWantedOf(std::string_view fruit, const FruitLottoTournamentMetaGameTemplate& lotto) {
    int64_t most = 0;
    for (const MetaGameReward& column : lotto.columnRewards) {
        for (const CurrencyAmount& cost : column.cost) {
            if (cost.currencyTemplateId == fruit) most = std::max<int64_t>(most, cost.amount);
        }
    }
    return most;
}
ClaimFruitLottoCurrencyStatus MergeItemService::CanClaimFruitLottoCurrencies(const CurrencyList& amounts) const {
    PlayerTO& player = *globalContext.player;
    const GameConfig& config = globalContext.Config();
    for (const CurrencyAmount& amount : amounts) {
        const CurrencyTemplate* currency = config.GetCurrencyById(amount.currencyTemplateId);
        if (!currency || (currency->currencyType != CurrencyType::LottoFruit &&
                          currency->currencyType != CurrencyType::LottoVegetable)) {
            continue;
        }
        const auto* lotto = MetaGameService::GetFirstInProgressMetaGameOfType<FruitLottoTournamentMetaGameTemplate>(
            player, config, globalContext.serverTime->NowMs());
        if (!lotto) return ClaimFruitLottoCurrencyStatus::INACTIVE;
        const int64_t wanted = MostWantedOf(amount.currencyTemplateId, *lotto);
        if (wanted < 1) continue;
        return globalContext.playerCurrencyService->HasEnoughCurrency(*player.coreInfo, amount.currencyTemplateId,
                                                                      wanted)
                   ? ClaimFruitLottoCurrencyStatus::CURRENCYMAX
                   : ClaimFruitLottoCurrencyStatus::SUCCESS;
    }
    return ClaimFruitLottoCurrencyStatus::NOTFRUIT;
}

ClaimFruitLottoCurrencyStatus MergeItemService::CanClaimJigsawLottoCurrencies(const CurrencyList& amounts) const {
    PlayerTO& player = *globalContext.player;
    const GameConfig& config = globalContext.Config();
    for (const CurrencyAmount& amount : amounts) {
        const CurrencyTemplate* currency = config.GetCurrencyById(amount.currencyTemplateId);
        if (!currency || currency->currencyType != CurrencyType::JigsawEvent) continue;
        const auto* jigsaw = MetaGameService::GetFirstInProgressMetaGameOfType<JigsawLottoTournamentMetaGameTemplate>(
            player, config, globalContext.serverTime->NowMs());
        if (!jigsaw) return ClaimFruitLottoCurrencyStatus::INACTIVE;
        return globalContext.playerCurrencyService->HasEnoughCurrency(*player.coreInfo, amount.currencyTemplateId,
                                                                      int64_t{jigsaw->width} * jigsaw->height)
                   ? ClaimFruitLottoCurrencyStatus::CURRENCYMAX
                   : ClaimFruitLottoCurrencyStatus::SUCCESS;
    }
    return ClaimFruitLottoCurrencyStatus::NOTFRUIT;
}

// Whether currencies would be wasted now: nothing is left to win for them, and balances do not last into the next run.
// An item that stays on the board counts in that run.
static bool IsWasted(const CurrencyList& rewards, const GlobalContext& context) {
    const PlayerTO& player = *context.player;
    const auto events =
        MetaGameService::GetAllInProgressMetaGames(player, context.Config(), context.serverTime->NowMs());
    return std::ranges::all_of(rewards, [&](const CurrencyAmount& reward) {
        bool isCounted = false;
        for (const MetaGameTemplate* event : events) {
            const auto behaviour = MetaGame::Of(*event);
            if (!behaviour->CountsCurrency(reward.currencyTemplateId)) continue;
            const bool isKept = !behaviour->AsTournament() && !behaviour->CanResetCurrency(player);
            if (!behaviour->IsComplete(player) || isKept) return false;
            isCounted = true;
        }
        return isCounted;
    });
}

// The card is full, and wins as soon as bingo is called.
static bool AwaitsBingo(const CurrencyList& rewards, const GlobalContext& context) {
    const PlayerTO& player = *context.player;
    const auto awaitsIt = [&](const MetaGameTemplate* event) {
        const MetaGameProgress* progress = player.coreInfo->metaGameProgress.Find(event->id);
        const auto behaviour = MetaGame::Of(*event);
        return behaviour->PointsOfFullCard() > 0 && progress && !NoteOf(*progress, EventNote::Progressive).boolValue &&
               behaviour->CountsCurrency(rewards[0].currencyTemplateId);
    };
    return std::ranges::any_of(
        MetaGameService::GetAllInProgressMetaGames(player, context.Config(), context.serverTime->NowMs()), awaitsIt);
}

bool MergeItemService::IsOfNoUseInThisRun(const MergeItemTO& item) const {
    const CurrencyList rewards = GetMergeItemCurrencyRewards(item);
    return !rewards.empty() && (IsOfEndedEvent(item) || IsWasted(rewards, globalContext));
}

ItemUse MergeItemService::UseOf(const MergeItemTO& item) const {
    const CurrencyList rewards = GetMergeItemCurrencyRewards(item);
    if (rewards.empty()) return ItemUse::HoldsNothing;
    if (IsOfEndedEvent(item)) return ItemUse::EventOver;
    if (IsWasted(rewards, globalContext)) {
        return AwaitsBingo(rewards, globalContext) ? ItemUse::CannotCarryMore : ItemUse::AllIsWon;
    }
    for (const auto status : {CanClaimFruitLottoCurrencies(rewards), CanClaimJigsawLottoCurrencies(rewards)}) {
        if (status == ClaimFruitLottoCurrencyStatus::CURRENCYMAX) return ItemUse::CannotCarryMore;
    }
    return ItemUse::Possible;
}

bool MergeItemService::UseCurrencyItem(Item item) {
    if (GetMergeItem(*item->position) != item || !CanItemBeUsed(*item) || UseOf(*item) != ItemUse::Possible) {
        return false;
    }
    const CurrencyList rewards = GetMergeItemCurrencyRewards(*item);
    SendMoveOrGenerateMergeItemsAudit();
    RemoveMergeItem(item);
    const auto change = std::make_shared<UseItemAuditChange>();
    Earn(rewards, *item, change->audit);
    Enact(globalContext, change);
    globalContext.analyticsHelper->LogUseItem(item->groupIdAndLevel(), rewards[0]);
    globalContext.analyticsHelper->LogGainCurrency("UseExtraItem", rewards);
    return true;
}

const CurrencyAmount* MergeItemService::GetSalePrice(const MergeItemTO& item) const {
    const ItemLevelTemplate* level = item.bubbleStartTime == 0 ? LevelOf(item) : nullptr;
    return level ? globalContext.Config().GetRewardKeyCurrencyAmount(level->rewardKeyForSale, LandNumber()) : nullptr;
}
bool MergeItemService::SellItem(Item item) {
    const CurrencyAmount* price = GetSalePrice(*item);
    if (!price || GetMergeItem(*item->position) != item) return false;
    const CurrencyList rewards = ListOf(*price);
    SendMoveOrGenerateMergeItemsAudit();
    RemoveMergeItem(item);
    const auto change = std::make_shared<SellItemAuditChange>();
    Earn(rewards, *item, change->audit);
    Enact(globalContext, change);
    globalContext.analyticsHelper->LogGainCurrency("SellItem", rewards);
    globalContext.analyticsHelper->LogSellItem(item->groupIdAndLevel(), rewards[0]);
    return true;
}

template <class Audit>
void MergeItemService::Earn(const CurrencyList& rewards, const MergeItemTO& item, Audit& audit) const {
    PlayerCoreTO& core = *globalContext.player->coreInfo;
    const AuditedCurrencies currencies(core.currencies);
    globalContext.playerCurrencyService->TopUpCurrency(core, rewards);
    currencies.Tell(audit);
    audit.itemPosition = item.position->Clone();
}
