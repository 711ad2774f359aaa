#include "game/cards/CardGifts.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "game/cards/CardCache.h"
#include "game/cards/CardTrades.h"
#include "model/Days.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/social.h"
#include "schema/social_audits.h"
#include "social/base/FriendsService.h"

std::vector<const CurrencyTemplate*> CardGifts::SendableCards(const GlobalContext& context,
                                                              const std::string& askedFor) {
    std::vector<const CurrencyTemplate*> cards;
    const CurrencyTemplate* asked = context.Config().GetCurrencyById(askedFor);
    if (asked && context.cardCache->GetCopies(askedFor) > 0) cards.push_back(asked);
    for (const CardTrades::SpareCard& spare : CardTrades::SpareCards(context)) {
        const bool mayGo = spare.card->rarity <= context.Config().root->socialGiftConfig->giftCard->maxRarityCanSend;
        if (mayGo && spare.card->id != askedFor) cards.push_back(spare.card);
    }
    return cards;
}

int CardGifts::MostToday(GlobalContext& context) {
    context.friendsService->UpdateSocialGiftDailyInfo();
    const int most = context.Config().root->socialGiftConfig->giftCard->maxSendPerDay;
    return std::max(0, most - GiftsToday(*context.player, CurrencyType::Cards).amountSendToday);
}

bool CardGifts::Send(GlobalContext& context, const std::string& playerId, const std::vector<std::string>& cardIds) {
    Balances& cards = context.player->coreInfo->lessUsedCurrencies;
    CurrencyList gift;
    for (const std::string& id : cardIds) gift.Add(protobuf::Make<CurrencyAmount>(id, 1));
    const bool isPossible = !gift.empty() && static_cast<int>(gift.size()) <= MostToday(context) &&
                            context.playerCurrencyService->HasEnoughCurrency(cards, gift);
    if (!isPossible) return false;
    const AuditedCurrencies currencies(cards);
    context.playerCurrencyService->ConsumeCurrencies(cards, gift);
    context.cardCache->UpdateCardCache(gift, false);
    const auto change = std::make_shared<SendSocialGiftToFriendAuditChange>();
    change->audit.playerId = playerId;
    change->audit.currenciesGift = gift;
    Enact(context, change, currencies);
    context.analyticsHelper->LogSocialGift("send", "card");
    return true;
}
