// The bunnies' burrows: round by round the prizes add up, until the player banks them or wakes the fox. The server
// decides each round; where the player is in a game stands in the event's progress, and so it goes on after a kill.
//
// Each of these checks everything first, then changes the record and tells the server.
#pragma once

#include "engine/core/Callback.h"
#include "model/MetaGame.h"
#include "schema/currency.h"
#include "schema/event_games.h"
#include "schema/progress.h"

class GlobalContext;

class EasterBunnyGame {
public:
    EasterBunnyGame(GlobalContext& context, const EasterBunnyMetaGameTemplate& event)
        : context(context), event(event.Clone()) {}

    int RoundsWon() const;
    int RoundsPlayed() const { return Progress().lastClaimedLevel; }  // below 0: there is no game
    int TotalRounds() const;
    bool IsRunning() const { return Progress().lastClaimedLevel >= 0 && TotalRounds() > 0; }
    bool IsLost() const { return IsRunning() && Progress().lastClaimedLevel > RoundsWon(); }  // and can be continued

    using Winnings = EventPrizes;
    Winnings WinningsSoFar() const;
    Winnings PrizeOf(int round) const;  // from 0 on, also of those to come

    Shared<CurrencyAmount> Price() const;  // of the next game: a ticket, or something else without one
    bool CanPay() const;                   // that price
    // False: the player cannot pay. A price that the server refuses comes back. The callback hears why not, as the key
    // of a text, or null when it begins.
    using WhyNot = const char*;
    bool Start(Callback<WhyNot> whenAnswered);
    enum class Round : uint8_t { Won, Lost, Unknown };  // Unknown: no answer; it can be played again
    void PlayRound(Callback<Round, WhyNot> whenAnswered);

    Winnings Bank();  // credited
    int64_t ContinueCost() const;
    bool IsVideoOffered() const;                // once in an event; after that it costs
    [[nodiscard]] bool Continue(bool byVideo);  // false: the player cannot pay
    void GiveUp();

    // Of a run that is over, and the game with it. A lost one has nothing.
    static Winnings TakeWhatIsLeft(const EasterBunnyMetaGameTemplate& event, MetaGameProgress& progress,
                                   const PlayerCoreTO& core, const GameConfig& config);

private:
    MetaGameProgress& Progress() const;
    void End() const;

    GlobalContext& context;
    const Shared<const EasterBunnyMetaGameTemplate> event;
};
