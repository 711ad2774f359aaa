// Bundles for game currencies, coupons, and the reward for linking the social network.
#include "model/EventPurchases.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "offline/Answers.h"
#include "schema/control.h"
#include "schema/land_progress.h"
#include "schema/shop.h"
#include "schema/shop_requests.h"

using protobuf::Make;

// Which step of the ladder the player has reached only the client knows here.
static Shared<RespPurchaseInGameLadderBundle> AnswerLadderBundle(const ReqPurchaseInGameLadderBundle& request,
                                                                 OfflineGame& game) {
    const PlayerCoreTO& core = *std::as_const(game.player).coreInfo;
    const InGameCurrencyBundleProduct* bundle = game.config.GetInGameCurrencyBundleById(request.bundleId);
    if (!bundle) throw RequestRefused("there is no bundle " + request.bundleId.str());
    Shared<RespPurchaseInGameLadderBundle> response = Make<RespPurchaseInGameLadderBundle>();
    if (!PlayerCurrencyService().HasEnoughCurrency(core, bundle->cost)) {
        response->status = PurchaseInGameLadderBundleStatus::CurrenciesOutOfSync;
        return response;
    }
    game.Owe(
        [cost = bundle->cost](PlayerTO& record) { PlayerCurrencyService().ConsumeCurrencies(*record.coreInfo, cost); });
    const BundleProductMatrix* content = game.config.GetBundleProductMatrix(bundle->id, core.landProgress->landNumber);
    if (content) game.Owe(content->currencies);
    game.Owe(
        [&config = game.config, content, ladder = request.ladderMetaGameId.str(), now = game.nowMs](PlayerTO& record) {
            RecordEventPurchase(record, config, {}, ladder, now);
            for (size_t i = 0; content && i < content->gachaIds.size(); ++i) {
                PlayerService::AddChests(*record.gameData, content->gachaIds[i]);
            }
        });
    return response;
}
OFFLINE_ANSWER(PurchaseInGameLadderBundle, AnswerLadderBundle)

namespace {
struct LinkReward {
    bool given = false;  // the record tells it only once the answer has arrived
};
}  // namespace

static Shared<RespClaimFacebookReward> AnswerFacebookReward(const ReqClaimFacebookReward&, OfflineGame& game) {
    Shared<RespClaimFacebookReward> response = Make<RespClaimFacebookReward>();
    const PlayerTO& player = game.player;
    bool& given = game.memory.Of<LinkReward>().given;
    response->success = !given && !player.stats->fbClaimed && !player.coreInfo->linkedFacebookId.empty();
    if (!response->success) return response;
    given = true;
    response->rewards = game.config.root->newPlayerConfig->rewardForFacebookLogin;
    game.Owe(response->rewards);
    game.Owe([](PlayerTO& record) { record.stats.Ensure().fbClaimed = true; });
    return response;
}
OFFLINE_ANSWER(ClaimFacebookReward, AnswerFacebookReward)

// Nobody gives out coupons for the offline game.
static Shared<RespClaimCoupon> AnswerCoupon(const ReqClaimCoupon&, OfflineGame&) {
    Shared<RespClaimCoupon> response = Make<RespClaimCoupon>();
    response->status = ClaimCouponStatus::InvalidCoupon;
    return response;
}
OFFLINE_ANSWER(ClaimCoupon, AnswerCoupon)
