#include "events/bingo/Bingo.h"

#include <numeric>
#include <random>

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "events/bingo/BingoBallsDialog.h"
#include "events/bingo/BingoGameBoardDialog.h"
#include "model/AuditedCurrencies.h"
#include "model/Enact.h"
#include "net/AuditChange.h"
#include "schema/event_audits.h"
#include "schema/progress.h"
#include "ui/RootUI.h"

META_GAME(Bingo)
META_GAME(BingoWithBalls)

// Who has no point yet reads how to get one.
template <class Dialog, class Event>
static void OpenBoard(GlobalContext& context, const Event& event, const MetaGameOpening& opening) {
    const bool hasPoints =
        context.playerCurrencyService->HasEnoughCurrency(*context.player->coreInfo, event.associatedCurrency, 1);
    if (opening.openingOnLaunch || !hasPoints) return ShowTournamentPopup(context, event, opening);
    context.rootUI->Open<Dialog>(event, opening.onClosed);
}

// ---- With pictures

void Bingo::ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const {
    OpenBoard<BingoGameBoardDialog>(context, event, opening);
}
// Who is on a leaderboard keeps the points as long as it runs.
bool Bingo::CanResetCurrency(const PlayerTO& player) const {
    const TournamentInfo* known = player.social->tournamentInfo.Find(event.id);
    return !known || known->leaderboard.empty();
}

namespace {

class Dealer {  // a seed deals the same card each time, whatever `Random` draws elsewhere
public:
    explicit Dealer(uint64_t seed) : generator(seed) {}
    size_t Below(size_t end) { return end > 0 ? static_cast<size_t>(generator() % end) : 0; }
    void Shuffle(std::vector<size_t>& cards) {
        for (size_t left = cards.size(); left > 1; --left) std::swap(cards[left - 1], cards[Below(left)]);
    }

private:
    std::mt19937_64 generator;
};

}  // namespace

Bingo::Card Bingo::LayOut(size_t numSlots, uint64_t seed) const {
    Dealer dealer(seed);
    Card card;
    card.slots.resize(numSlots);
    std::vector<size_t> order(numSlots);
    std::iota(order.begin(), order.end(), size_t{0});
    dealer.Shuffle(order);
    const size_t required = static_cast<size_t>(std::max(event.currencyAmountRequiredToCallBingo, 0));
    order.resize(std::min({numSlots, static_cast<size_t>(event.tokenSprites.size()), required}));
    std::ranges::sort(order);
    int32_t picture = 0;
    for (const size_t slot : order) card.slots[slot] = {picture++, 1};

    const size_t pictures = std::max(order.size(), size_t{1});
    const int32_t most = std::max(static_cast<int32_t>((required + pictures - 1) / pictures), event.maxOfEachToken);
    std::vector<size_t> candidates = order;
    for (size_t left = required - order.size(); left > 0 && !candidates.empty(); --left) {
        const size_t chosen = dealer.Below(candidates.size());
        if (++card.slots[candidates[chosen]].marks < most) continue;
        candidates.erase(candidates.begin() + static_cast<std::ptrdiff_t>(chosen));
    }
    for (const size_t slot : order) {
        card.markOrder.insert(card.markOrder.end(), static_cast<size_t>(card.slots[slot].marks), slot);
    }
    dealer.Shuffle(card.markOrder);
    return card;
}

// ---- With balls

static constexpr int32_t kPlaces = 25;

void BingoWithBalls::ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const {
    OpenBoard<BingoV2GameBoardDialog>(context, event, opening);
}

