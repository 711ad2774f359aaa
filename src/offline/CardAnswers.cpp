#include "offline/CardAnswers.h"

#include "config/CardSetTemplate.h"
#include "config/WildCards.h"
#include "model/CardSetRewards.h"
#include "offline/Unanswered.h"
#include "schema/chests.h"
#include "schema/currency_types.h"
#include "schema/events.h"
#include "schema/model_types.h"
#include "schema/rewards.h"
#include "schema/social_requests.h"
#include "schema/tribe_requests.h"

using protobuf::Make;

namespace {

bool IsComplete(const CardSetTemplate& set, const Balances& cards) {
    const auto isOwned = [&](const protobuf::Str& card) { return AmountOf(cards, card) > 0; };
    return !set.currencyTemplateIds.empty() && std::ranges::all_of(set.currencyTemplateIds, isOwned);
}

}  // namespace

protobuf::MessageList<CompletedCardSetInfo> CompleteCardSets(const Balances& cardsBefore, const CurrencyList& gained,
                                                             OfflineGame& game) {
    Balances cards;
    for (const CurrencyAmount& card : cardsBefore) cards.Put(card.currencyTemplateId, card.Clone());
    for (const CurrencyAmount& gain : gained) {
        if (!PlayerCurrencyServiceV2::IsCardCurrency(gain, game.config)) continue;
        if (AmountOf(cards, gain.currencyTemplateId) < 1) game.Count(StatType::CollectCard, gain.amount);
        PlayerCurrencyService().TopUpCurrency(cards, gain.currencyTemplateId, gain.amount);
    }
    protobuf::MessageList<CompletedCardSetInfo> completed;
    for (const CardSetTemplate& set : game.config.cardSets) {
        if (IsComplete(set, cardsBefore) || !IsComplete(set, cards)) continue;
        CompletedCardSetInfo& info = completed.Add();
        info.cardSetTemplateId = set.cardSetId;
        CardSetRewards rewards = CardSetRewards::Of(set, game.player, game.config, game.nowMs);
        info.rewardCurrenciesForCompleting = std::move(rewards.usual);
        info.bonusRewards = std::move(rewards.bonus);
        game.Owe(info.rewardCurrenciesForCompleting);
        game.Owe(info.bonusRewards);
    }
    return completed;
}

static Shared<RespTradeInWildCard> TradeInWildCard(const ReqTradeInWildCard& request, OfflineGame& game) {
    const CurrencyList card = ListOf(request.cardToTradeForId, 1);
    const CurrencyTemplate* wanted = game.config.GetCurrencyById(request.cardToTradeForId);
    const CurrencyTemplate* wild = wanted ? WildCardFor(*wanted, game.config) : nullptr;
    if (!wild || wild->id != request.wildCardCurrencyId ||
        !PlayerCurrencyServiceV2::IsCardCurrency(card[0], game.config)) {
        return Refused(TradeInWildCardStatus::InvalidCard);
    }
    const PlayerCoreTO& core = game.Core();
    if (!PlayerCurrencyService().HasEnoughCurrency(core, request.wildCardCurrencyId, 1)) {
        return Refused(TradeInWildCardStatus::CurrenciesOutOfSync);
    }
    game.Owe([wildCard = request.wildCardCurrencyId](PlayerTO& record) {
        PlayerCurrencyService().ConsumeCurrency(record.coreInfo->currencies, wildCard, 1);
    });
    game.Owe(card);
    auto response = Make<RespTradeInWildCard>();
    response->newlyCompletedCardSets = CompleteCardSets(core.lessUsedCurrencies, card, game);
    return response;
}
OFFLINE_ANSWER(TradeInWildCard, TradeInWildCard)

static CurrencyList CardsIn(const SentNotification& sent) {
    const SocialGiftNotificationTO& gift = *sent.socialGiftNotificationTO;
    return gift.isCard ? gift.gift : sent.tribeMessageNotificationTO->gift;
}

// The client has taken the card before it asks.
template <class Req, class Resp>
static Shared<Resp> AcceptGiftCard(const Req& request, OfflineGame& game) {
    const Shared<const SentNotification> sent = FindUnanswered(game, request.notificationId);
    const CurrencyList cards = sent ? CardsIn(*sent) : CurrencyList();
    if (cards.empty()) return Refused(decltype(Resp::status)::InvalidNotification);
    Balances before;
    for (size_t i = 0; i < request.currenciesBefore.size(); ++i) {
        before.Put(request.currenciesBefore[i].currencyTemplateId, request.currenciesBefore.At(i));
    }
    constexpr bool isOfFriend = std::is_same_v<Req, ReqProcessSocialGiftCard>;
    if (isOfFriend) game.Count(StatType::RecieveGift);
    game.FollowClient([&] {
        if (isOfFriend) CountGift(cards, game.Record());
        game.Owe([cards](PlayerTO& record) {  // cards that were given bring no stars
            PlayerCurrencyService().TopUpCurrency(record.coreInfo->lessUsedCurrencies, cards);
        });
    });
    Shared<Resp> response = Make<Resp>();
    response->newlyCompletedCardSets =
        CompleteCardSets(game.isClientsRecord ? before : game.Core().lessUsedCurrencies, cards, game);
    TakeAnswered(game, request.notificationId);
    return response;
}
static constexpr auto& AcceptFriendsCard = AcceptGiftCard<ReqProcessSocialGiftCard, RespProcessSocialGiftCard>;
static constexpr auto& AcceptTribesCard =
    AcceptGiftCard<ReqProcessTribeDonateCardMessage, RespProcessTribeDonateCardMessage>;
OFFLINE_ANSWER(ProcessSocialGiftCard, AcceptFriendsCard)
OFFLINE_ANSWER(ProcessTribeDonateCardMessage, AcceptTribesCard)
