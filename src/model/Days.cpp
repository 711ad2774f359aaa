#include "model/Days.h"

#include "codec/Codec.h"
#include "engine/core/DateUtils.h"
#include "engine/core/Milliseconds.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "model/TribeHelper.h"
#include "schema/ads.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "schema/currency_types.h"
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
    PlayerDailyDataTO& day = gameData.dailyData.Ensure();
    const int64_t days = (nowMs - day.lastResetTime) / DayMS;
    if (days < 1) return;
    day.lastResetTime += days * DayMS;
    day.standardCurrencyEarnedToday = 0;
    PlayerAdvertPoolInfoTO& pool = gameData.adsInfo.Ensure();
    pool.adsInPool.clear();
    pool.currentAdPoolIndex = 0;
    pool.standardCurrencySpentOnAdsToday = 0;
}

void BeginMarket(PlayerCoreTO& core, const GameConfig& config, int64_t nowMs) {
    if (core.tribeMarketResetTime > nowMs) return;
    core.tribeMarketPurchaseInfos.Clear();
    core.tribeMarketResetTime = DateUtils::DateTimeToUnixMs(DateUtils::UnixMsToDateTime(nowMs).StartOfDay()) +
                                DateUtils::DaysToMillis(config.root->tribeMarketConfig->tribeMarketResetPeriodDays);
}

void BeginWishTree(PlayerTO& player, const GameConfig& config, int64_t nowMs) {
    PlayerTribeInfo& membership = *player.coreInfo->playerTribeInfo;
    TribeTO* tribe = player.tribeInfos.Find(membership.tribeId);
    const int64_t lengthMs = DateUtils::DaysToMillis(config.root->tribeConfig->tribeWishTreeConfig->lengthInDays);
    if (!tribe || lengthMs <= 0) return;
    TribeWishTreeTO& tree = tribe->tribeWishTreeTO.Ensure();
    const bool isOver = EndOfWishTree(*tribe, config) <= nowMs;
    if (isOver) {
        if (tree.startTime != 0) WishTreeOver()(player);
        tree.progressivePoints = 0;
        // The start must not depend on who looks first: the game, the server and all in the tribe must agree on the
        // tree's end.
        tree.startTime = tree.startTime == 0 ? nowMs : nowMs - (nowMs - tree.startTime) % lengthMs;
        for (TribeWishTreeRewardInfo& reached : tree.regularRewardInfos) reached.reachedTime = 0;
        for (TribeWishTreeRewardInfo& reached : tree.additionalRewardInfos) reached.reachedTime = 0;
        for (TribeMemberTO& member : tribe->tribeMembers) member.wishTreePoints = 0;
    }
    WishTreeProgress& progress = membership.wishTreeProgress.Ensure();
    if (!isOver && progress.startTime >= tree.startTime && progress.startTime != 0) return;
    progress.startTime = isOver ? tree.startTime : nowMs;  // later claims belong to this tree
    progress.regularRewardClaimedLevels.clear();
    progress.additionalRewardClaimedLevels.clear();
}

// Resets what members have gained today, unless the server does so itself: then it does not say since when it counts.
void BeginTribesDay(PlayerTO& player, int64_t nowMs) {
    TribeTO* tribe = player.tribeInfos.Find(player.coreInfo->playerTribeInfo->tribeId);
    TribeMemberTO* own = tribe ? tribe->tribeMembers.Find(player.playerId) : nullptr;
    if (!own || own->lastDailyResetTime == 0) return;
    if (EndOfDay(own->lastDailyResetTime) != EndOfDay(nowMs)) {
        for (TribeMemberTO& member : tribe->tribeMembers) member.xpToday = 0;
    }
    BeginCounts(*own, nowMs);
}

// The tribes' tournament. Its end includes the pause after it.
void BeginSeason(PlayerTO& player, const GameConfig& config, int64_t nowMs) {
    const TribeTournamentConfig& seasons = *config.root->tribeConfig->tribeTournamentConfig;
    TribeTO* tribe = player.tribeInfos.Find(player.coreInfo->playerTribeInfo->tribeId);
    if (!tribe || !seasons.enable || std::as_const(*tribe).tribeBasicInfo->xpTournamentEndTime > nowMs) return;
    TribeBasicInfo& head = tribe->tribeBasicInfo.Ensure();
    head.xpTournament = 0;
    head.xpTournamentEndTime = TribeHelper::GetTribeXPTournamentEndTime(seasons, nowMs);
}

}  // namespace

Event<const PlayerTO&>& WishTreeOver() {
    static Event<const PlayerTO&> over;
    return over;
}
int64_t EndOfWishTree(const TribeTO& tribe, const GameConfig& config) {
    return tribe.tribeWishTreeTO->startTime +
           DateUtils::DaysToMillis(config.root->tribeConfig->tribeWishTreeConfig->lengthInDays);
}

