// Bingo: with pictures, each of which needs some marks, or with numbered balls, whose lines pay. A full card calls
// bingo.
#pragma once

#include "events/base/TournamentOf.h"
#include "events/bingo/BingoCall.h"
#include "schema/profiles.h"

// Points fill a card; with enough of them bingo can be called, once.
template <class T>
class BingoOf : public TournamentOf<T> {
public:
    using TournamentOf<T>::TournamentOf;

    int32_t Points(const PlayerTO& player) const { return MetaGame::Balance(player, event.associatedCurrency); }
    bool CanCallBingo(const PlayerTO& player, const MetaGameProgress& progress) const {
        return !BingoCall::WasGranted(progress) && IsComplete(player);
    }

    int32_t PointsOfFullCard() const override { return event.currencyAmountRequiredToCallBingo; }
    int64_t PointsThatCount(int64_t points) const override { return std::min<int64_t>(points, PointsOfFullCard()); }
    // Also before bingo is called: more points than the card takes win no better place.
    bool IsComplete(const PlayerTO& player) const override { return Points(player) >= PointsOfFullCard(); }

    // Who has all points has taken a prize.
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
    std::string_view GetDispenseTokenSpriteName(const GameConfig&) const override { return event.tokenIcon; }

protected:
    using TournamentOf<T>::event;
};

class Bingo final : public BingoOf<BingoTournamentMetaGameTemplate> {
public:
    using BingoOf::BingoOf;

    // The pictures that need marks, and the order in which marks fall. One run of the event always has the same card.
    struct Card {
        struct Slot {
            int32_t picture = -1, marks = 0;  // -1: blank
        };
        std::vector<Slot> slots;
        std::vector<size_t> markOrder;  // slots
    };
    Card LayOut(size_t numSlots, uint64_t seed) const;

    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override;
    bool CanResetCurrency(const PlayerTO& player) const override;
};

class BingoWithBalls final : public BingoOf<BingoTournamentVersion2MetaGameTemplate> {
public:
    using BingoOf::BingoOf;

    // The card lies in the record, five to a row: 0 is struck, below 0 is free.
    static constexpr size_t NumOfColums = 5;
    static std::vector<bool> GetBooleanListOfBingoBallsInCompleteLines(const MetaGameProgress& progress);
    static int32_t GetNumberOfCompletedLinesInBingoGame(const MetaGameProgress& progress);
    static int32_t NumStruck(const MetaGameProgress& progress);

    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override;
    Levels GetAllRewards() const override { return event.rewards; }

    // The prizes of lines that were completed since the last time; the player has them at once.
    CurrencyList ClaimLines(GlobalContext& context) const;
    // Balls strike numbers when the card is looked at. Those that came after the last look do so now.
    EventPrizes TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                               const GameConfig& config) const override;
};
