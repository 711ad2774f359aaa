// The bar on an event's button. It counts level by level up to what the player has; events without levels pulse once
// for each piece of their currency.
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"
#include "schema/events.h"

class GlobalContext;

class MetaGameProgressIcon final : public Component {
    UI_COMPONENT(MetaGameProgressIcon, Component)
public:
    void Init(GlobalContext& context, const MetaGameTemplate& event);  // as it is now, at once
    void SyncProgress();
    // Counts on when it counts already; the action comes at the end in any case.
    void AddAllPoints(Action whenShown);
    void SetPace(float seconds, double perPulse) {
        fillSeconds = seconds;
        pulseSeconds = perPulse;
    }
    void PlayPulseAnimation();

protected:
    void OnDisabled() override;

private:
    struct State {
        int32_t level = 0;  // the last that is claimed
        float part = 0;     // of the way to the next one
        int64_t currency = 0;
        bool hasLevels = false;
    };
    State Current() const;
    Routine CountLevels();
    Routine CountCurrency();
    Routine FillTo(float part, float seconds);

    Ref<Image> progressImage;
    Optional<SimpleAnimation> pulse;

    Ref<GlobalContext> globalContext;
    std::string eventId;
    State shown;
    float fillSeconds = .3f;
    double pulseSeconds = .125;
    struct Running {
        RoutineHandle counting;
        std::vector<Action> whenShown;
    };
    Fresh<Running> running;
};
