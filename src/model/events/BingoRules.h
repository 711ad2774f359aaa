// Bingo: with pictures, each of which needs some marks, or with numbered balls, whose lines pay. A full card calls
// bingo.
#pragma once

#include "model/PlayerCurrencyService.h"
#include "model/events/TournamentRules.h"
#include "schema/profiles.h"

// Points fill a card; with enough of them bingo can be called, once.
template <class T>
class BingoRulesOf : public TournamentRulesOf<T> {
public:
    using TournamentRulesOf<T>::TournamentRulesOf;

    int32_t Points(const PlayerTO& player) const { return MetaGame::Balance(player, event.associatedCurrency); }

    int32_t PointsOfFullCard() const override { return event.currencyAmountRequiredToCallBingo; }
    int64_t PointsThatCount(int64_t points) const override { return std::min<int64_t>(points, PointsOfFullCard()); }
    // Also before bingo is called: more points than the card takes win no better place.
    bool IsComplete(const PlayerTO& player) const override { return Points(player) >= PointsOfFullCard(); }

    // Every player who has all points has taken a prize.
    int32_t GetNumOfRemainingPrizes(const LeaderBoardTO& board) const {
        const auto hasAll = [this](const PlayerInfoTO& player) {
            return AmountOf(player.currencies, event.associatedCurrency) >= event.currencyAmountRequiredToCallBingo;
        };
        return this->GetMinPositionForRewards() - static_cast<int32_t>(std::ranges::count_if(board.players, hasAll));
    }
    MetaButtonProgressValues GetButtonProgressValue(const PlayerTO& player, const MetaGameProgress&) const override {
        return {.progress = Points(player), .maxProgress = static_cast<float>(event.currencyAmountRequiredToCallBingo)};
    }
    bool RequestEndTime(const PlayerTO& player, const GameConfig& config, int64_t nowMs) const override {
        return this->IsLeaderboardOld(player, config, nowMs);
    }

protected:
    using TournamentRulesOf<T>::event;
};

class BingoRules : public BingoRulesOf<BingoTournamentMetaGameTemplate> {
public:
    using BingoRulesOf::BingoRulesOf;

    // The pictures that need marks, and the order in which marks fall. One run of the event always has the same card.
    struct Card {
        struct Slot {
            int32_t picture = -1, marks = 0;  // -1: blank
        };
        std::vector<Slot> slots;
        std::vector<size_t> markOrder;  // slots
    };
    Card LayOut(size_t numSlots, uint64_t seed) const;

    bool CanResetCurrency(const PlayerTO& player) const override;
};

class BingoWithBallsRules : public BingoRulesOf<BingoTournamentVersion2MetaGameTemplate> {
public:
    using BingoRulesOf::BingoRulesOf;

    // The card lies in the record, five to a row: 0 is struck, below 0 is free.
    static constexpr size_t NumOfColums = 5;
    static std::vector<bool> GetBooleanListOfBingoBallsInCompleteLines(const MetaGameProgress& progress);
    static int32_t GetNumberOfCompletedLinesInBingoGame(const MetaGameProgress& progress);
    static int32_t NumStruck(const MetaGameProgress& progress);

    Levels GetAllRewards() const override { return event.rewards; }
    // Balls strike numbers when the card is looked at. Those that came after the last look do so now.
    EventPrizes TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                               const GameConfig& config) const override;
};
