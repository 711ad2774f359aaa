#include "offline/Logins.h"

#include "config/ByLand.h"
#include "engine/core/Milliseconds.h"
#include "model/DailyPacks.h"
#include "model/Days.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "offline/Draws.h"
#include "offline/TribeDays.h"
#include "schema/currency_types.h"
#include "schema/daily.h"
#include "schema/land_progress.h"
#include "schema/rewards.h"

namespace {

constexpr int kDaysInWeek = 7;

void Give(const DailyRewardPack* pack, OfflineGame& game) {
    if (!pack) return;
    PlayerCoreTO& core = *game.player.coreInfo;
    const CurrencyList won = game.config.GetRewardKeyCurrencyAmounts(pack->rewardKeys, core.landProgress->landNumber);
    PlayerCurrencyService().TopUpCurrency(core, won);
    game.CountCoins(won);
    PlayerService::AddChests(*game.player.gameData, pack->rewardChests);
}

}  // namespace

int64_t NextLoginDay(const DailyLoginConfig& rules, int64_t nowMs) {
    const int64_t offsetMs = int64_t{1000} * rules.loginUTCTimeSecondOffset;
    return ((nowMs + offsetMs) / DayMS + 1) * DayMS - offsetMs;
}

LoginDay CountLoginDay(OfflineGame& game, int64_t lastSeenMs) {
    // Energy and spins that have grown back come before all gifts, as they only fill the balance up.
    for (const CurrencyType kind : {CurrencyType::Energy, CurrencyType::Spins}) TakeFreeOfAbsence(kind, game.Record());
    const DailyLoginConfig& rules = *game.config.root->dailyLoginConfig;
    PlayerCoreTO& core = *game.player.coreInfo;
    if (!PlayerHelper::HasPlayerUnlockedDailyRewards(core, game.config)) return {};
    const bool isNew = game.nowMs >= core.nextLoginTime;
    const bool isFirstWeek = core.loginDays + (isNew ? 1 : 0) <= kDaysInWeek;
    const LoginDay today{.isNew = isNew, .isInitial = isFirstWeek && !rules.dailyLoginRewardsInitialGroups.empty()};
    if (!today.isNew) return today;

    const auto& groups = today.isInitial ? rules.dailyLoginRewardsInitialGroups : rules.dailyLoginRewardsGroups;
    if (core.loginDays == 0) {
        const DailyLoginRewardsGroup* chosen = DrawByWeight(groups);
        core.dailyLoginRewardsGroupId = chosen ? chosen->dailyLoginRewardsGroupId : 0;
    }
    // A player who has played on into a new day was there on that day, too.
    const int64_t lastDayEnd = std::max(core.nextLoginTime, NextLoginDay(rules, lastSeenMs));
    // The server's day begins in the morning in Japan and at tea time in California: who comes on each day there may
    // miss one here, but is not away for two.
    const bool wasAway = game.nowMs - lastSeenMs >= 2 * DayMS;
    const bool hasMissedADay = wasAway && game.nowMs >= lastDayEnd + DayMS;
    core.loginContinuousDays = hasMissedADay ? 1 : core.loginContinuousDays + 1;
    ++core.loginDays;
    core.nextLoginTime = NextLoginDay(rules, game.nowMs);

    const DailyPacks packs = DailyPacks::Of(core, rules, today.isInitial);
    Give(packs.OfDay(DailyPacks::DayOfWeek(core)), game);
    Give(DailyPacks::Find(packs.gifts, core.loginDays), game);
    return today;
}

CurrencyList GiveForAbsence(OfflineGame& game, int64_t sinceMs) {
    const CurrencyList gifts = TakeGiftsOfLastWishTree(game);
    if (sinceMs == 0 || game.nowMs - sinceMs <= game.config.root->minsOfflineBeforeGettingReward * MinuteMS)
        return gifts;
    const OfflineRewards* best =
        ByLand(game.LandNumber(), [&](int32_t land) { return game.config.offlineRewards.Find(land); });
    if (!best) return gifts;
    PlayerCurrencyService().TopUpCurrency(*game.player.coreInfo, best->rewards);
    game.CountCoins(best->rewards);
    return PlayerCurrencyService::CombineCurrencyLists(best->rewards, gifts);
}
