// What is in the eggs. With a lamp, when they are golden, and in the first round none of them is empty: a ticket is
// never worth a single tap.
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/RoundGame.h"
#include "offline/Answers.h"
#include "offline/Draws.h"
#include "schema/currency.h"
#include "schema/event_games.h"
#include "schema/event_requests.h"
#include "schema/progress.h"

static Shared<RespPlayPickMeta> AnswerPlayPick(const ReqPlayPickMeta& request, OfflineGame& game) {
    const auto* event = game.FindEvent<PickOrBankMetaGameTemplate>(request.metaGameId);
    if (!event) return Refused(PlayPickMetaStatus::MetaGameNotAvailable);
    const MetaGameProgress& progress = game.ProgressOf(*event);
    if (!RoundGame::IsPlaying(progress)) return Refused(PlayPickMetaStatus::NoGameInProgress);
    const int32_t factor = std::max(event->goldenRoundsFactor, 1);
    const bool isSafe =
        request.useSpecialToken || progress.roundsProgress.empty() || progress.lastClaimedLevel % factor == factor - 1;
    protobuf::MessageList<PickWeight> picks;
    for (const PickWeight& pick : event->pickWeights) {
        if (!isSafe || !pick.isLosingPick) picks.Add(pick.Clone());
    }
    if (picks.empty()) throw RequestRefused("there is nothing to pick");
    const CurrencyList lamp = request.useSpecialToken ? ListOf("PickOrBankSpecialToken", 1) : CurrencyList();
    if (!game.TakePrice(lamp)) return Refused(PlayPickMetaStatus::NotEnoughCurrency);
    auto response = protobuf::Make<RespPlayPickMeta>();
    const PickWeight& pick = *DrawByWeight(picks);
    response->pick = pick.Clone();
    const int32_t behind = request.useSpecialToken ? static_cast<int32_t>(event->pickWeights.size()) *
                                                         (std::max(event->specialTokenMultiplier, 1) - 1)
                                                   : 0;
    game.Owe(*event, [round = pick.id + behind, isLost = pick.isLosingPick](MetaGameProgress& played) {
        played.roundsProgress.push_back(round);
        played.lastClaimedLevel = isLost ? -1 : static_cast<int32_t>(played.roundsProgress.size());
    });
    if (!pick.isLosingPick) game.Owe(ListOf(event->associatedTournamentCurrency, 1));
    return response;
}
OFFLINE_ANSWER(PlayPickMeta, AnswerPlayPick)
