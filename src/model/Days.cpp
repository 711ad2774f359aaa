#include "model/Days.h"

#include "app/DateUtils.h"
#include "codec/Codec.h"
#include "model/MetaGameService.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "schema/friends.h"
#include "schema/tribe.h"
#include "schema/tribes.h"

namespace {

// The last second of a day still belongs to it.
bool IsOver(int64_t untilMs, int64_t nowMs) {
    return untilMs < EndOfDay(nowMs);
}
void Begin(DailyCount count, int64_t nowMs) {
    if (!IsOver(count.untilMs, nowMs)) return;
    count.done = 0;
    count.untilMs = EndOfDay(nowMs);
}

void BeginAdverts(PlayerGameDataTO& gameData, int64_t nowMs) {
    constexpr int64_t kDayMs = DateUtils::DaysToMillis(1);
    PlayerDailyDataTO& day = gameData.dailyData.Ensure();
    const int64_t days = (nowMs - day.lastResetTime) / kDayMs;
    if (days < 1) return;
    day.lastResetTime += days * kDayMs;
    day.standardCurrencyEarnedToday = 0;
    PlayerAdvertPoolInfoTO& pool = gameData.adsInfo.Ensure();
    pool.adsInPool.clear();
    pool.currentAdPoolIndex = 0;
    pool.standardCurrencySpentOnAdsToday = 0;
}

void BeginMarket(PlayerCoreTO& core, const GameConfig& config, int64_t nowMs) {
    if (core.tribeMarketResetTime >= nowMs) return;
    core.tribeMarketPurchaseInfos.Clear();
    core.tribeMarketResetTime = DateUtils::DateTimeToUnixMs(DateUtils::UnixMsToDateTime(nowMs).StartOfDay()) +
                                DateUtils::DaysToMillis(config.root->tribeMarketConfig->tribeMarketResetPeriodDays);
}

}  // namespace

int64_t EndOfDay(int64_t nowMs) {
    return DateUtils::DateTimeToUnixMs(DateUtils::UnixMsToDateTime(nowMs).StartOfDay()) + DateUtils::DaysToMillis(1) -
           1000;
}

void BeginDayWhenDue(const RecordNow& record) {
    PlayerTO& player = record.player;
    const int64_t nowMs = record.nowMs;
    BeginAdverts(player.gameData.Ensure(), nowMs);
    BeginMarket(*player.coreInfo, record.config, nowMs);
    PlayerTribeInfo& membership = player.coreInfo->playerTribeInfo.Ensure();
    Begin({membership.amountJoinToday, membership.lastResetTimeJoin}, nowMs);
    for (const TribeChatType kind : {TribeChatType::CardRequest, TribeChatType::LottoRequest,
                                     TribeChatType::ChristmasRequest, TribeChatType::JigsawRequest}) {
        Begin(RequestsToTribe(player, kind, {}, nowMs), nowMs);
    }
    for (MetaTribeHelpProgress& asked : membership.metaTribeHelpProgresses) {
        Begin({asked.amountMetaRequestToday, asked.lastResetTimeMetaRequest}, nowMs);
    }
    Begin(CardRequestsToFriends(player), nowMs);
    for (const CurrencyType kind : {CurrencyType::Energy, CurrencyType::Cards, CurrencyType::Pumpkin}) {
        SocialGiftDailyInfo& today = GiftsToday(player, kind);
        if (IsOver(today.lastResetTime, nowMs)) today.amountReceiveToday = 0;
        Begin({today.amountSendToday, today.lastResetTime}, nowMs);
    }
}

DailyCount CardRequestsToFriends(PlayerTO& player) {
    PlayerSocialDataTO& social = player.social.Ensure();
    return {social.cardAskAmountToday, social.cardAskLastResetTime};
}
DailyCount RequestsToTribe(PlayerTO& player, TribeChatType kind, const protobuf::Str& eventId, int64_t nowMs) {
    PlayerTribeInfo& own = player.coreInfo->playerTribeInfo.Ensure();
    switch (kind) {
        case TribeChatType::CardRequest:
            return {own.amountCardRequestToday, own.lastResetTimeCardRequest};
        case TribeChatType::LottoRequest:
            return {own.amountLottoRequestToday, own.lastResetTimeLottoRequest};
        case TribeChatType::ChristmasRequest:
            return {own.amountChristmasRequestToday, own.lastResetTimeChristmasRequest};
        case TribeChatType::JigsawRequest:
            return {own.amountJigsawRequestToday, own.lastResetTimeJigsawRequest};
        default: {
            MetaTribeHelpProgress& asked =
                MetaGameService::GetMetaGameTribeHelpProgress(*player.coreInfo, eventId, nowMs);
            return {asked.amountMetaRequestToday, asked.lastResetTimeMetaRequest};
        }
    }
}
SocialGiftDailyInfo& GiftsToday(PlayerTO& player, CurrencyType kind) {
    auto& counters = player.social.Ensure().socialGiftDailyInfo;
    const std::string name = protobuf::NameOf(kind);
    if (!counters.Contains(name)) {
        auto first = protobuf::Make<SocialGiftDailyInfo>();
        first->currencyTypeName = name;
        counters.Put(name, first);
    }
    return *counters.Find(name);
}
void CountMarketPurchase(PlayerCoreTO& core, const protobuf::Str& id, int32_t amount) {
    auto& purchases = core.tribeMarketPurchaseInfos;
    if (!purchases.Contains(id)) {
        auto first = protobuf::Make<InGamePurchaseInfo>();
        first->inGameProductId = id;
        purchases.Put(id, first);
    }
    purchases.Find(id)->amount += amount;
}
