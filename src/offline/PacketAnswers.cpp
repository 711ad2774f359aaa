// What the red packets hold: drawn when a game begins, in the order in which they will be opened. The first one is
// never empty.
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/events/PacketProgress.h"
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
    const auto* event = game.FindEvent<PickShufflePacketMetaGameTemplate>(request.metaGameId);
    if (!event || !game.IsRunning(*event)) {
        return Refused(Status::MetaGameNotAvailable);
    }
    Shared<MetaGameProgress> progress = game.ProgressOf(*event).Clone();
    if (PacketProgress::IsRunning(*progress)) {
        return Refused(Status::GameStillInProgress);
    }
    const CurrencyList price = request.useAlternativeCurrency ? ListOf(*event->alternativeCurrencyToPlay)
                                                              : ListOf(event->associatedCurrency, 1);
    if (!game.TakePrice(price)) return Refused(Status::NotEnoughCurrency);
    progress->lastClaimedLevel = 0;
    progress->roundsProgress.clear();
    auto& draws = NoteOf(*progress, EventNote::InitialData).numbers;
    draws.clear();
    protobuf::MessageList<PickWeight> prizes;
    for (const PickWeight& pick : event->pickWeights) {
        if (!pick.isLosingPick) prizes.Add(pick.Clone());
    }
    for (int32_t i = 0; i < event->amountOfPacket; ++i) {
        const PickWeight* drawn = i == 0 ? DrawByWeight(prizes) : DrawByWeight(event->pickWeights);
        if (drawn) draws.push_back(drawn->id);
    }
    game.Owe(*progress);
    auto response = Make<RespStartPickShufflePacketMetaGame>();
    response->metaGameProgress = progress;
    return response;
}
OFFLINE_ANSWER(StartPickShufflePacketMetaGame, AnswerPackets)
