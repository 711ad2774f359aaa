// Timed events, "meta games" in the code: which of them run, since when and how long, and how far the player is.
//
//     const auto* cup = MetaGameService::GetFirstInProgressMetaGameOfType<TournamentMetaGameTemplate>(
//         player, config, nowMs);  // null: none runs
//
// New players go through a fixed sequence of events first. It begins on a certain land; before that there are none.
// After it comes a pause, then all events follow their schedules. The season pass has a calendar of its own.
//
// A progress record is made when it is first asked for. Nothing here tells the server: whoever claims a reward does.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "model/MetaGame.h"
#include "schema/forward/event_requests.h"
#include "schema/forward/tournaments.h"
#include "schema/forward/tribe.h"
#include "schema/progress.h"

class MetaGameService {
public:
    template <class T = MetaGameTemplate>
    using Events = std::vector<const T*>;

    // ---- When: EventCalendar.cpp. Times are milliseconds of the server's clock.
    struct Counting {
        bool timeAfterEnd = false;    // also the days in which the player's leaderboard is still kept
        bool landRequirement = true;  // not before the player has reached the event's land
    };
    static bool IsInProgress(const PlayerTO& player, const GameConfig& config, const MetaGameTemplate& event,
                             int64_t nowMs, Counting counting);
    static bool IsInProgress(const PlayerTO& player, const GameConfig& config, const MetaGameTemplate& event,
                             int64_t nowMs) {
        return IsInProgress(player, config, event, nowMs, {});
    }
    // Runs an event's own code. One that throws no longer counts as in progress. False: it has thrown, now or before.
    template <class Work>
    static bool Guard(const MetaGameTemplate& event, Work&& work) {
        if (IsLeftOut(event)) return false;
        try {
            work();
            return true;
        } catch (const std::exception& error) {
            LeaveOut(event, error);
            return false;
        }
    }
    static int64_t GetStartTime(const PlayerTO& player, const GameConfig& config, const MetaGameTemplate& event,
                                int64_t nowMs);  // of this run, or of the latest
    static int64_t GetEndTime(const PlayerTO& player, const GameConfig& config, const MetaGameTemplate& event,
                              int64_t nowMs, bool includeTimeAfterEnd = false);
    static int32_t GetActiveDaysPastScheduleEnd(const MetaGameTemplate& event, const PlayerTO& player);
    static bool IsTutorialMetaGameInProgress(const PlayerTO& player, const GameConfig& config, int64_t nowMs);

    // ---- Which, in the order of the configuration: EventCalendar.cpp
    // Of one kind: ...OfType<TournamentMetaGameTemplate>.
    static std::vector<std::string> GetInProgressMetaGames(const PlayerTO& player, const GameConfig& config,
                                                           int64_t nowMs);  // their ids
    static Events<> GetAllInProgressMetaGames(const PlayerTO& player, const GameConfig& config, int64_t nowMs) {
        return InProgress(player, config, nowMs, nullptr);
    }
    template <class T>
    static Events<T> GetInProgressMetaGamesOfType(const PlayerTO& player, const GameConfig& config, int64_t nowMs) {
        return Cast<T>(InProgress(player, config, nowMs, &T::Info));
    }
    template <class T>
    static const T* GetFirstInProgressMetaGameOfType(const PlayerTO& player, const GameConfig& config, int64_t nowMs) {
        const Events<T> events = GetInProgressMetaGamesOfType<T>(player, config, nowMs);
        return events.empty() ? nullptr : events[0];
    }
    template <class T>
    static Events<T> GetAllMetaGamesOfType(const GameConfig& config) {
        return Cast<T>(OfKind(config, &T::Info));
    }
    template <class T>
    static const T* GetFirstMetaGameTemplateOfType(const GameConfig& config) {
        const Events<T> events = GetAllMetaGamesOfType<T>(config);
        return events.empty() ? nullptr : events[0];
    }
    template <class T>  // the first that runs, or else the one that the player was in last: something may come late
    static const T* GetCurrentMetaGameOfType(const PlayerTO& player, const GameConfig& config, int64_t nowMs) {
        if (const T* running = GetFirstInProgressMetaGameOfType<T>(player, config, nowMs)) return running;
        const Events<T> all = GetAllMetaGamesOfType<T>(config);
        const auto last = std::ranges::max_element(all, {}, [&](const T* event) {
            const MetaGameProgress* run = player.coreInfo->metaGameProgress.Find(event->id);
            return run ? run->startTime : 0;
        });
        return last == all.end() ? nullptr : *last;
    }
    static Events<> GetAllTournamentMetaGames(const GameConfig& config);
    static const MetaGameTemplate* GetMetaGameToAddToSlot(const PlayerTO& player, const GameConfig& config,
                                                          int64_t nowMs);  // whose symbol is on the reels

    // ---- Currencies: EventCurrencies.cpp
    static bool AnyInProgressMetaGamesWithCurrencyIds(const CurrencyList& currencies, const PlayerTO& player,
                                                      const GameConfig& config, int64_t nowMs);
    static bool IsCurrencyMetaGameCurrency(const CurrencyList& currencies, const GameConfig& config);
    static bool IsPlayerInLeaderboard(const PlayerCoreTO& core, const ITournamentMetaGame& tournament);

