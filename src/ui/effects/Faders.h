// Fades an element with all that is below it.
//
//     hint: GUIFader+text "@Raid_Hint" alpha=0
//
//     hint->SetVisible(true, Action::To<&RaidDialog::OnHintShown>(this));
#pragma once

#include "engine/core/Assured.h"
#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"

class GUIFader : public Component {
    UI_COMPONENT(GUIFader, Component)
public:
    // A fade over half the way takes half the time. One that is replaced never calls back; one whose element is
    // switched off is over, and calls back before the next frame.
    void SetVisible(bool visible, Action whenFaded, float fadeTime);
    void SetVisible(bool visible, float fadeTime) { SetVisible(visible, {}, fadeTime); }
    void SetVisible(bool visible, Action whenFaded = {}) { SetVisible(visible, std::move(whenFaded), defaultFadeTime); }

    float defaultFadeTime = 0.2f;  // seconds

    // It catches touches while it fades and afterwards; with affectRaycasts only from the threshold's alpha on.
    bool affectRaycasts = false;
    void SetFadeInRaycastThreshold(float alpha) { fadeInRaycastThreshold = std::clamp(alpha, 0.f, 1.f); }
    void SetFadeOutRaycastThreshold(float alpha) { fadeOutRaycastThreshold = std::clamp(alpha, 0.f, 1.f); }

protected:
    void OnDisabled() override;

private:
    void Show(float alpha, bool fadesIn);
    Routine Fade(float end, float seconds);
    void EndAtOnce();

    float fadeInRaycastThreshold = 0, fadeOutRaycastThreshold = 0;

    struct Running {
        RoutineHandle fade;
        std::optional<float> end;
        Promise whenFaded;
    };
    Fresh<Running> running;
};

// A panel that fades in, and is gone at once.
class FadingPanel : public Component {
    UI_COMPONENT(FadingPanel, Component)
public:
    void SetEnabled(bool isEnabled);  // the panel; the component itself stays on
    float Alpha();

    static constexpr float fadeTime = 0.2f;

protected:
    virtual void OnEnabledStateChanged(bool /*isEnabled*/) {}
    void OnDisabled() override;

private:
    Routine FadeIn();

    struct Running {
        RoutineHandle fade;
        bool fadesIn = false;
    };
    Fresh<Running> running;
};
