#include "start/DeepLinks.h"

#include "analytics/DeepLinkHelper.h"
#include "app/GameLogger.h"
#include "app/GameReloader.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/device/System.h"
#include "net/AskServer.h"
#include "schema/request_types.h"
#include "schema/shop_requests.h"
#include "services/OutsideServices.h"
#include "start/LoginGifts.h"
#include "ui/ConfirmationPopup.h"
#include "ui/RootUI.h"

static constexpr const char* kFollowsCoupon = "DeeplinkHandle Deeplink handle coupon ";
static void LogDeeplink() {
    GameLogger::Debug("LogDeeplink Static deeplink");
}

DeepLinks::DeepLinks(GlobalContext& context) : globalContext(context) {
    System::OnLink().Add<&DeepLinks::onDeepLinkActivated>(this);
    context.outsideServices->socialNetwork->FetchDeferredLink(
        Callback<DeferredLink>::To<&DeepLinks::FacebookDeepLinkCallback>(this));
}

void DeepLinks::onDeepLinkActivated(const std::string& link) {
    GameLogger::Debug("onDeepLinkActivated: " + link);
    StartRoutine(FollowInGame(link));
}
// Waits for the game: the link may bring back a player who must log in again first, and until then no server hears of
// it.
Routine DeepLinks::FollowInGame(std::string link) {
    const auto isInGame = [this] {
        return globalContext.rootUI->GetMainDialog() && !globalContext.gameReloader->IsAsking();
    };
    co_await NextFrame{};  // by then a player who was away for long is asked to log in
    co_await Until(std::ref(isInGame));
    co_await DeeplinkHandle(link);
}

Routine DeepLinks::FollowLaunchLink() {
    const std::string link = System::LaunchLink();
    if (!link.empty()) co_await DeeplinkHandle(link);
    System::SetLaunchLink({});  // not before: a login that ends here may have told no server of it
}

Routine DeepLinks::DeeplinkHandle(std::string deeplink) {
    GameLogger::Debug("DeeplinkHandle " + deeplink);
    switch (DeepLinkHelper::GetActionFromDeepLink(deeplink)) {
        case DeeplinkActionType::Card:  // no screen shows it
            globalContext.LogOnLoggly("Deeplink", globalContext.player->playerId +
                                                      " open deeplink of card request: CardSetID " +
                                                      DeepLinkHelper::GetCardSetIdFromDeepLink(deeplink) +
                                                      " and CardId " + DeepLinkHelper::GetCardIdFromDeepLink(deeplink));
            LogDeeplink();
            break;
        case DeeplinkActionType::Ua:
            globalContext.outsideServices->userProfiles->Set(
                {{"uasource_direct", DeepLinkHelper::GetUaSourceFromDeepLink(deeplink)}});
            break;
        default:
            GameLogger::Debug(kFollowsCoupon + deeplink);
            co_await ClaimCouponTask(DeepLinkHelper::GetCouponIdFromDeepLink(deeplink));
    }
}

// A link that was followed before the game was installed only tells where the player comes from.
void DeepLinks::FacebookDeepLinkCallback(const DeferredLink& link) {
    GameLogger::Debug("Receive FacebookDeepLinkCallback: " + link.targetUrl);
    if (link.targetUrl.empty()) return;
    globalContext.LogOnLoggly("FB_DeferredAppLink", "FacebookDeepLinkCallback invoked test: Url: " + link.url +
                                                        " and TargetUrl: " + link.targetUrl +
                                                        " and Ref: " + link.referrer);
    if (DeepLinkHelper::GetActionFromDeepLink(link.targetUrl) != DeeplinkActionType::Ua) {
        return GameLogger::Debug(kFollowsCoupon + link.targetUrl);
    }
    globalContext.outsideServices->userProfiles->Set(
        {{"uasource", DeepLinkHelper::GetUaSourceFromDeepLink(link.targetUrl)}});
}

// ---- Coupons

Routine DeepLinks::ClaimCouponTask(std::string couponId) {
    GameLogger::Debug("Deeplink ClaimCoupon: $" + couponId);
    if (couponId.empty() || !globalContext.gameRpcService) co_return;
    LogDeeplink();
    const auto command = std::make_shared<ClaimCouponCommand>();
    command->request.couponId = couponId;
    const auto keep = [this](const RespClaimCoupon& response) {
        globalContext.playerCurrencyService->TopUpCurrency(*globalContext.player->coreInfo, response.couponRewards);
        claimCouponResponse = response.Clone();
        if (globalContext.rootUI->GetMainDialog()) ShowCouponRewards();
    };
    Answer<Shared<RespClaimCoupon>> answer = AskServer(globalContext, command, keep);
    const Shared<RespClaimCoupon> response = co_await answer;
    if (IsGranted(response)) co_return;
    if (!response) GameLogger::Debug("Claim Coupon Failed: " + std::to_string(command->errorCode));
    const LocalisationRepository& texts = *globalContext.localisation;
    std::string told = texts.GetTranslation("ClaimCoupon_GenericFailure");
    if (response) texts.TryGetTranslation("ClaimCoupon_" + protobuf::NameOf(response->status) + "Failure", told);
    auto* popup =
        globalContext.rootUI->OpenLasting<ConfirmationPopup>(told, texts.GetTranslation("Standard_OK"), Action());
    co_await UntilClosed(popup);
}

void DeepLinks::ShowCouponRewards() {
    const Shared<RespClaimCoupon> response = std::exchange(claimCouponResponse, {});
    if (!response) return;
    const LocalisationRepository& texts = *globalContext.localisation;
    LoginGifts::QueueCompensation(globalContext, response->couponRewards,
                                  texts.GetTranslation("Standard_Congratulations"),
                                  texts.GetTranslation("ClaimCouponRewardsPopup_Desc"));
}