    // ---- Progress: EventProgress.cpp
    static MetaGameProgress& GetMetaGameProgress(PlayerTO& player, const MetaGameTemplate& event,
                                                 const GameConfig& config, int64_t nowMs);
    // False: the record has nothing of this run yet.
    static bool HasBegun(const PlayerTO& player, const MetaGameTemplate& event, const GameConfig& config,
                         int64_t nowMs);
    // True: a run has begun since the last record. It has a new one, and what was left of the event's currency is gone.
    static bool BeginRunWhenDue(PlayerTO& player, const MetaGameTemplate& event, const GameConfig& config,
                                int64_t nowMs);
    // Once a run is over: what was won in it and never taken is the player's.
    static EventPrizes PayWhatIsLeft(PlayerTO& player, const MetaGameTemplate& event, const GameConfig& config,
                                     int64_t nowMs);
    static void UpdateMetaGameProgress(PlayerCoreTO& core, const MetaGameProgress& fromServer);
    // Takes over what the server has drawn for a run, but not what was claimed in it, which the record knows better.
    static void TakeDrawnProgress(PlayerCoreTO& core, const MetaGameProgress& fromServer);
    static void UpdateMetaGameProgress(PlayerCoreTO& core, const protobuf::MessageList<MetaGameProgress>& fromServer);
    static void IncreaseClaimedLevel(PlayerTO& player, const MetaGameTemplate& event, const GameConfig& config,
                                     int64_t nowMs);
    static int32_t GetProgressLevel(const PlayerCoreTO& core, std::string_view eventId);  // the next one to claim
    static int32_t CalculateCurrentStageIndex(const LadderMetaGameTemplate& ladder, const PlayerTO& player);
    // The land by which the event pays: the one on which the player has begun it.
    static int32_t GetRewardLandNumber(std::string_view eventId, const PlayerCoreTO& core);
    // A player who claims the next level in this time gets more for it.
    static int64_t GetAdditionalRewardStartTime(const MetaGameTemplate& event, const PlayerTO& player,
                                                const GameConfig& config, int64_t nowMs);
    static int64_t GetAdditionalRewardEndTime(const MetaGameTemplate& event, const MetaGameReward& reward,
                                              const PlayerTO& player, const GameConfig& config, int64_t nowMs);

    // ---- Points that gather while an event runs: EventProgress.cpp
    static int64_t GetProgressiveAmount(PlayerTO& player, const MetaGameTemplate& event, const GameConfig& config,
                                        int64_t nowMs);
    static void UpdateMetaGameProgressives(const protobuf::MessageList<ProgressiveMetaGameReward>& gained,
                                           PlayerTO& player, const GameConfig& config, int64_t nowMs);
    static void UpdateMetaGameProgressivesAfterClaim(std::string_view eventId, int32_t spentPoints, PlayerTO& player,
                                                     const GameConfig& config, int64_t nowMs);
    static protobuf::MessageList<ProgressiveMetaGameReward> PointsOfMerge(const PlayerTO& player,
                                                                          const GameConfig& config, int64_t nowMs,
                                                                          int64_t merge);  // of that number
    // For events that keep their points: those that no level up to this one has taken.
    static int64_t PointsTowardsNextLevel(const PlayerCoreTO& core, const MetaGame& event, int32_t lastClaimedLevel);

    struct FriendMessageReward {
        int32_t rewardIndex = -1;  // the last that was reached; -1: none
        CurrencyList currencyAmounts = {};
    };
    static FriendMessageReward GetFriendMessageMetaGameTemplateReward(const FriendMessageMetaGameTemplate& event,
                                                                      const GameConfig& config, const PlayerTO& player,
                                                                      int32_t previousLevel, int32_t latestLevel);

    // ---- Help from the tribe, so many requests a day: EventProgress.cpp
    static MetaTribeHelpProgress& GetMetaGameTribeHelpProgress(PlayerCoreTO& core, std::string_view eventId,
                                                               int64_t nowMs);
    static void UpdateProgressIfRequired(PlayerCoreTO& core, std::string_view eventId, int64_t nowMs);

    // ---- Lands: EventCurrencies.cpp
    static void UpdateMergeItemRewardsForUpgradingLand(const MoveLandIdleMetaGameTemplate& event, PlayerTO& player,
                                                       bool forFinishingLand);
    static const SpecialLandMetaGameTemplate* GetSpecialLandMetaGameTemplateWithId(const GameConfig& config,
                                                                                   std::string_view eventId);

private:
    static bool IsLeftOut(const MetaGameTemplate& event);
    static void LeaveOut(const MetaGameTemplate& event, const std::exception& error);
    template <class T>
    static Events<T> Cast(const Events<>& events) {
        Events<T> cast;
        for (const MetaGameTemplate* event : events) cast.push_back(static_cast<const T*>(event));
        return cast;
    }
    static Events<> OfKind(const GameConfig& config, const protobuf::ClassInfo* kind);  // null: all
    static Events<> InProgress(const PlayerTO& player, const GameConfig& config, int64_t nowMs,
                               const protobuf::ClassInfo* kind);
};
