// Follows the links that lead into the game, once a player has logged in: coupons, and where players come from.
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "schema/shop_requests.h"

class GlobalContext;
struct DeferredLink;

class DeepLinks final : public Tracked, public RoutineOwner {
public:
    explicit DeepLinks(GlobalContext& context);  // hears of those that come from now on

    Routine FollowLaunchLink();  // once; ends when the player has read what became of it
    void ShowCouponRewards();    // once the main screen is open

private:
    void onDeepLinkActivated(const std::string& link);
    Routine FollowInGame(std::string link);
    void FacebookDeepLinkCallback(const DeferredLink& link);
    Routine DeeplinkHandle(std::string deeplink);
    Routine ClaimCouponTask(std::string couponId);

    GlobalContext& globalContext;
    Shared<RespClaimCoupon> claimCouponResponse;  // with rewards that are credited and were not shown yet
};
