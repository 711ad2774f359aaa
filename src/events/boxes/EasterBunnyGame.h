// The bunnies' burrows: round by round the prizes add up, until the player banks them or wakes the fox. The server
// decides each round; where the player is in a game stands in the event's progress, and so it goes on after a kill.
#pragma once

#include "engine/core/Callback.h"
#include "events/base/EventRun.h"
#include "model/events/EasterBunnyRules.h"

// Each of these checks everything first, then changes the record and tells the server.
class EasterBunnyGame {
public:
    EasterBunnyGame(GlobalContext& context, const EasterBunnyMetaGameTemplate& event)
        : context(context), event(event.Clone()) {}

    int RoundsWon() const { return static_cast<int>(std::as_const(Progress()).roundsProgress.size()); }
    int RoundsPlayed() const { return Progress().lastClaimedLevel; }  // below 0: there is no game
    int TotalRounds() const;
    bool IsRunning() const { return RoundGame::IsPlaying(Progress()) && TotalRounds() > 0; }
    bool IsLost() const { return IsRunning() && Progress().lastClaimedLevel > RoundsWon(); }  // and can be continued

    static constexpr const char* kBlueColor = "00C9FF";  // of the fox, in texts
    static constexpr const char* kPinkColor = "FFB8FF";  // of the bunnies
    static constexpr const char* kTransition = "UI/MetaGame/Easter/ScreenTransitionDialog_Easter";

    EventPrizes WinningsSoFar() const;
    EventPrizes PrizeOf(int round) const;

    GamePrice Price() const;  // of the next game
    // False: the player cannot pay. A price that the server refuses comes back. The callback hears why not, as the key
    // of a text, or null when it begins.
    using WhyNot = const char*;
    bool Start(Callback<WhyNot> whenAnswered);
    // Whether a game that was paid for on a screen that has closed still waits for its answer. False: there is none,
    // and the callback stays silent.
    bool IsStarting(Callback<WhyNot> whenAnswered) const;
    enum class Round : uint8_t { Won, Lost, Unknown };  // Unknown: no answer; it can be played again
    void PlayRound(Callback<Round, WhyNot> whenAnswered);
    bool IsRoundUnderWay(Action whenOver) const;  // begun on a screen that was left. False: the action does not run

    EventPrizes Bank();  // credited
    Shared<CurrencyAmount> PriceToContinue() const;
    bool IsVideoOffered() const;                // once in an event; after that it costs
    [[nodiscard]] bool Continue(bool byVideo);  // false: the player cannot pay
    void GiveUp();

private:
    MetaGameProgress& Progress() const { return ProgressOf(context, *event); }
    void End(const EventPrizes& winnings);

    GlobalContext& context;
    const Shared<const EasterBunnyMetaGameTemplate> event;
};
