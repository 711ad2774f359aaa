#include "game/cards/CardActions.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "game/cards/CardCache.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "net/AskServer.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/request_types.h"
#include "schema/rewards.h"

static CardActions::CompletedSets ReceiveTradedCard(GlobalContext& context, const CurrencyTemplate& wildCard,
                                                    const CurrencyTemplate& card, const RespTradeInWildCard& response) {
    const PlayerCurrencyService& balances = *context.playerCurrencyService;
    PlayerCoreTO& core = *context.player->coreInfo;
    const bool bringsStars = context.Config().root->starRewards->rewardStarOnGainCard;
    // The trade stands, whatever the balance: the server has made it.
    std::ignore = balances.ConsumeCurrency(core, wildCard.id, 1);
    balances.TopUpCurrency(core.lessUsedCurrencies, card.id, 1);
    if (bringsStars) balances.TopUpCurrency(core, CurrencyType::Stars, CardCache::GetStars(card));
    if (bringsStars) context.analyticsHelper->LogStarLevelUp(CardCache::GetStars(card));
    context.cardCache->UpdateCardCache(CurrencyAmount(card.id, 1), true, false);
    MetaGameService::UpdateMetaGameProgressives(response.progressiveMetaGameRewards, *context.player, context.Config(),
                                                context.serverTime->NowMs());
    return CardActions::CreditCompletedSets(context, response.newlyCompletedCardSets, "TradeCard");
}
std::shared_ptr<BackEndServiceCommand> CardActions::TradeWildCard(
    GlobalContext& context, const CurrencyTemplate& wildCard, const CurrencyTemplate& card,
    Callback<const RespTradeInWildCard&, const CompletedSets&> whenAnswered) {
    const auto command = std::make_shared<TradeInWildCardCommand>();
    command->request.wildCardCurrencyId = wildCard.id;
    command->request.cardToTradeForId = card.id;
    const PlayerCoreTO& core = *context.player->coreInfo;
    for (const auto* balances : {&core.currencies, &core.lessUsedCurrencies}) {
        for (const CurrencyAmount& balance : *balances) command->request.currenciesBefore.Add(balance.Clone());
    }
    const auto answered = [&context, &wildCard, &card, whenAnswered](const RespTradeInWildCard& response) {
        const bool isTraded = response.status == TradeInWildCardStatus::NoError;
        whenAnswered(response, isTraded ? ReceiveTradedCard(context, wildCard, card, response) : CompletedSets());
    };
    AskServer(context, command, {&context, answered}, {});
    return command;
}

auto CardActions::CreditCompletedSets(GlobalContext& context,
                                      const protobuf::MessageList<CompletedCardSetInfo>& completed,
                                      const std::string& channel) -> CompletedSets {
    if (completed.empty()) return {};
    CurrencyList all;
    context.analyticsHelper->LogCompleteAlbum(channel, completed);
    for (const CompletedCardSetInfo& set : completed) {
        for (const auto* rewards : {&set.rewardCurrenciesForCompleting, &set.bonusRewards}) {
            if (rewards->empty()) continue;
            context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, *rewards);
            context.analyticsHelper->LogGainCurrency("CompleteCardSet", *rewards);
            all = PlayerCurrencyService::CombineCurrencyLists(all, *rewards);
        }
    }
    return {completed, HeldBack(*context.playerCurrencyService, all)};
}
