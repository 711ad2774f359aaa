#include "tribes/EventRequests.h"

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/core/Contains.h"
#include "engine/core/Milliseconds.h"
#include "model/Days.h"
#include "model/Enact.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/event_games.h"
#include "schema/tournaments.h"
#include "schema/tribes.h"
#include "tribes/ChatCache.h"

namespace {

template <class T>
const T* Running(const GlobalContext& context) {
    return MetaGameService::GetFirstInProgressMetaGameOfType<T>(*context.player, context.Config(),
                                                                context.serverTime->NowMs());
}
template <class T>
bool HasBegun(const GlobalContext& context) {
    const T* event = Running<T>(context);
    const PlayerCoreTO& core = *context.Player().coreInfo;
    const MetaGameProgress* progress = event ? core.metaGameProgress.Find(event->id) : nullptr;
    return progress && progress->lastClaimedLevel != -1;
}
// Some column that is not full yet asks for more of it.
bool IsMissing(const CurrencyTemplate& fruit, const FruitLottoTournamentMetaGameTemplate& event,
               const PlayerCoreTO& core) {
    const int64_t owned = AmountOf(core.currencies, fruit.id);
    return std::ranges::any_of(event.columnRewards,
                               [&](const MetaGameReward& column) { return AmountOf(column.cost, fruit.id) > owned; });
}

class Offers {
public:
    explicit Offers(GlobalContext& context) : context(context) {}

    template <class Types>
    void Add(const MetaGameTemplate& event, EventRequests::Offer offer, const Types& types, CurrencyRarity rarest,
             const std::function<bool(const CurrencyTemplate&)>& isUseful = {}) {
        if (MetaGame::Of(event)->IsComplete(*context.player)) return;  // more of it would bring nothing
        const int64_t nowMs = context.serverTime->NowMs();
        const int64_t leftMs = MetaGameService::GetEndTime(*context.player, context.Config(), event, nowMs) - nowMs;
        int64_t& lifetimeHours = offer.today.lifetimeHours;  // a request ends with its event
        lifetimeHours = std::min(lifetimeHours, (leftMs + HourMS - 1) / HourMS);
        offer.today.done = context.chatCache->RequestsToday(offer.type, offer.eventId);
        offer.today.resetTimeMs = EndOfDay(nowMs);
        for (const CurrencyTemplate& currency : context.Config().currencies) {
            const bool isWanted = Contains(types, currency.currencyType) && (!isUseful || isUseful(currency));
            if (isWanted && currency.rarity <= rarest) offer.items.push_back(&currency);
        }
        if (!offer.items.empty()) all.push_back(std::move(offer));
    }
    std::vector<EventRequests::Offer> all;

private:
    GlobalContext& context;
};

}  // namespace

std::vector<EventRequests::Offer> EventRequests::OnOffer(GlobalContext& context) {
    const TribeChatConfig& rules = *context.Config().root->tribeConfig->tribeChatConfig;
    BeginDayWhenDue(PlayersRecord(context));
    Offers offers(context);
    if (const auto* market = Running<FruitLottoTournamentMetaGameTemplate>(context)) {
        offers.Add(
            *market,
            {.type = TribeChatType::LottoRequest,
             .titleKey = "Tribe_Chat_RequestFruitLottoTab",
             .subtitleKey = "Tribe_Chat_RequestLotto_Subtitle",
             .amount = rules.lottoAmountPerRequest,
             .today = {.most = rules.maxLottoRequestPerDay, .lifetimeHours = rules.lottoRequestMessageLifetimeHours}},
            rules.lottoRequestCurrencyTypes, rules.maxLottoRarityCanRequest,
            [&](const CurrencyTemplate& fruit) { return IsMissing(fruit, *market, *context.Player().coreInfo); });
    }
    if (HasBegun<PlatformMetaGameTemplate>(context)) {
        offers.Add(*Running<PlatformMetaGameTemplate>(context),
                   {.type = TribeChatType::ChristmasRequest,
                    .titleKey = "Tribe_Chat_RequestChristmas_Tab",
                    .subtitleKey = "Tribe_Chat_RequestChristmas_Subtitle",
                    .amount = rules.christmasAmountPerRequest,
                    .today = {.most = rules.maxChristmasRequestPerDay,
                              .lifetimeHours = rules.christmasRequestMessageLifetimeHours}},
                   rules.christmasRequestCurrencyTypes, rules.maxChristmasRarityCanRequest);
    }
    if (HasBegun<JigsawLottoTournamentMetaGameTemplate>(context)) {
        offers.Add(
            *Running<JigsawLottoTournamentMetaGameTemplate>(context),
            {.type = TribeChatType::JigsawRequest,
             .titleKey = "Tribe_Chat_RequestJigsaw_Tab",
             .subtitleKey = "Tribe_Chat_RequestJigsaw_Subtitle",
             .amount = rules.jigsawAmountPerRequest,
             .today = {.most = rules.maxJigsawRequestPerDay, .lifetimeHours = rules.jigsawRequestMessageLifetimeHours}},
            rules.jigsawRequestCurrencyTypes, rules.maxJigsawRarityCanRequest);
    }
    for (const MetaGameTemplate* event :
         MetaGameService::GetAllInProgressMetaGames(*context.player, context.Config(), context.serverTime->NowMs())) {
        if (!event->tribeHelpForMetaGameConfig) continue;
        const TribeHelpForMetaGameConfig& help = *event->tribeHelpForMetaGameConfig;
        offers.Add(
            *event,
            {.type = TribeChatType::MetaRequest,
             .eventId = event->id.str(),
             .titleKey = help.helpTitleTextId.str(),
             .subtitleKey = help.helpObjectNameId.str(),
             .amount = help.metaAmountPerRequest,
             .today = {.most = help.maxMetaRequestPerDay, .lifetimeHours = help.metaRequestMessageLifetimeHours}},
            help.metaRequestCurrencyTypes, help.maxMetaRarityCanRequest);
    }
    return std::move(offers.all);
}

bool EventRequests::IsOnOffer(GlobalContext& context, const Offer& offer) {
    return std::ranges::any_of(
        OnOffer(context), [&](const Offer& now) { return now.type == offer.type && now.eventId == offer.eventId; });
}

// Null: events with rules of their own are remembered by their ids.
static bool* SeenFlag(PlayerService& seen, TribeChatType type) {
    return type == TribeChatType::LottoRequest       ? &seen.hasSeenFruitLottoAskNotif
           : type == TribeChatType::ChristmasRequest ? &seen.hasSeenChristmasAskNotif
           : type == TribeChatType::JigsawRequest    ? &seen.hasSeenJigsawAskNotif
                                                     : nullptr;
}
bool EventRequests::IsNew(const GlobalContext& context, const Offer& offer) {
    PlayerService& seen = *context.playerService;
    const bool* flag = SeenFlag(seen, offer.type);
    return !offer.today.IsOver() && (flag ? !*flag : seen.MetaGameRequestNotificationPresent(offer.eventId));
}
bool EventRequests::HasNew(GlobalContext& context) {
    return std::ranges::any_of(OnOffer(context), [&](const Offer& offer) { return IsNew(context, offer); });
}
void EventRequests::MarkSeen(GlobalContext& context, const Offer& offer) {
    PlayerService& seen = *context.playerService;
    bool* flag = SeenFlag(seen, offer.type);
    flag ? void(*flag = true) : seen.RemoveMetaGameRequestNotification(offer.eventId);
}