void BeginCounts(TribeMemberTO& own, int64_t nowMs) {
    const int64_t endOfDay = EndOfDay(nowMs);
    if (EndOfDay(own.lastDailyResetTime) != endOfDay) own.xpToday = 0;
    own.lastDailyResetTime = endOfDay;
    constexpr int64_t kWeekMs = 7 * DayMS;
    const int64_t lastStart = std::max(own.lastWeeklyResetTime, own.joinTime);
    const int64_t weekStart = lastStart - lastStart % DayMS;  // what counts for today counts for the week, too
    if (nowMs - weekStart < kWeekMs) return;
    own.xpWeek = 0;
    own.lastWeeklyResetTime = nowMs - (nowMs - weekStart) % kWeekMs;  // the same, whoever looks first
}

int64_t EndOfDay(int64_t nowMs) {
    return DateUtils::DateTimeToUnixMs(DateUtils::UnixMsToDateTime(nowMs).StartOfDay()) + DayMS - 1000;
}

void BeginDayWhenDue(const RecordNow& record) {
    PlayerTO& player = record.player;
    const int64_t nowMs = record.nowMs;
    BeginAdverts(player.gameData.Ensure(), nowMs);
    BeginMarket(*player.coreInfo, record.config, nowMs);
    PlayerTribeInfo& membership = player.coreInfo->playerTribeInfo.Ensure();
    if (!player.tribeInfos.Contains(membership.tribeId)) membership.LeaveTribe();  // the tribe has ended meanwhile
    Begin({membership.amountJoinToday, membership.lastResetTimeJoin}, nowMs);
    BeginWishTree(player, record.config, nowMs);
    BeginSeason(player, record.config, nowMs);
    BeginTribesDay(player, nowMs);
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
// A player who has never asked in an event has no counter for it.
int32_t RequestedFromTribe(PlayerTO& player, TribeChatType kind, const protobuf::Str& eventId, int64_t nowMs) {
    const auto& ofEvents = player.coreInfo->playerTribeInfo.Ensure().metaTribeHelpProgresses;
    const bool isNew = kind == TribeChatType::MetaRequest && !ofEvents.Contains(eventId);
    return isNew ? 0 : RequestsToTribe(player, kind, eventId, nowMs).done;
}
SocialGiftDailyInfo& GiftsToday(PlayerTO& player, CurrencyType kind) {
    return player.social.Ensure().socialGiftDailyInfo.Ensure(protobuf::NameOf(kind),
                                                             &SocialGiftDailyInfo::currencyTypeName);
}
void CountMarketPurchase(PlayerCoreTO& core, const protobuf::Str& id, int32_t amount) {
    core.tribeMarketPurchaseInfos.Ensure(id, &InGamePurchaseInfo::inGameProductId).amount += amount;
}

// ---- What comes by itself

namespace {
struct Free {
    int64_t& lastTaken;
    int32_t minutes = 0, amount = 0;
    int64_t most = 0;
};
Free FreeOf(CurrencyType energyOrSpins, const RecordNow& record) {
    PlayerGameDataTO& gameData = *record.player.gameData;
    if (energyOrSpins == CurrencyType::Spins) {
        const Shared<FreeSlotSpinConfig>& spins = record.config.root->freeSlotSpinConfig;
        return {gameData.lastClaimedFreeSlotSpins, spins->minutesBetweenFreeSpinsRewarded,
                spins->freeSpinsRewardedPerPeriod, spins->maxFreeSlotSpins};
    }
    const Shared<FreeEnergiesConfig>& energy = record.config.root->freeEnergiesConfig;
    return {gameData.lastClaimedFreeEnergies, energy->minutesBetweenFreeEnergiesRewarded,
            energy->freeEnergiesRewardedPerPeriod, energy->maxFreeEnergies};
}
}  // namespace

// No spins gather before the slot machine is open: until then the player has those of the beginning.
bool IsFreeDue(CurrencyType energyOrSpins, const RecordNow& record) {
    if (energyOrSpins == CurrencyType::Spins &&
        !PlayerHelper::IsSlotMachineUnlocked(*record.player.coreInfo, record.config)) {
        return false;
    }
    const Free free = FreeOf(energyOrSpins, record);
    return free.minutes > 0 && record.nowMs - free.lastTaken >= DateUtils::MinutesToMillis(free.minutes);
}
int64_t TakeFree(CurrencyType energyOrSpins, const RecordNow& record) {
    const Free free = FreeOf(energyOrSpins, record);
    const PlayerCurrencyService balances;
    PlayerCoreTO& core = *record.player.coreInfo;
    const int64_t missing = free.most - balances.GetTotalAvailableCurrencyAmount(core, energyOrSpins);
    const int64_t award = PlayerService::FreeAward(record.nowMs - free.lastTaken, free.minutes, free.amount, missing);
    balances.TopUpCurrency(core, energyOrSpins, award);
    free.lastTaken = record.nowMs;
    return award;
}
int64_t TakeFreeIfDue(CurrencyType energyOrSpins, const RecordNow& record) {
    return IsFreeDue(energyOrSpins, record) ? TakeFree(energyOrSpins, record) : 0;
}
void TakeFreeOfAbsence(CurrencyType energyOrSpins, const RecordNow& record) {
    if (!IsFreeDue(energyOrSpins, record)) return;
    const Free free = FreeOf(energyOrSpins, record);
    const int64_t begun = (record.nowMs - free.lastTaken) % DateUtils::MinutesToMillis(free.minutes);
    TakeFree(energyOrSpins, record);
    free.lastTaken -= begun;
}
