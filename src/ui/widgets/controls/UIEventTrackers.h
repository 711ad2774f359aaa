// Report what players do with a control. Templates put them on it and name the event:
//
//     playButton: ButtonPressEventTracker+button sprite=btn_green buttonName=spin attributes=NumFreeGridSpaces
//     musicToggle: UIEventTracker+toggle eventName=music
//
// Popups, dialogs and the navigation bar report themselves. Templates that share a class are told apart by the names of
// their roots, where they have one:
//
//     EasterBunnyTournamentPopup: StandardTournamentMetaGamePopup+tournamentPopup
#pragma once

#include "analytics/UIEventTracking.h"
#include "engine/template/Fields.h"
#include "engine/ui/Pointer.h"
#include "services/EventProperties.h"

std::string ReportedName(const Component& screen);  // its root's own, or else its class

// Presses of a disabled button count, too: they tell what players miss. Twice a second at most.
class ButtonPressEventTracker final : public Component, public PointerHandler {
    UI_COMPONENT(ButtonPressEventTracker, Component)
public:
    void OnPointerClick(PointerEvent& event) override;

private:
    std::string buttonName;
    UIEventTrackingAttributes attributes;
    bool limitFrequency = true, reportDisabledPress = true;

    double lastPressTime = -1;  // of the game's time; none yet
};

// Reports what the player has set a toggle or a dropdown to, or that a button was pressed.
class UIEventTracker final : public Component, public PointerHandler {
    UI_COMPONENT(UIEventTracker, Component)
public:
    void OnPointerClick(PointerEvent& event) override;

protected:
    void OnStart() override;

private:
    void ReportSwitch(bool on) { ReportUIEvent(on); }
    void ReportChoice(int index) { ReportUIEvent(int64_t{index}); }
    void ReportUIEvent(const std::optional<EventValue>& value) const;

    std::string eventName;
};
