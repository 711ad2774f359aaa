// The call of bingo, and what the fruit lotto and the jigsaw begin with.
#include <numeric>

#include "model/EventNotes.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "offline/Answers.h"
#include "offline/Draws.h"
#include "offline/Tournaments.h"
#include "schema/currency.h"
#include "schema/event_requests.h"
#include "schema/progress.h"
#include "schema/tournaments.h"

using protobuf::Make;

namespace {

using Market = FruitLottoTournamentMetaGameTemplate;
const Market* AsMarket(const MetaGameTemplate& event) {
    return dynamic_cast<const Market*>(&event);
}

// What the first place brings: nobody else plays on this market.
CurrencyList FirstPrize(const Market& market, const OfflineGame& game) {
    if (market.tournamentRewards.empty()) return {};
    const int32_t land = MetaGameService::GetRewardLandNumber(market.id, game.Core());
    return game.config.GetRewardKeyCurrencyAmounts(market.tournamentRewards[0].rewardKeys, land);
}

bool HasCalledBingo(const MetaGameTemplate& event, const MetaGameProgress& progress) {
    return AsMarket(event) ? progress.lastClaimedLevel == 1 : NoteOf(progress, EventNote::Progressive).boolValue;
}
void NoteCall(MetaGameProgress& progress, const MetaGameTemplate& event) {
    if (AsMarket(event)) {
        progress.lastClaimedLevel = 1;
    } else {
        NoteOf(progress, EventNote::Progressive).boolValue = true;
    }
}

CallBingoStatus StatusOf(const MetaGameTemplate* event, const OfflineGame& game) {
    const Market* market = event ? AsMarket(*event) : nullptr;
    const int32_t required = market  ? int32_t{market->currencyAmountRequiredToCallBingo}
                             : event ? MetaGame::Of(*event)->PointsOfFullCard()
                                     : 0;
    if (required < 1 || !game.IsRunning(*event)) {
        return CallBingoStatus::NoBingoGameInProgress;
    }
    const PlayerCoreTO& core = game.Core();
    const MetaGameProgress* progress = core.metaGameProgress.Find(event->id);
    const bool hasOpenNumbers =
        progress && std::ranges::any_of(progress->roundsProgress, [](int32_t number) { return number > 0; });
    const bool isOfBalls = &event->GetClass() == &BingoTournamentVersion2MetaGameTemplate::Info;
    const int64_t points = AmountOf(core, MetaGame::Of(*event)->GetAssociatedCurrencyID());
    if (points < required || (isOfBalls && (!progress || hasOpenNumbers))) {
        return CallBingoStatus::NotEnoughCurrency;
    }
    return progress && HasCalledBingo(*event, *progress) ? CallBingoStatus::AlreadyCalledBingo
                                                         : CallBingoStatus::NoError;
}

}  // namespace

static Shared<RespCallBingo> AnswerBingo(const ReqCallBingo& request, OfflineGame& game) {
    const MetaGameTemplate* event = game.config.GetMetaGameById(request.bingoMetaGameId);
    const CallBingoStatus status = StatusOf(event, game);
    if (status != CallBingoStatus::NoError) return Refused(status);
    auto response = Make<RespCallBingo>();
    if (const Market* market = AsMarket(*event)) {
        response->position = 1;
        response->rewards = FirstPrize(*market, game);
    } else {
        response->position = TakePlaceInBingo(game, *event);
        response->rewards = PrizesForPlace(game, *event, response->position);
        // The last merge may have brought more than the card takes.
        const protobuf::Str points(MetaGame::Of(*event)->GetAssociatedCurrencyID());
        const int64_t ahead = PointsOfBingoPlace(*event, response->position) - AmountOf(game.Core(), points);
        response->rewards.Add(Make<CurrencyAmount>(points, std::max<int64_t>(ahead, 1)));
    }
    game.CountCoins(response->rewards);
    game.Owe([event, won = response->rewards](const RecordNow& record) {
        MetaGameProgress& progress =
            MetaGameService::GetMetaGameProgress(record.player, *event, record.config, record.nowMs);
        if (HasCalledBingo(*event, progress)) return;  // the event's end has paid it
        NoteCall(progress, *event);
        PlayerCurrencyService().TopUpCurrency(*record.player.coreInfo, won);
    });
    return response;
}
OFFLINE_ANSWER(CallBingo, AnswerBingo)

