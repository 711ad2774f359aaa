// What the red packets hold: drawn when a game begins, in the order in which they will be opened. The first one is
// never empty.
#include "model/MetaGameService.h"
#include "model/PacketProgress.h"
#include "offline/Answers.h"
#include "offline/Draws.h"
#include "schema/currency.h"
#include "schema/event_games.h"
#include "schema/event_requests.h"
#include "schema/progress.h"

using protobuf::Make;

static Shared<RespStartPickShufflePacketMetaGame> AnswerPackets(const ReqStartPickShufflePacketMetaGame& request,
                                                                OfflineGame& game) {
    using Status = StartPickShufflePacketMetaGameStatus;
    Shared<RespStartPickShufflePacketMetaGame> response = Make<RespStartPickShufflePacketMetaGame>();
    const auto* event =
        dynamic_cast<const PickShufflePacketMetaGameTemplate*>(game.config.GetMetaGameById(request.metaGameId));
    if (!event || !MetaGameService::IsInProgress(game.player, game.config, *event, game.nowMs)) {
        response->status = Status::MetaGameNotAvailable;
        return response;
    }
    Shared<MetaGameProgress> progress =
        MetaGameService::GetMetaGameProgress(game.player, *event, game.config, game.nowMs).Clone();
    if (progress->lastClaimedLevel >= 0 && PacketProgress::Draws(*progress)) {
        response->status = Status::GameStillInProgress;
        return response;
    }
    protobuf::MessageList<CurrencyAmount> price;
    price.Add(request.useAlternativeCurrency ? event->alternativeCurrencyToPlay->Clone()
                                             : Make<CurrencyAmount>(event->associatedCurrency, int64_t{1}));
    if (!game.TakePrice(price)) {
        response->status = Status::NotEnoughCurrency;
        return response;
    }
    progress->lastClaimedLevel = 0;
    progress->roundsProgress.clear();
    Shared<AdditionalMetaProgressInfo> draws = Make<AdditionalMetaProgressInfo>();
    draws->id = "InitialData";
    protobuf::MessageList<PickWeight> prizes;
    for (const PickWeight& pick : event->pickWeights) {
        if (!pick.isLosingPick) prizes.Add(pick.Clone());
    }
    for (int32_t i = 0; i < event->amountOfPacket; ++i) {
        const PickWeight* drawn = i == 0 ? DrawByWeight(prizes) : DrawByWeight(event->pickWeights);
        if (drawn) draws->numbers.push_back(drawn->id);
    }
    progress->additionalProgressInfo.Put(draws->id, draws);
    game.Owe([progress](PlayerTO& record) { record.coreInfo->metaGameProgress.Put(progress->id, progress->Clone()); });
    response->metaGameProgress = progress;
    return response;
}
OFFLINE_ANSWER(StartPickShufflePacketMetaGame, AnswerPackets)
