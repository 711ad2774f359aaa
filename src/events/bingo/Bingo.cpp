#include "events/base/TournamentOf.h"

namespace {

// Points fill a card; with so many of them bingo can be called.
template <class T>
class BingoOf : public TournamentOf<T> {
public:
    using TournamentOf<T>::TournamentOf;
    MetaButtonProgressValues GetButtonProgressValue(const PlayerTO& player, const MetaGameProgress&) const override {
        return {.progress = MetaGame::Balance(player, event.associatedCurrency),
                .maxProgress = static_cast<float>(event.currencyAmountRequiredToCallBingo)};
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
    // Who is on a leaderboard keeps the points for it.
    bool CanResetCurrency(const PlayerTO& player) const override {
        const TournamentInfo* known = player.social->tournamentInfo.Find(event.id);
        return !known || known->leaderboard.empty();
    }
};

class BingoWithBalls final : public BingoOf<BingoTournamentVersion2MetaGameTemplate> {
public:
    using BingoOf::BingoOf;
    Levels GetAllRewards() const override { return event.rewards; }
};

}  // namespace
META_GAME(Bingo)
META_GAME(BingoWithBalls)
