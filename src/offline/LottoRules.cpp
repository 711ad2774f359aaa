// The call of bingo, and what the fruit lotto and the jigsaw begin with.
#include <numeric>

#include "engine/device/Random.h"
#include "model/BingoCard.h"
#include "model/EventNotes.h"
#include "model/MetaGameService.h"
#include "offline/Answers.h"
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

// Nobody else goes to this market: the first place.
protobuf::MessageList<CurrencyAmount> FirstPrize(const Market& market, const OfflineGame& game) {
    if (market.tournamentRewards.empty()) return {};
    const int32_t land = MetaGameService::GetRewardLandNumber(market.id, *std::as_const(game.player).coreInfo);
    return game.config.GetRewardKeyCurrencyAmounts(market.tournamentRewards[0].rewardKeys, land);
}

// Where the client keeps it, too.
const char* const kCalled = "Progressive";
bool HasCalledBingo(const MetaGameTemplate& event, const MetaGameProgress& progress) {
    const AdditionalMetaProgressInfo* called = progress.additionalProgressInfo.Find(kCalled);
    return AsMarket(event) ? progress.lastClaimedLevel == 1 : called && called->boolValue;
}
void NoteCall(MetaGameProgress& progress, const MetaGameTemplate& event) {
    AsMarket(event) ? progress.lastClaimedLevel = 1 : NoteOf(progress, kCalled).boolValue = true;
}

CallBingoStatus StatusOf(const MetaGameTemplate* event, const OfflineGame& game) {
    const Market* market = event ? AsMarket(*event) : nullptr;
    const int32_t required = market  ? int32_t{market->currencyAmountRequiredToCallBingo}
                             : event ? PointsOfFullCard(*event)
                                     : 0;
    if (required < 1 || !MetaGameService::IsInProgress(game.player, game.config, *event, game.nowMs)) {
        return CallBingoStatus::NoBingoGameInProgress;
    }
    const PlayerCoreTO& core = *std::as_const(game.player).coreInfo;
    const CurrencyAmount* points = core.currencies.Find(MetaGame::Of(*event)->GetAssociatedCurrencyID());
    const MetaGameProgress* progress = core.metaGameProgress.Find(event->id);
    const bool hasOpenNumbers =
        progress && std::ranges::any_of(progress->roundsProgress, [](int32_t number) { return number > 0; });
    const bool isOfBalls = &event->GetClass() == &BingoTournamentVersion2MetaGameTemplate::Info;
    if (!points || points->amount < required || (isOfBalls && (!progress || hasOpenNumbers))) {
        return CallBingoStatus::NotEnoughCurrency;
    }
    return progress && HasCalledBingo(*event, *progress) ? CallBingoStatus::AlreadyCalledBingo
                                                         : CallBingoStatus::NoError;
}

}  // namespace

static Shared<RespCallBingo> AnswerBingo(const ReqCallBingo& request, OfflineGame& game) {
    Shared<RespCallBingo> response = Make<RespCallBingo>();
    const MetaGameTemplate* event = game.config.GetMetaGameById(request.bingoMetaGameId);
    response->status = StatusOf(event, game);
    if (response->status != CallBingoStatus::NoError) return response;
    if (const Market* market = AsMarket(*event)) {
        response->position = 1;
        response->rewards = FirstPrize(*market, game);
    } else {
        response->position = TakePlaceInBingo(game, *event);
        response->rewards = PrizesForPlace(game, *event, response->position);
        const auto behaviour = MetaGame::Of(*event);
        const int64_t last = behaviour->AsTournament()->EntriesPerLeaderboard();
        response->rewards.Add(Make<CurrencyAmount>(behaviour->GetAssociatedCurrencyID(),
                                                   std::max<int64_t>(last + 1 - response->position, 1)));  // ahead
    }
    game.Owe(response->rewards);
    game.Owe([event, &config = game.config, now = game.nowMs](PlayerTO& record) {
        NoteCall(MetaGameService::GetMetaGameProgress(record, *event, config, now), *event);
    });
    return response;
}
OFFLINE_ANSWER(CallBingo, AnswerBingo)

