// Rewards for watching adverts, and the day's pool of them: merges earn points, and points bring the next adverts of a
// list into the pool, which begins anew every 24 hours.
//
// How much a reward pays may depend on the land. One that pays nothing anywhere cannot be claimed.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "schema/ads.h"
#include "schema/forward/player.h"

class GlobalContext;
class ServerTime;

class VideoRewardsService {
public:
    explicit VideoRewardsService(GlobalContext& context);

    // Shows a video and pays for it. The callback always comes; false: nothing was earned.
    void OnVideoRewardClicked(const std::string& videoRewardId, Callback<bool> onComplete);
    void OnRewarded(std::string_view videoRewardId);  // an advert was seen to its end
    // What it pays to this player; null: it cannot be had.
    const CurrencyAdRewardMatrix* GetAdRewardMatrix(const PlayerTO& player, std::string_view currencyAdRewardId) const;
    // For videos outside the shop: the pause since the last one must be over.
    bool IsAdRewardAvailable(std::string_view adsWatchingProductId) const;

    // ---- The pool
    Event<> onAdPoolChanged;  // a video was watched, or its day is over; what merges bring is told by the board
    void UpdateAdPool(PlayerTO& player, int64_t newStandardCurrencyEarnedToday) const;
    int64_t GetAdPoolEndTimeMS() const;
    int64_t GetTimeUntilAdPoolEndMS(const ServerTime& serverTime) const;  // below 0: it has ended
    void ResetAdPoolAndDailyDataIfRequired(PlayerTO& player, const ServerTime& serverTime);
    // The server rolls in advance which merges earn points. Nothing happens while an answer is still awaited.
    void RefreshAdPoolSuccessesCache(Action onResponded);

private:
    void OnMerged();  // each merge of the board may earn points, as the server has rolled
    Routine AdPoolReset_Routine();

    GlobalContext& globalContext;
    int64_t toldDay = 0;  // the start of the one that listeners know of
};
