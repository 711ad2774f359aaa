// In the place of a button that the next land brings: what it will be, still locked. A tap tells when it comes.
#pragma once

#include "engine/template/Fields.h"
#include "schema/events.h"

class GlobalContext;
class LockedGraphicChanger;
class TimerSlider;

class NextLevelMetaGameButton final : public Component {
    UI_COMPONENT(NextLevelMetaGameButton, Component)
public:
    void Init(GlobalContext& context, const MetaGameTemplate& event);
    void InitForWheel(GlobalContext& context);
    const std::string& What() const { return what; }  // the event's id, or none for the wheel

private:
    void ShowFutureMetaGamePopup();

    Ref<CustomButton> button;
    Ref<Image> metaGameIconImage;

    Ref<GlobalContext> globalContext;
    std::string what;
};

// An event that is still to begin: in how long, and from which land.
class FutureMetaGameButton final : public Component {
    UI_COMPONENT(FutureMetaGameButton, Component)
public:
    void Init(GlobalContext& context, const MetaGameTemplate& event, int64_t nowMs, int64_t startTimeMs);

private:
    Ref<TimerSlider> additionalRewardSlider;  // empties until then
    Ref<Image> metaGameIconImage;
    Ref<LockedGraphicChanger> landLockedGraphicChanger;
    Ref<Text> landUnlockText;
};
