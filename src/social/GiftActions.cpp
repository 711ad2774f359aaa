#include "social/GiftActions.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "config/GameConfig.h"
#include "game/cards/ReceivedCards.h"
#include "model/Days.h"
#include "model/MetaGameService.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/BackEndServiceCommand.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/social.h"
#include "schema/social_audits.h"
#include "schema/social_requests.h"

namespace {

const SocialGiftNotificationTO* Find(const GlobalContext& context, const std::string& notificationId) {
    for (const SocialGiftNotificationData& gift : context.friendsService->SocialGiftNotifications()) {
        if (gift.id == notificationId) return gift.socialGiftNotification.get();
    }
    return nullptr;
}

SocialGiftDailyInfo& Today(GlobalContext& context, CurrencyType kind) {
    context.friendsService->UpdateSocialGiftDailyInfo();
    return GiftsToday(*context.player, kind);
}

const SpecialLandMetaGameTemplate* PumpkinLand(const GlobalContext& context) {  // null: it is closed
    const auto lands = MetaGameService::GetInProgressMetaGamesOfType<SpecialLandMetaGameTemplate>(
        *context.player, context.Config(), context.serverTime->NowMs());
    const auto found = std::ranges::find_if(lands, [](const SpecialLandMetaGameTemplate* land) {
        return land->associatedCurrency == std::string_view(CurrencyId(CurrencyType::Pumpkin));
    });
    return found == lands.end() ? nullptr : *found;
}

const char* ReportedKind(CurrencyType kind) {
    if (kind == CurrencyType::Cards) return "card";
    return kind == CurrencyType::Pumpkin ? "pumpkin" : "energy";
}

// Takes the gift off the list and counts it for today.
void Finish(GlobalContext& context, const std::string& notificationId, const CurrencyList& gift, CurrencyType kind) {
    CountGift(gift, PlayersRecord(context));
    context.friendsService->RemoveSocialGiftNotification(notificationId);
    context.analyticsHelper->LogSocialGift("receive", ReportedKind(kind));
}

}  // namespace

CurrencyType GiftActions::KindOf(const SocialGiftNotificationTO& gift) {
    if (gift.isCard) return CurrencyType::Cards;
    return AmountOf(gift.gift, CurrencyType::Pumpkin) > 0 ? CurrencyType::Pumpkin : CurrencyType::Energy;
}

const SocialGiftConfigItem& GiftActions::Settings(const GlobalContext& context, CurrencyType kind) {
    const SocialGiftConfig& gifts = *context.Config().root->socialGiftConfig;
    if (kind == CurrencyType::Cards) return *gifts.giftCard;
    return kind == CurrencyType::Pumpkin ? *gifts.giftPumpkin : *gifts.giftEnergy;
}

bool GiftActions::ArePumpkinsGiven(const GlobalContext& context) {
    return PumpkinLand(context) != nullptr;
}
bool GiftActions::ArePumpkinsNeeded(const GlobalContext& context) {
    const SpecialLandMetaGameTemplate* land = PumpkinLand(context);
    return land && !MetaGame::Of(*land)->IsComplete(*context.player);
}

GiftActions::Day GiftActions::Sent(GlobalContext& context, CurrencyType kind) {
    return {Today(context, kind).amountSendToday, Settings(context, kind).maxSendPerDay};
}
GiftActions::Day GiftActions::Claimed(GlobalContext& context, CurrencyType kind) {
    return {Today(context, kind).amountReceiveToday, Settings(context, kind).maxReceivePerDay};
}

int32_t GiftActions::LeftToClaim(GlobalContext& context, CurrencyType kind) {
    if (kind == CurrencyType::Pumpkin && !ArePumpkinsNeeded(context)) return 0;
    const Day today = Claimed(context, kind);
    return today.most > 0 ? std::max(0, today.most - today.done) : std::numeric_limits<int32_t>::max();
}

bool GiftActions::CanSendToUser(const GlobalContext& context, std::string_view playerId, CurrencyType kind) {
    const SocialGiftSendInfo* latest = context.Player().social->socialGiftSendInfo.Find(playerId);
    if (!latest) return true;
    const int64_t until =
        kind == CurrencyType::Pumpkin ? latest->lastGiftPumpkinResetTime : latest->lastGiftEnergyResetTime;
    return until < EndOfDay(context.serverTime->NowMs());
}

bool GiftActions::SendGift(GlobalContext& context, const std::string& playerId, CurrencyType kind) {
    if (Sent(context, kind).IsOver() || !CanSendToUser(context, playerId, kind)) return false;
    const auto change = std::make_shared<SendSocialGiftToFriendAuditChange>();
    change->audit.playerId = playerId;
    change->audit.currenciesGift = ListOf(kind, 1);
    AuditedCurrencies(context.player->coreInfo->currencies).Tell(change->audit);  // it costs nothing
    Enact(context, change);
    context.analyticsHelper->LogSocialGift("send", ReportedKind(kind));
    return true;
}

CurrencyList GiftActions::ClaimGift(GlobalContext& context, const std::string& notificationId) {
    const SocialGiftNotificationTO* waiting = Find(context, notificationId);
    if (!waiting || waiting->isCard) return {};
    const CurrencyType kind = KindOf(*waiting);
    if (LeftToClaim(context, kind) < 1) return {};
    const CurrencyList gift = waiting->gift;
    PlayerCoreTO& core = *context.player->coreInfo;
    const AuditedCurrencies currencies(core.currencies);
    context.playerCurrencyService->TopUpCurrency(core, gift);
    Finish(context, notificationId, gift, kind);
    const auto change = std::make_shared<ProcessSocialGiftAuditChange>();
    change->audit.notificationId = notificationId;
    currencies.Tell(change->audit);
    context.gameRpcService->QueueAuditChange(change);
    return gift;
}

CurrencyList GiftActions::ClaimCards(GlobalContext& context, const std::string& notificationId, Action onRefused) {
    const SocialGiftNotificationTO* waiting = Find(context, notificationId);
    if (!waiting || !waiting->isCard || Claimed(context, CurrencyType::Cards).IsOver()) return {};
    const CurrencyList cards = waiting->gift;
    const SocialGiftNotificationData gift{notificationId, waiting->Clone()};
    Finish(context, notificationId, cards, CurrencyType::Cards);
    const auto refused = [&context, gift, onRefused](const std::string& status) {
        if (status == ReceivedCards::kNotHandled) {  // the gift waits again
            int32_t& claimed = Today(context, CurrencyType::Cards).amountReceiveToday;
            claimed = std::max(0, claimed - 1);
            context.friendsService->CacheNewNotification(gift);
        }
        onRefused();
    };
    const auto completed = [&context](const CardActions::CompletedSets& sets) {
        ReceivedCards::ShowCompleted(context, sets);
    };
    ReceivedCards::Accept(context, std::make_shared<ProcessSocialGiftCardCommand>(), notificationId, cards,
                          "SocialGift", {&context, completed}, {&context, refused});
    return cards;
}
