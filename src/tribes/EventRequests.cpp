#include "tribes/EventRequests.h"

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/core/Milliseconds.h"
#include "model/Days.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "model/TribeHelp.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/event_games.h"
#include "schema/tournaments.h"
#include "tribes/base/ChatCache.h"

namespace {

template <class T>
const T* Running(const GlobalContext& context) {
    return MetaGameService::GetFirstInProgressMetaGameOfType<T>(*context.player, context.Config(),
                                                                context.serverTime->NowMs());
}
// Null: the player has yet to begin it.
template <class T>
const T* Begun(const GlobalContext& context) {
    const T* event = Running<T>(context);
    const MetaGameProgress* progress = event ? context.Player().coreInfo->metaGameProgress.Find(event->id) : nullptr;
    return progress && progress->lastClaimedLevel != -1 ? event : nullptr;
}
// True: a column that is not full yet needs more of this fruit.
bool IsMissing(const CurrencyTemplate& fruit, const FruitLottoTournamentMetaGameTemplate& event,
               const PlayerCoreTO& core) {
    const int64_t owned = AmountOf(core.currencies, fruit.id);
    return std::ranges::any_of(event.columnRewards,
                               [&](const MetaGameReward& column) { return AmountOf(column.cost, fruit.id) > owned; });
}

class Offers {
public:
    explicit Offers(GlobalContext& context) : context(context) {}

    void Add(const MetaGameTemplate* event, TribeChatType type, std::string_view title, std::string_view subtitle) {
        if (!event || MetaGame::Of(*event)->IsComplete(*context.player)) return;  // more of it would bring nothing
        TribeChatTO request;
        request.tribeChatType = type;
        if (type == TribeChatType::MetaRequest) request.helpMetaId = event->id;
        const TribeHelp help = TribeHelpFor(request, context.Config());
        const int64_t nowMs = context.serverTime->NowMs();
        const int64_t leftMs = MetaGameService::GetEndTime(*context.player, context.Config(), *event, nowMs) - nowMs;
        std::vector<const CurrencyTemplate*> items = ItemsToAskFor(help, context.Config());
        if (const auto* market = dynamic_cast<const FruitLottoTournamentMetaGameTemplate*>(event)) {
            std::erase_if(items, [&](auto* fruit) { return !IsMissing(*fruit, *market, *context.player->coreInfo); });
        }
        if (items.empty()) return;
        const std::string eventId = request.helpMetaId.str();
        const CardRequests::Day today{context.chatCache->RequestsToday(type, eventId), help.perDay, EndOfDay(nowMs),
                                      std::min(help.lifetimeHours, (leftMs + HourMS - 1) / HourMS)};
        all.push_back({type, eventId, std::string(title), std::string(subtitle), help.wanted, today, items});
    }
    std::vector<EventRequests::Offer> all;

private:
    GlobalContext& context;
};

}  // namespace

std::vector<EventRequests::Offer> EventRequests::OnOffer(GlobalContext& context) {
    BeginDayWhenDue(PlayersRecord(context));
    Offers offers(context);
    offers.Add(Running<FruitLottoTournamentMetaGameTemplate>(context), TribeChatType::LottoRequest,
               "Tribe_Chat_RequestFruitLottoTab", "Tribe_Chat_RequestLotto_Subtitle");
    offers.Add(Begun<PlatformMetaGameTemplate>(context), TribeChatType::ChristmasRequest,
               "Tribe_Chat_RequestChristmas_Tab", "Tribe_Chat_RequestChristmas_Subtitle");
    offers.Add(Begun<JigsawLottoTournamentMetaGameTemplate>(context), TribeChatType::JigsawRequest,
               "Tribe_Chat_RequestJigsaw_Tab", "Tribe_Chat_RequestJigsaw_Subtitle");
    for (const MetaGameTemplate* event :
         MetaGameService::GetAllInProgressMetaGames(*context.player, context.Config(), context.serverTime->NowMs())) {
        const auto& help = event->tribeHelpForMetaGameConfig;
        if (help) offers.Add(event, TribeChatType::MetaRequest, help->helpTitleTextId, help->helpObjectNameId);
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
    if (flag) {
        *flag = true;
    } else {
        seen.RemoveMetaGameRequestNotification(offer.eventId);
    }
}