// Which picture a jigsaw uncovers, and its pieces in the order in which they come.
static Shared<AdditionalMetaProgressInfo> DrawPicture(const JigsawLottoTournamentMetaGameTemplate& jigsaw) {
    Shared<AdditionalMetaProgressInfo> drawn = Make<AdditionalMetaProgressInfo>();
    drawn->id = "InitialData";
    drawn->longValue = Random::Below(std::max(static_cast<int>(jigsaw.jigsawImages.size()), 1));
    std::vector<int32_t> pieces(static_cast<size_t>(std::max(jigsaw.width * jigsaw.height, 0)));
    std::iota(pieces.begin(), pieces.end(), 1);
    for (size_t left = pieces.size(); left > 1; --left) {
        std::swap(pieces[left - 1], pieces[static_cast<size_t>(Random::Below(static_cast<int>(left)))]);
    }
    for (const int32_t piece : pieces) drawn->numbers.push_back(piece);
    return drawn;
}

// Five columns of numbers, each from its own fifteen; the middle is free.
static void DrawBingoCard(protobuf::List<int32_t>& card) {
    constexpr int kColumns = 5, kNumbers = 15;
    std::vector<std::vector<int32_t>> left(kColumns);
    for (int column = 0; column < kColumns; ++column) {
        for (int i = 1; i <= kNumbers; ++i) left[static_cast<size_t>(column)].push_back(column * kNumbers + i);
    }
    for (int place = 0; place < kColumns * kColumns; ++place) {
        std::vector<int32_t>& numbers = left[static_cast<size_t>(place % kColumns)];
        const auto drawn = numbers.begin() + Random::Below(static_cast<int>(numbers.size()));
        card.push_back(place == kColumns * kColumns / 2 ? -1 : *drawn);
        numbers.erase(drawn);
    }
}
// Each ball that the player has found strikes one of them.
static void StrikeNumbers(protobuf::List<int32_t>& card, int64_t balls) {
    std::vector<size_t> open;
    for (size_t i = 0; i < card.size(); ++i) {
        if (card[i] > 0) open.push_back(i);
        if (card[i] == 0) --balls;
    }
    for (; balls > 0 && !open.empty(); --balls) {
        const auto struck = open.begin() + Random::Below(static_cast<int>(open.size()));
        card[*struck] = 0;
        open.erase(struck);
    }
}

// A picture once drawn stays until the event begins anew.
static Shared<RespGetMetaProgress> AnswerMetaProgress(const ReqGetMetaProgress& request, OfflineGame& game) {
    Shared<RespGetMetaProgress> response = Make<RespGetMetaProgress>();
    const MetaGameTemplate* event = game.config.GetMetaGameById(request.metaGameId);
    if (!event) return response;
    const int64_t start = MetaGameService::GetStartTime(game.player, game.config, *event, game.nowMs);
    const MetaGameProgress* known = std::as_const(game.player).coreInfo->metaGameProgress.Find(request.metaGameId);
    response->progress = known ? known->Clone() : Make<MetaGameProgress>();
    MetaGameProgress& progress = *response->progress;
    progress.id = event->id;
    const auto* jigsaw = dynamic_cast<const JigsawLottoTournamentMetaGameTemplate*>(event);
    if (jigsaw && !(known && known->startTime >= start && known->additionalProgressInfo.Contains("InitialData"))) {
        progress.startTime = start;
        if (known && known->startTime < start) progress.roundsProgress.clear();  // stages of the last run
        progress.additionalProgressInfo.Put("InitialData", DrawPicture(*jigsaw));
        game.Owe([drawn = progress.Clone()](PlayerTO& record) {
            record.coreInfo->metaGameProgress.Put(drawn->id, drawn->Clone());
        });
    }
    if (const auto* bingo = dynamic_cast<const BingoTournamentVersion2MetaGameTemplate*>(event)) {
        const CurrencyAmount* balls = std::as_const(game.player).coreInfo->currencies.Find(bingo->associatedCurrency);
        if (progress.roundsProgress.empty()) DrawBingoCard(progress.roundsProgress);
        StrikeNumbers(progress.roundsProgress, balls ? balls->amount : 0);
        game.Owe([drawn = progress.Clone()](PlayerTO& record) {
            record.coreInfo->metaGameProgress.Put(drawn->id, drawn->Clone());
        });
    }
    return response;
}
OFFLINE_ANSWER(GetMetaProgress, AnswerMetaProgress)
