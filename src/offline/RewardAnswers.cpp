// Bundles for game currencies, coupons, and the reward for linking the social network.
#include <ranges>

#include "model/EventPurchases.h"
#include "model/MetaGameService.h"
#include "model/PlayerService.h"
#include "offline/Answers.h"
#include "schema/control.h"
#include "schema/land_progress.h"
#include "schema/shop.h"
#include "schema/shop_requests.h"

using protobuf::Make;

// A step of the ladder can be bought once those below it are.
static PurchaseInGameLadderBundleStatus StatusOf(const ReqPurchaseInGameLadderBundle& request,
                                                 const InGameCurrencyBundleProduct& bundle, OfflineGame& game) {
    using Status = PurchaseInGameLadderBundleStatus;
    const auto* ladder = game.FindEvent<LadderMetaGameTemplate>(request.ladderMetaGameId);
    if (!ladder || !game.IsRunning(*ladder)) return Status::MetaGameEnded;
    const auto isMeant = [&](const LadderStage& stage) { return !stage.inAppPurchase && stage.bundleId == bundle.id; };
    const auto reached = static_cast<size_t>(MetaGameService::CalculateCurrentStageIndex(*ladder, game.player));
    if (reached >= ladder->stages.size() || !isMeant(ladder->stages[reached])) {
        const bool isAbove = std::ranges::any_of(ladder->stages | std::views::drop(reached), isMeant);
        return isAbove ? Status::NotReachedStage : Status::CompletedStage;
    }
    return game.TakePrice(bundle.cost) ? Status::NoError : Status::CurrenciesOutOfSync;
}

static Shared<RespPurchaseInGameLadderBundle> AnswerLadderBundle(const ReqPurchaseInGameLadderBundle& request,
                                                                 OfflineGame& game) {
    const InGameCurrencyBundleProduct* bundle = game.config.GetInGameCurrencyBundleById(request.bundleId);
    if (!bundle) throw RequestRefused("there is no bundle " + request.bundleId);
    const PurchaseInGameLadderBundleStatus status = StatusOf(request, *bundle, game);
    if (status != PurchaseInGameLadderBundleStatus::NoError) return Refused(status);
    const BundleProductMatrix* content = game.config.GetBundleProductMatrix(bundle->id, game.LandNumber());
    if (content) game.Owe(content->currencies);
    game.Owe([content, ladder = request.ladderMetaGameId](const RecordNow& record) {
        RecordEventPurchase(record.player, record.config, {}, ladder, record.nowMs);
        if (content) PlayerService::AddChests(*record.player.gameData, content->gachaIds);
    });
    return Make<RespPurchaseInGameLadderBundle>();
}
OFFLINE_ANSWER(PurchaseInGameLadderBundle, AnswerLadderBundle)

static Shared<RespClaimFacebookReward> AnswerFacebookReward(const ReqClaimFacebookReward&, OfflineGame& game) {
    Shared<RespClaimFacebookReward> response = Make<RespClaimFacebookReward>();
    bool& isClaimed = game.player.stats.Ensure().fbClaimed;
    response->success = !isClaimed && !game.Core().linkedFacebookId.empty();
    if (!response->success) return response;
    isClaimed = true;
    response->rewards = game.config.root->newPlayerConfig->rewardForFacebookLogin;
    game.Owe(response->rewards);
    return response;
}
OFFLINE_ANSWER(ClaimFacebookReward, AnswerFacebookReward)

// Nobody gives out coupons for the offline game.
static Shared<RespClaimCoupon> AnswerCoupon(const ReqClaimCoupon&, OfflineGame&) {
    return Refused(ClaimCouponStatus::InvalidCoupon);
}
OFFLINE_ANSWER(ClaimCoupon, AnswerCoupon)
