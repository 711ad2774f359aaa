// Shows what the levels that the player has reached in the running events have paid: the rewards fly out of the event's
// button, once the last token has landed there and nothing covers the main screen. The balances have them before that.
#pragma once

#include <deque>

#include "engine/template/Fields.h"
#include "events/base/EventClaims.h"

class MetaGameProgressDisplayManager;

class MetaGameProgressUpdater final : public Component {
    UI_COMPONENT(MetaGameProgressUpdater, Component)
public:
    void Init(GlobalContext& context, MetaGameProgressDisplayManager& buttons);
    void ShowClaims(std::vector<EventClaim> claims);
    bool isAnimatingCurrency() const { return isShowing; }
    bool HasMore() const { return !waiting.empty(); }  // or shows the last one

private:
    bool CanShow(const EventClaim& claim, double latestSeconds) const;
    Routine ShowOneByOne();

    Ref<GlobalContext> globalContext;
    Ref<MetaGameProgressDisplayManager> displayManager;
    std::deque<EventClaim> waiting;
    RoutineHandle showing;
    bool isShowing = false;
};
