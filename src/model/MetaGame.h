// What a timed event does to the player's record. Its template in the configuration only says how it is set; the rules
// of a kind stand in a .cpp of model/events, which overrides what differs from the most common answer:
//
//     class ScratchCardRules final : public MetaGameOf<ScratchCardMetaGameTemplate> {
//         using MetaGameOf::MetaGameOf;
//         Levels GetAllRewards() const override { return event.rewards; }
//     };
//     META_GAME(ScratchCardRules)
//
//     if (MetaGame::Of(event)->IsComplete(player)) ...
//
// The game server needs no more than this. What a kind shows is a MetaGameUI, beside its screens.
// When events run and how far the player is in them: model/MetaGameService.h.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "config/CurrencyList.h"
#include "model/EventKinds.h"
#include "schema/events.h"
#include "schema/forward/config.h"
#include "schema/forward/tournaments.h"
#include "schema/player.h"

class ITournamentMetaGame;

struct EventPrizes {
    CurrencyList currencies = {};
    protobuf::List<protobuf::Str> chestIds = {};
    bool IsEmpty() const { return currencies.empty() && chestIds.empty(); }
    void Add(const EventPrizes& more);
    static EventPrizes Of(const MetaGameReward& level, const GameConfig& config, int32_t land);
};

// The bar of an event's button.
struct MetaButtonProgressValues {
    int32_t progress = 0;
    float maxProgress = 0, minProgress = 0;
    int32_t overrideLastClaimedLevel = -1;  // the number on it, when it is not the last level that was claimed
    float normalizedProgress() const;       // 0 to 1
    friend bool operator==(const MetaButtonProgressValues&, const MetaButtonProgressValues&) = default;
};

// The latest run of an event with a calendar of its own. Before the first it is one that is long over.
struct Season {
    int64_t startMs = 0, endMs = 0;
};

// What others ask about an event. A new kind says so itself where it answers otherwise; nobody else has to know it.
class MetaGame : public EventKinds<MetaGame> {
public:
    using Levels = protobuf::Table<int32_t, MetaGameReward>;

    virtual ~MetaGame() = default;

    virtual std::string_view GetAssociatedCurrencyID() const { return {}; }  // empty: it has none
    virtual bool CountsCurrency(std::string_view currencyId) const {
        return !currencyId.empty() && currencyId == GetAssociatedCurrencyID();
    }
    virtual int32_t PointsOfFullCard() const { return 0; }  // with which bingo can be called; 0: it is no bingo
    virtual int64_t PointsThatCount(int64_t points) const { return points; }  // tokens fly for no others
    // For a fight that the slot machine has brought.
    virtual CurrencyList GetRewardCurrencies(GameState, bool /*attackBlockedByShield*/) const { return {}; }
    virtual Levels GetAllRewards() const { return {}; }
    virtual bool IsClaimedByHand() const { return false; }  // others are claimed by the game as they are reached
    virtual bool KeepsPoints() const { return false; }      // levels take nothing of its currency
    virtual bool HasProgressiveRewards() const { return false; }
    virtual MetaButtonProgressValues GetButtonProgressValue(const PlayerTO&, const MetaGameProgress&) const {
        return {};
    }
    // Besides currencies, points may gather in its record. What the merge of that number brings:
    virtual int32_t PointsOfMerge(const PlayerTO&, int64_t /*merge*/) const { return 0; }
    virtual void OnPointsGained(MetaGameProgress&) const {}
    // Something was bought for money.
    virtual void OnPurchase(std::string_view /*productId*/, PlayerTO&, const GameConfig&, int64_t /*nowMs*/) const {}
    // What was won in a run that is over and has never been taken. The record then has it as taken.
    virtual EventPrizes TakeWhatIsLeft(MetaGameProgress&, const PlayerCoreTO&, const GameConfig&) const { return {}; }
    // A run begins, with a new record. That of the last one is null when there was none.
    virtual void BeginRun(MetaGameProgress& /*run*/, const MetaGameProgress* /*last*/) const {}
    virtual bool CanResetCurrency(const PlayerTO&) const { return true; }  // when a new run begins
    virtual CurrencyList GiftAtStart() const { return {}; }
    // Nothing is left to win in this run: its items come no more.
    virtual bool IsComplete(const PlayerTO&) const { return false; }
    // False: there is nothing left to do for it. No run begins; one that had begun by then goes on.
    virtual bool IsOfUse(const PlayerTO&, const GameConfig&, int64_t /*nowMs*/) const { return true; }
    virtual bool EndsWhenClaimed() const { return false; }  // a run is over then, before its time
    // None: it runs by its schedule.
    virtual std::optional<Season> SeasonAt(const PlayerCoreTO&, int64_t /*nowMs*/) const { return {}; }
    virtual const ITournamentMetaGame* AsTournament() const { return nullptr; }

protected:
    static int32_t Balance(const PlayerTO& player, std::string_view currencyId);
    // Towards the cost of the level after the last one that was claimed.
    static MetaButtonProgressValues NextLevel(const Levels& levels, const MetaGameProgress& progress, int32_t balance);
};

// An event with a leaderboard, by the points that the players hold.
class ITournamentMetaGame {
public:
    virtual ~ITournamentMetaGame() = default;
    virtual std::string_view GetTournamentCurrencyID() const = 0;
    virtual int32_t GetMinCurrencyToJoinLeaderboard() const = 0;
    virtual int32_t GetAdditionalDaysToStoreLeaderboards() const = 0;  // the event counts as running so much longer
    virtual int32_t DaysToSeeRanking() const = 0;                      // after its end
    virtual int32_t EntriesPerLeaderboard() const = 0;
    virtual int32_t GetMinPlayersToPayRewards() const = 0;
    virtual const protobuf::MessageList<TournamentRewards>& GetTournamentRewards() const = 0;
    virtual int32_t GetMinPositionForRewards() const = 0;  // the last place that is rewarded
    virtual bool RequestEndTime(const PlayerTO& player, const GameConfig& config, int64_t nowMs) const = 0;
};

template <class T>
class MetaGameOf : public MetaGame {
public:
    using Template = T;
    explicit MetaGameOf(const T& event) : event(event) {}

    std::string_view GetAssociatedCurrencyID() const override {
        if constexpr (requires { event.associatedCurrency; }) return event.associatedCurrency;
        return {};
    }

protected:
    const T& event;
};

#define META_GAME(Kind) [[maybe_unused]] static const bool metaGame##Kind = MetaGame::Register<Kind>();
