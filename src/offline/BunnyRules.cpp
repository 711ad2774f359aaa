// The bunnies' burrows: which prizes a game has, and whether a round is won.
#include "engine/device/Random.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "offline/Answers.h"
#include "offline/Draws.h"
#include "schema/currency.h"
#include "schema/event_games.h"
#include "schema/event_requests.h"
#include "schema/progress.h"

namespace {

const EasterBunnyMetaGameTemplate* BunnyEvent(const protobuf::Str& id, const OfflineGame& game) {
    return dynamic_cast<const EasterBunnyMetaGameTemplate*>(game.config.GetMetaGameById(id));
}
MetaGameProgress* ProgressOf(const protobuf::Str& id, PlayerTO& player) {
    return player.coreInfo->metaGameProgress.Find(id);
}

}  // namespace

static Shared<RespStartEasterBunnyMeta> AnswerBunnyStart(const ReqStartEasterBunnyMeta& request, OfflineGame& game) {
    auto response = protobuf::Make<RespStartEasterBunnyMeta>();
    const EasterBunnyMetaGameTemplate* event = BunnyEvent(request.metaGameId, game);
    if (!event) {
        response->status = StartEasterBunnyMetaStatus::MetaGameNotAvailable;
        return response;
    }
    const MetaGameProgress* last = ProgressOf(request.metaGameId, game.player);
    if (last && last->lastClaimedLevel >= 0 && last->additionalProgressInfo.Contains("InitialData") &&
        last->lastClaimedLevel == static_cast<int32_t>(last->roundsProgress.size())) {  // a lost one may be given up
        response->status = StartEasterBunnyMetaStatus::GameAlreadyInProgress;
        return response;
    }
    protobuf::MessageList<CurrencyAmount> price;
    price.Add(request.useAlternativeCurrency
                  ? event->alternativeCurrencyToPlay->Clone()
                  : protobuf::Make<CurrencyAmount>(event->associatedCurrency, event->requiredCurrencyAmountPerPlay));
    if (!game.TakePrice(price)) {
        response->status = StartEasterBunnyMetaStatus::NotEnoughCurrency;
        return response;
    }
    MetaGameProgress& progress = response->metaGameProgress.Ensure();
    progress.id = event->id;
    auto rounds = protobuf::Make<AdditionalMetaProgressInfo>();
    rounds->id = "InitialData";
    for (const MetaGameRandomReward& prizes : event->rewards) {
        std::vector<int32_t> ids;
        for (const PickWeight& prize : prizes.pickWeights) ids.push_back(prize.id);
        rounds->numbers.push_back(AnyOf(ids));
    }
    progress.additionalProgressInfo.Put("InitialData", rounds);
    game.Owe([event, started = response->metaGameProgress, &config = game.config, now = game.nowMs](PlayerTO& record) {
        MetaGameService::GetMetaGameProgress(record, *event, config, now).lastClaimedLevel = 0;
        MetaGameService::UpdateMetaGameProgress(*record.coreInfo, *started);
    });
    return response;
}
OFFLINE_ANSWER(StartEasterBunnyMeta, AnswerBunnyStart)

static Shared<RespPlayEasterBunnyMeta> AnswerBunnyRound(const ReqPlayEasterBunnyMeta& request, OfflineGame& game) {
    auto response = protobuf::Make<RespPlayEasterBunnyMeta>();
    const EasterBunnyMetaGameTemplate* event = BunnyEvent(request.metaGameId, game);
    const MetaGameProgress* progress = ProgressOf(request.metaGameId, game.player);
    if (!event || !progress || progress->lastClaimedLevel < 0) {
        response->status = PlayEasterBunnyMetaStatus::NoGameInProgress;
        return response;
    }
    const auto& losses = event->percentageChanceOfLossPerRound;
    const size_t round = static_cast<size_t>(progress->lastClaimedLevel);
    const int loss = losses.empty() ? 0 : losses[std::min(round, losses.size() - 1)];
    response->isWinPick = Random::Below(100) >= loss;
    game.Owe([event, isWon = bool(response->isWinPick)](PlayerTO& record) {
        MetaGameProgress* played = ProgressOf(event->id, record);
        ++played->lastClaimedLevel;
        if (!isWon) return;
        played->roundsProgress.push_back(1);
        PlayerCurrencyService().TopUpCurrency(*record.coreInfo, event->associatedTournamentCurrency, 1);
    });
    return response;
}
OFFLINE_ANSWER(PlayEasterBunnyMeta, AnswerBunnyRound)
