// The lucky wheel, free or gold: one of its prizes, by their weights.
#include "engine/device/Device.h"
#include "model/CurrencyHelper.h"
#include "offline/Answers.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/spin.h"
#include "schema/wheel.h"

namespace {

Shared<RespSpinWheel> AnswerSpinWheel(const ReqSpinWheel& request, OfflineGame& game) {
    const LandTemplate* land = game.config.GetLandById(game.player.coreInfo->landProgress->landNumber);
    const WheelRewardInfo* set = land ? game.config.wheelRewardMatrix.Find(land->wheelRewardSetId) : nullptr;
    std::vector<const WheelReward*> prizes;
    int total = 0;
    for (size_t i = 0; set && i < set->wheelRewards.size(); ++i) {
        const WheelReward& prize = set->wheelRewards[i];
        if (prize.isIapReward != request.isGoldSpinner) continue;
        prizes.push_back(&prize);
        total += prize.weight;
    }
    if (total <= 0) throw RequestRefused("the wheel of this land has no prizes");

    auto response = protobuf::Make<RespSpinWheel>();
    response->spinTime = game.nowMs;
    int drawn = Random::Below(total);
    while ((drawn -= prizes[static_cast<size_t>(response->spinnerPosition)]->weight) >= 0) ++response->spinnerPosition;

    protobuf::MessageList<CurrencyAmount> won;
    CurrencyAmount& coins = won.Add();
    coins.currencyTemplateId = CurrencyHelper::CurrencyTemplateId(CurrencyType::Standard);
    coins.amount = prizes[static_cast<size_t>(response->spinnerPosition)]->currencyAmount;
    game.Owe(won);
    return response;
}
OFFLINE_ANSWER(SpinWheel, AnswerSpinWheel)

}  // namespace
