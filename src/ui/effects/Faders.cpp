#include "ui/effects/Faders.h"

#include "engine/device/Time.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(GUIFader, defaultFadeTime, affectRaycasts, fadeInRaycastThreshold, fadeOutRaycastThreshold)
UI_TEMPLATE(FadingPanel)

namespace {
Group& GroupOf(Object& object) {
    Group* group = object.Get<Group>();
    return group ? *group : *object.Add<Group>();
}
}  // namespace

// ---- In and out

void GUIFader::SetVisible(bool visible, Action whenFaded, float fadeTime) {
    running.whenFaded.CallOff();
    running.fade.Stop();
    running.end = visible ? 1.f : 0.f;
    running.whenFaded = Promise(std::move(whenFaded));
    if (!AcceptsRoutines()) return EndAtOnce();
    running.fade = StartRoutine(Fade(*running.end, fadeTime));
}

void GUIFader::Show(float alpha, bool fadesIn) {
    Group& group = GroupOf(*object);
    group.alpha = alpha;
    if (affectRaycasts) group.catchesTouches = alpha >= (fadesIn ? fadeInRaycastThreshold : fadeOutRaycastThreshold);
}

Routine GUIFader::Fade(float end, float seconds) {
    const float start = GroupOf(*object).alpha, way = end - start;
    GroupOf(*object).catchesTouches = true;
    for (float part = 0; part < 1;) {
        co_await NextFrame{};
        part += Time::FramePart(seconds * std::abs(way));
        Show(start + way * std::min(part, 1.f), way > 0);
    }
    co_await NextFrame{};
    running.end.reset();
    std::exchange(running.whenFaded, {}).Keep();
}

// Nobody sees a fade of what is switched off, but somebody may wait for its end.
void GUIFader::EndAtOnce() {
    if (running.end) Show(*running.end, *running.end > 0);
    running.end.reset();
    running.whenFaded = {};
}
void GUIFader::OnDisabled() {
    running.fade.Stop();
    EndAtOnce();
}

// ---- In only

float FadingPanel::Alpha() {
    return GroupOf(*object).alpha;
}

void FadingPanel::SetEnabled(bool isEnabled) {
    running.fade.Stop();
    running.fadesIn = isEnabled && AcceptsRoutines();
    Group& group = GroupOf(*object);
    group.catchesTouches = isEnabled;
    if (running.fadesIn) {
        running.fade = StartRoutine(FadeIn());
    } else {
        group.alpha = isEnabled ? 1 : 0;
    }
    OnEnabledStateChanged(isEnabled);
}

Routine FadingPanel::FadeIn() {
    const float start = Alpha(), way = 1 - start;
    for (float part = 0; part < 1;) {
        part += Time::FramePart(fadeTime * way);
        GroupOf(*object).alpha = start + way * std::min(part, 1.f);
        co_await NextFrame{};
    }
    running.fadesIn = false;
}
void FadingPanel::OnDisabled() {
    running.fade.Stop();
    if (std::exchange(running.fadesIn, false)) GroupOf(*object).alpha = 1;
}
