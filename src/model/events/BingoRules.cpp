#include "model/events/BingoRules.h"

#include <numeric>
#include <random>

#include "config/GameConfig.h"
#include "model/PlayerCurrencyService.h"
#include "schema/progress.h"

META_GAME(BingoRules)
META_GAME(BingoWithBallsRules)

// ---- With pictures

// Players on a leaderboard keep their points as long as it runs.
bool BingoRules::CanResetCurrency(const PlayerTO& player) const {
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

BingoRules::Card BingoRules::LayOut(size_t numSlots, uint64_t seed) const {
    Dealer dealer(seed);
    Card card;
    card.slots.resize(numSlots);
    std::vector<size_t> order(numSlots);
    std::iota(order.begin(), order.end(), size_t{0});
    dealer.Shuffle(order);
    const size_t required = static_cast<size_t>(std::max(event.currencyAmountRequiredToCallBingo, 0));
    order.resize(std::min({numSlots, static_cast<size_t>(event.tokenSprites.size()), required}));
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

// The places of each row and column that is full.
static std::vector<std::vector<size_t>> FullLines(const protobuf::List<int32_t>& card) {
    constexpr size_t kColumns = BingoWithBallsRules::NumOfColums;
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
std::vector<bool> BingoWithBallsRules::GetBooleanListOfBingoBallsInCompleteLines(const MetaGameProgress& progress) {
    std::vector<bool> inLine(progress.roundsProgress.size());
    for (const auto& line : FullLines(progress.roundsProgress)) {
        for (const size_t place : line) inLine[place] = true;
    }
    return inLine;
}
int32_t BingoWithBallsRules::GetNumberOfCompletedLinesInBingoGame(const MetaGameProgress& progress) {
    return static_cast<int32_t>(FullLines(progress.roundsProgress).size());
}
int32_t BingoWithBallsRules::NumStruck(const MetaGameProgress& progress) {
    return static_cast<int32_t>(std::ranges::count(progress.roundsProgress, 0));
}

// Game and server each work it out, so the start of the run decides which numbers are struck.
EventPrizes BingoWithBallsRules::TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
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
