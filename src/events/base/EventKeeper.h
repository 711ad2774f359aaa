// The runs of events end and begin here. Nobody needs to say why: after a login, as time passes, on a new land and with
// another configuration, the clock and the player's record tell what is due. It is done in this order:
//
//   1. An event waits while the server owes an answer that belongs to its run. That may be to a game's last move, or
//      bring what the event counts.
//   2. `onEnding`: the screens of events that are over take back what they offer, and let go of a game.
//   3. What was won and never taken is paid. The player hears of it in the next free moment.
//   4. New runs begin, when all that are over have paid: two may count the same currency.
//   5. `onChanged`: the buttons follow, and all else that shows what runs.
//
// The rewards of a running event's levels are claimed in the frame in which the levels are reached.
#pragma once

#include <string>
#include <vector>

#include "engine/core/Routine.h"
#include "engine/scene/GuardedEvent.h"
#include "events/base/EventClaims.h"

class EventKeeper final : public Tracked, public RoutineOwner {
public:
    struct Run {
        std::string eventId;
        int64_t startMs = 0;
        bool isOver = false;  // and its ranking is still kept
        friend bool operator==(const Run&, const Run&) = default;
    };

    explicit EventKeeper(GlobalContext& context);

    GuardedEvent<> onEnding{"onEnding"};             // called even if no event has ended
    GuardedEvent<> onChanged{"onChanged"};           // amounts that events raise may have changed
    Event<const std::vector<EventClaim>&> onGained;  // currency was gained; with the levels that it has reached, if any

    void KeepUp();                                         // each second by itself
    void LookAgain() { isRecordNew = true; }               // something was bought, perhaps for a run that is over
    void ClaimReachedLevels();                             // once a frame, when all has been credited
    const std::vector<Run>& Runs() const { return runs; }  // in the order of the configuration

private:
    Routine Watch();
    bool IsAnswerDue(const MetaGameTemplate& event) const;
    std::vector<Run> FindRuns() const;
    void PayWhatIsLeft(const MetaGameTemplate& event);
    void BeginRunWhenDue(const MetaGameTemplate& event);

    GlobalContext& context;
    std::vector<Run> runs;
    bool isRecordNew = true;
    GainWatch gainWatch;
};
