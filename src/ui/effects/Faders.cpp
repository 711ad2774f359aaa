#include "ui/effects/Faders.h"

#include "engine/device/Device.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(GUIFader, defaultFadeTime, affectRaycasts, fadeInRaycastThreshold, fadeOutRaycastThreshold)
UI_TEMPLATE(FadingPanel)

namespace {
Group& GroupOf(Object& object) {
    Group* group = object.Get<Group>();
    return group ? *group : *object.Add<Group>();
}

// The part of a whole fade that one frame is; there may be no way to go, and no time for it.
float StepOf(float seconds) {
    return seconds > 0 ? static_cast<float>(Time::FrameSeconds()) / seconds : 1;
}
}  // namespace

Group& GUIFader::CanvasGroup() {
    return GroupOf(*object);
}

void GUIFader::SetVisible(bool visible, Action whenFaded, float fadeTime) {
    running.fade.Stop();
    const float end = visible ? 1 : 0;
    if (AcceptsRoutines()) {
        running.fade = StartRoutine(Fade(end, fadeTime, std::move(whenFaded)));
        return;
    }
    CanvasGroup().alpha = end;  // it is switched off: nobody sees a fade, but somebody may wait for its end
    whenFaded();
}

Routine GUIFader::Fade(float end, float seconds, Action whenFaded) {
    const float start = CanvasGroup().alpha, way = end - start;
    const float threshold = way > 0 ? fadeInRaycastThreshold : fadeOutRaycastThreshold;
    CanvasGroup().catchesTouches = true;
    for (float part = 0; part < 1;) {
        co_await NextFrame{};
        part += StepOf(seconds * std::abs(way));
        Group& group = CanvasGroup();
        group.alpha = start + way * std::min(part, 1.f);
        if (affectRaycasts) group.catchesTouches = group.alpha >= threshold;
    }
    co_await NextFrame{};
    whenFaded();
}

float FadingPanel::Alpha() {
    return GroupOf(*object).alpha;
}

void FadingPanel::SetEnabled(bool isEnabled) {
    running.fade.Stop();
    Group& group = GroupOf(*object);
    group.catchesTouches = isEnabled;
    if (!isEnabled) {
        group.alpha = 0;
    } else if (AcceptsRoutines()) {
        running.fade = StartRoutine(FadeIn());
    } else {
        group.alpha = 1;
    }
    OnEnabledStateChanged(isEnabled);
}

Routine FadingPanel::FadeIn() {
    const float start = Alpha(), way = 1 - start;
    for (float part = 0; part < 1;) {
        part += StepOf(fadeTime * way);
        GroupOf(*object).alpha = start + way * std::min(part, 1.f);
        co_await NextFrame{};
    }
}
