// The button of a running event on the main screen: what it is, how far the player is, how long it still goes on, and
// what an early claim brings. The display manager makes them from content/ui/UI/MetaGame/MetaGameButtons/NAME.ui, where
// NAME is the event's buttonPrefabName; MetaGameButton is the ordinary one. An event with more to show derives its own:
//
//     class PiggyBankButtonUpdater final : public MetaGameButtonUpdater {
//         UI_COMPONENT(PiggyBankButtonUpdater, MetaGameButtonUpdater)
//         void Init(GlobalContext& context, const MetaGameTemplate& event) override;  // call the base's first
//     };
//     UI_TEMPLATE(PiggyBankButtonUpdater)
//
// The template starts from the theme's part: `PiggyBankButtonUpdater+eventButtonBody`.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/events.h"

class CountBadge;
class EndTimeDisplay;
class GlobalContext;
class GraphicChanger;
class MetaGameProgressIcon;
class TimerSlider;

class MetaGameButtonUpdater : public Component {
    UI_COMPONENT(MetaGameButtonUpdater, Component)
public:
    virtual void Init(GlobalContext& context, const MetaGameTemplate& event);
    virtual void UpdateProgressBar();  // counts towards what the player has
    virtual bool HasNotifications() const { return false; }

    void LevelIncreased();                                 // another bonus counts from now on
    double PlayInitialPulseAnimation();                    // gives how many seconds it takes
    void SetPace(float fillSeconds, double pulseSeconds);  // of the next change of its bar, and from pulse to pulse
    Vec2 GetButtonPosition() const;                        // rewards fly from there, tokens to it

    const std::string& EventId() const { return eventId; }
    const MetaGameTemplate* EventTemplate() const;  // null: the configuration has it no more
    int64_t StartTimeMs() const { return startTimeMs; }
    MetaGameProgressIcon* ProgressIcon() const { return metaGameProgressIcon.get(); }

protected:
    void OnFrame(float seconds) override;
    virtual void Open();  // by a tap
    virtual void OnDialogOpened() {}

    Ref<GlobalContext> globalContext;

private:
    void ShowBonus();

    Ref<CustomButton> metaGameButton;
    Ref<Image> background, metaGameIconImage;
    Ref<EndTimeDisplay> endTimeDisplay;
    Optional<SimpleAnimation> simpleAnimation;  // the pulse
    Optional<MetaGameProgressIcon> metaGameProgressIcon;
    Optional<GraphicChanger> additionalRewardGraphicChanger;
    Optional<TimerSlider> additionalRewardSlider;
    Optional<Text> additionalRewardBonusText;

    std::string eventId;
    int64_t startTimeMs = 0;  // of this run
    int64_t bonusEndMs = 0;
    float sinceRefresh = 0;
};

// With a number on it: tickets that the player can use, rewards that wait. By default it is the event's currency.
class NotificationMetaGameButtonUpdater : public MetaGameButtonUpdater {
    UI_COMPONENT(NotificationMetaGameButtonUpdater, MetaGameButtonUpdater)
public:
    void Init(GlobalContext& context, const MetaGameTemplate& event) override;
    void UpdateProgressBar() override;
    bool HasNotifications() const override;

protected:
    virtual int64_t NotificationNumber() const;

private:
    void ShowNumber();

    Ref<CountBadge> notificationObject;
};