// The places of each row and column that is full.
static std::vector<std::vector<size_t>> FullLines(const protobuf::List<int32_t>& card) {
    constexpr size_t kColumns = BingoWithBalls::NumOfColums;
    std::vector<std::vector<size_t>> rows(card.size() / kColumns), columns(rows.empty() ? 0 : kColumns);
    for (size_t place = 0; place < rows.size() * kColumns; ++place) {
        rows[place / kColumns].push_back(place);
        columns[place % kColumns].push_back(place);
    }
    rows.insert(rows.end(), columns.begin(), columns.end());
    std::erase_if(rows, [&](const auto& line) {
        return std::ranges::any_of(line, [&](size_t place) { return card[place] > 0; });
    });
    return rows;
}
std::vector<bool> BingoWithBalls::GetBooleanListOfBingoBallsInCompleteLines(const MetaGameProgress& progress) {
    std::vector<bool> inLine(progress.roundsProgress.size());
    for (const auto& line : FullLines(progress.roundsProgress)) {
        for (const size_t place : line) inLine[place] = true;
    }
    return inLine;
}
int32_t BingoWithBalls::GetNumberOfCompletedLinesInBingoGame(const MetaGameProgress& progress) {
    return static_cast<int32_t>(FullLines(progress.roundsProgress).size());
}
int32_t BingoWithBalls::NumStruck(const MetaGameProgress& progress) {
    return static_cast<int32_t>(std::ranges::count(progress.roundsProgress, 0));
}

CurrencyList BingoWithBalls::ClaimLines(GlobalContext& context) const {
    PlayerCoreTO& core = *context.player->coreInfo;
    const GameConfig& config = context.Config();
    const int64_t now = context.serverTime->NowMs();
    const MetaGameProgress& progress = MetaGameService::GetMetaGameProgress(*context.player, event, config, now);
    const int32_t lines = GetNumberOfCompletedLinesInBingoGame(progress);
    const int32_t land = MetaGameService::GetRewardLandNumber(event.id, core);
    const AuditedCurrencies currencies(core.currencies);
    const auto change = std::make_shared<ClaimMetaGameRewardsAuditChange>();
    CurrencyList won;
    for (int32_t line = progress.lastClaimedLevel + 1; line <= lines; ++line) {
        const MetaGameReward* next = event.rewards.Find(line);
        if (!next) break;
        won = PlayerCurrencyService::CombineCurrencyLists(won,
                                                          config.GetRewardKeyCurrencyAmounts(next->rewardkeys, land));
        change->audit.rewardLevelsToClaim.push_back(line);
    }
    if (change->audit.rewardLevelsToClaim.empty()) return {};
    context.playerCurrencyService->TopUpCurrency(core, won);
    change->audit.metaGameId = event.id;
    Enact(context, change, currencies);
    context.analyticsHelper->LogGainCurrency("MetaGame", won, event.id);
    return won;
}

// Game and server each work it out, so the start of the run decides which numbers are struck.
EventPrizes BingoWithBalls::TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                                           const GameConfig& config) const {
    auto& card = progress.roundsProgress;
    if (card.empty()) {  // never looked at
        for (int32_t place = 0; place < kPlaces; ++place) card.push_back(place == kPlaces / 2 ? -1 : place + 1);
    }
    std::vector<size_t> open(card.size());
    std::iota(open.begin(), open.end(), size_t{0});
    std::erase_if(open, [&](size_t place) { return card[place] <= 0; });
    Dealer(static_cast<uint64_t>(progress.startTime)).Shuffle(open);
    for (int64_t left = AmountOf(core.currencies, event.associatedCurrency) - NumStruck(progress);
         left > 0 && !open.empty(); --left) {
        card[open.back()] = 0;
        open.pop_back();
    }
    EventPrizes prizes;
    const int32_t land = MetaGameService::GetRewardLandNumber(event.id, core);
    for (const int32_t lines = GetNumberOfCompletedLinesInBingoGame(progress); progress.lastClaimedLevel < lines;) {
        const MetaGameReward* next = event.rewards.Find(++progress.lastClaimedLevel);
        if (next) prizes.Add({config.GetRewardKeyCurrencyAmounts(next->rewardkeys, land)});
    }
    return prizes;
}
