// The lucky wheel, free or gold: one of its prizes, all equally likely.
#include "engine/device/Random.h"
#include "model/PlayerCurrencyService.h"
#include "model/Turns.h"
#include "offline/Answers.h"
#include "schema/currency_types.h"
#include "schema/lands.h"
#include "schema/model_types.h"
#include "schema/spin.h"
#include "schema/wheel.h"

namespace {

Shared<RespSpinWheel> AnswerSpinWheel(const ReqSpinWheel& request, OfflineGame& game) {
    const LandTemplate* land = game.config.GetLandById(game.LandNumber());
    const WheelRewardInfo* set = land ? game.config.wheelRewardMatrix.Find(land->wheelRewardSetId) : nullptr;
    std::vector<const WheelReward*> prizes;
    for (size_t i = 0; set && i < set->wheelRewards.size(); ++i) {
        const WheelReward& prize = set->wheelRewards[i];
        if (prize.isIapReward != request.isGoldSpinner) continue;
        prizes.push_back(&prize);
    }
    if (prizes.empty()) throw RequestRefused("the wheel of this land has no prizes");
    const char* const ticket = request.isGoldSpinner ? "LuckySpinGoldTicket" : "LuckySpinFreeTicket";
    if (!game.TakePrice(ListOf(ticket, 1))) throw RequestRefused("no ticket is left");

    auto response = protobuf::Make<RespSpinWheel>();
    response->spinTime = game.nowMs;
    response->spinnerPosition = Random::Below(static_cast<int>(prizes.size()));

    game.Owe(ListOf(CurrencyType::Standard, prizes[response->spinnerPosition]->currencyAmount));
    game.Owe([isGold = bool(request.isGoldSpinner), now = game.nowMs](PlayerTO& record) {
        NoteWheelTurn(record, isGold, now);
    });
    game.Count(StatType::SpinWheel);
    return response;
}
OFFLINE_ANSWER(SpinWheel, AnswerSpinWheel)

}  // namespace
