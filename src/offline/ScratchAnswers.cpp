// Scratch cards: which numbers win, and what lies under each field.
#include <numeric>

#include "config/ByLand.h"
#include "config/GameConfig.h"
#include "engine/core/Contains.h"
#include "model/PlayerCurrencyService.h"
#include "offline/Answers.h"
#include "offline/Draws.h"
#include "offline/NextResults.h"
#include "schema/currency_types.h"
#include "schema/event_games.h"
#include "schema/event_requests.h"
#include "schema/land_progress.h"
#include "schema/rewards.h"

namespace {

// For the land that the player has reached, or the nearest one before it.
const ScratchCardRewardMatrix* PrizesOf(const ScratchCardMetaGameTemplate& event, const OfflineGame& game) {
    if (event.potentialCards.empty()) return nullptr;
    const std::string card = event.potentialCards[0].cardRewardsId + "-";
    return ByLand(game.LandNumber(),
                  [&](int32_t land) { return game.config.scratchCardRewardMatrix.Find(card + std::to_string(land)); });
}

std::vector<int32_t> DifferentNumbers(size_t count) {
    constexpr int kHighest = 99;
    std::vector<int32_t> numbers;
    while (numbers.size() < count) {
        const int32_t number = Random::Between(1, kHighest);
        if (!Contains(numbers, number)) numbers.push_back(number);
    }
    return numbers;
}

// Most cards bring nothing or one prize; all three is rare.
int DrawMatches(OfflineGame& game) {
    if (const auto forced = TakeFirst(game.memory.Of<NextResults>().scratchCardPrizes)) return *forced;
    constexpr int kPercent[] = {45, 40, 13, 2};
    int drawn = Random::Below(100), matches = 0;
    while (drawn >= kPercent[matches]) drawn -= kPercent[matches++];
    return matches;
}

}  // namespace

static Shared<RespPlayScratchCard> AnswerScratchCard(const ReqPlayScratchCard& request, OfflineGame& game) {
    const auto* event = game.FindEvent<ScratchCardMetaGameTemplate>(request.scratchCardMetaGameId);
    const ScratchCardRewardMatrix* prizes = event ? PrizesOf(*event, game) : nullptr;
    if (!prizes) return Refused(ScratchCardStatus::InvalidMetaGame);
    if (!game.TakePrice(ListOf(CurrencyType::ScratchCard, 1))) {
        return Refused(ScratchCardStatus::NoScratchCardsRemaining);
    }
    auto response = protobuf::Make<RespPlayScratchCard>();
    const int fields = std::min(event->numberOfPrizes, static_cast<int32_t>(prizes->rewardKeys.size()));
    const int winning = event->numberOfwinningNumbers;
    const int matched = std::min({DrawMatches(game), winning, fields});
    std::vector<int> order(static_cast<size_t>(fields));  // of the prizes: those in front are won
    std::iota(order.begin(), order.end(), 0);
    Shuffle(order);
    const std::vector<int32_t> numbers = DifferentNumbers(static_cast<size_t>(fields + winning - matched));
    for (int i = 0; i < winning; ++i) {
        response->matchingNumbers.push_back(numbers[i < matched ? i : fields + i - matched]);
    }
    const int32_t land = game.LandNumber();
    std::vector<Shared<ScratchCardReward>> spots;
    for (int i = 0; i < fields; ++i) {
        const CurrencyAmount* prize = game.config.GetRewardKeyCurrencyAmount(prizes->rewardKeys[order[i]], land);
        if (!prize) continue;
        auto spot = protobuf::Make<ScratchCardReward>();
        spot->matchingNumber = numbers[i];
        spot->rewardAmount = prize->Clone();
        if (i < matched) {
            auto won = prize->Clone();
            if (matched == winning) won->amount *= event->prizeMultiplierForAllMatched;
            response->rewards.Add(won);
        }
        spots.insert(spots.begin() + Random::Below(static_cast<int>(spots.size()) + 1), spot);
    }
    for (const auto& spot : spots) response->potentialRewards.Add(spot);
    game.Owe(response->rewards);
    return response;
}
OFFLINE_ANSWER(PlayScratchCard, AnswerScratchCard)