// Which picture a jigsaw uncovers, and its pieces in the order in which they come.
static void DrawPicture(const JigsawLottoTournamentMetaGameTemplate& jigsaw, AdditionalMetaProgressInfo& drawn) {
    drawn.longValue = Random::Below(std::max(static_cast<int>(jigsaw.jigsawImages.size()), 1));
    std::vector<int32_t> pieces(static_cast<size_t>(std::max(jigsaw.width * jigsaw.height, 0)));
    std::iota(pieces.begin(), pieces.end(), 1);
    Shuffle(pieces);
    drawn.numbers.assign(pieces.begin(), pieces.end());
}

// Five columns of numbers, each from its own fifteen; the middle is free.
static void DrawBingoCard(protobuf::List<int32_t>& card) {
    constexpr int kColumns = 5, kNumbers = 15;
    std::vector<std::vector<int32_t>> left(kColumns);
    for (int column = 0; column < kColumns; ++column) {
        for (int i = 1; i <= kNumbers; ++i) left[column].push_back(column * kNumbers + i);
    }
    for (int place = 0; place < kColumns * kColumns; ++place) {
        const int32_t drawn = TakeAny(left[place % kColumns]);
        card.push_back(place == kColumns * kColumns / 2 ? -1 : drawn);
    }
}
// Each ball that the player has found strikes one of the numbers.
static void StrikeNumbers(protobuf::List<int32_t>& card, int64_t balls) {
    std::vector<size_t> open;
    for (size_t i = 0; i < card.size(); ++i) {
        if (card[i] > 0) open.push_back(i);
        if (card[i] == 0) --balls;
    }
    for (; balls > 0 && !open.empty(); --balls) card[TakeAny(open)] = 0;
}

// Owes only what was drawn, not the whole progress: the player may claim some of the event's prizes before the answer
// has come.
static void OweDrawn(OfflineGame& game, const MetaGameProgress& answered) {
    game.Owe([drawn = answered.Clone()](const RecordNow& record) {
        PlayerCoreTO& core = *record.player.coreInfo;
        const MetaGameProgress* known = core.metaGameProgress.Find(drawn->id);
        if (known && known->startTime == drawn->startTime) return MetaGameService::TakeDrawnProgress(core, *drawn);
        core.metaGameProgress.Put(drawn->id, drawn->Clone());
    });
}

// A picture once drawn stays until the event begins anew.
static Shared<RespGetMetaProgress> AnswerMetaProgress(const ReqGetMetaProgress& request, OfflineGame& game) {
    Shared<RespGetMetaProgress> response = Make<RespGetMetaProgress>();
    const MetaGameTemplate* event = game.config.GetMetaGameById(request.metaGameId);
    if (!event) return response;
    const int64_t start = MetaGameService::GetStartTime(game.player, game.config, *event, game.nowMs);
    const MetaGameProgress* known = game.Core().metaGameProgress.Find(request.metaGameId);
    response->progress = known ? known->Clone() : Make<MetaGameProgress>();
    MetaGameProgress& progress = *response->progress;
    progress.id = event->id;
    const auto* jigsaw = dynamic_cast<const JigsawLottoTournamentMetaGameTemplate*>(event);
    if (jigsaw && !(known && known->startTime >= start && !NoteOf(*known, EventNote::InitialData).numbers.empty())) {
        progress.startTime = start;
        if (known && known->startTime < start) progress.roundsProgress.clear();  // stages of the last run
        DrawPicture(*jigsaw, NoteOf(progress, EventNote::InitialData));
        OweDrawn(game, progress);
    }
    if (const auto* bingo = dynamic_cast<const BingoTournamentVersion2MetaGameTemplate*>(event)) {
        if (progress.roundsProgress.empty()) DrawBingoCard(progress.roundsProgress);
        StrikeNumbers(progress.roundsProgress, AmountOf(game.Core(), bingo->associatedCurrency));
        OweDrawn(game, progress);
    }
    return response;
}
OFFLINE_ANSWER(GetMetaProgress, AnswerMetaProgress)
