// A hint that a button shows and hides. Left alone it is gone after a few seconds, or when another one comes.
//
//     hint: TextBubble+bubble "Stars open new lands."
//
//     infoButton->SetAction<&TextBubble::ToggleTextBubble>(hint.get());
#pragma once

#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"

class TextBubble : public Component {
    UI_COMPONENT(TextBubble, Component)
public:
    void SetText(const std::string& contentText);
    void SetTextBubbleActive(bool on);
    void ToggleTextBubble();  // by a tap
    void RestartFadeOutTimer();
    void LocateInWorldPosition(Vec2 position);
    void SetUseTimer(bool on) { m_useTimer = on; }  // off: it stays until it is hidden
    bool IsTextOn() const { return run.isTextOn; }

protected:
    void OnCreated() override;
    void OnDisabled() override;

private:
    void Switch();
    float SecondsShown() const;
    Routine FadeOut(float delaySeconds);
    void SetInteraction(bool on);

    Optional<Text> bubbleText;                           // without it the first text below
    bool changeInteractibilityWithVisiblity = true;      // off: it keeps taps away even when it cannot be seen
    float fadeOutDuration = 0.15f, textDuration = 2.5f;  // longer when there is more to read
    bool m_useTimer = true;

    struct Running {
        Ref<Group> group;
        Ref<Text> text;
        bool isTextOn = false, isFadingOut = false;
        double shownSeconds = 0;
        RoutineHandle fading;
    };
    Fresh<Running> run;
};
