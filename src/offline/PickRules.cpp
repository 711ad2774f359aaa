// What is in the eggs. With a lamp, when they are golden, and in the first round none of them is empty: a ticket is
// never worth a single tap.
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "offline/Answers.h"
#include "offline/Draws.h"
#include "schema/currency.h"
#include "schema/event_games.h"
#include "schema/event_requests.h"
#include "schema/progress.h"

static Shared<RespPlayPickMeta> AnswerPick(const ReqPlayPickMeta& request, OfflineGame& game) {
    Shared<RespPlayPickMeta> response = protobuf::Make<RespPlayPickMeta>();
    const auto* event =
        dynamic_cast<const PickOrBankMetaGameTemplate*>(game.config.GetMetaGameById(request.metaGameId));
    if (!event) {
        response->status = PlayPickMetaStatus::MetaGameNotAvailable;
        return response;
    }
    const MetaGameProgress& progress =
        MetaGameService::GetMetaGameProgress(game.player, *event, game.config, game.nowMs);
    if (progress.lastClaimedLevel < 0) {
        response->status = PlayPickMetaStatus::NoGameInProgress;
        return response;
    }
    const int32_t factor = std::max(event->goldenRoundsFactor, 1);
    const bool isSafe =
        request.useSpecialToken || progress.roundsProgress.empty() || progress.lastClaimedLevel % factor == factor - 1;
    protobuf::MessageList<PickWeight> picks;
    for (const PickWeight& pick : event->pickWeights) {
        if (!isSafe || !pick.isLosingPick) picks.Add(pick.Clone());
    }
    if (picks.empty()) throw RequestRefused("there is nothing to pick");
    protobuf::MessageList<CurrencyAmount> lamp;
    if (request.useSpecialToken) lamp.Add(protobuf::Make<CurrencyAmount>("PickOrBankSpecialToken", 1));
    if (!game.TakePrice(lamp)) {
        response->status = PlayPickMetaStatus::NotEnoughCurrency;
        return response;
    }
    const PickWeight& pick = *DrawByWeight(picks);
    response->pick = pick.Clone();
    const int32_t behind = request.useSpecialToken ? static_cast<int32_t>(event->pickWeights.size()) *
                                                         (std::max(event->specialTokenMultiplier, 2) - 1)
                                                   : 0;
    game.Owe([event, round = pick.id + behind, isLost = bool(pick.isLosingPick), &config = game.config,
              now = game.nowMs](PlayerTO& record) {
        MetaGameProgress& played = MetaGameService::GetMetaGameProgress(record, *event, config, now);
        played.roundsProgress.push_back(round);
        played.lastClaimedLevel = isLost ? -1 : static_cast<int32_t>(played.roundsProgress.size());
        if (!isLost) PlayerCurrencyService().TopUpCurrency(*record.coreInfo, event->associatedTournamentCurrency, 1);
    });
    return response;
}
OFFLINE_ANSWER(PlayPickMeta, AnswerPick)
