#include "ui/widgets/displays/TextBubble.h"

#include "config/GameConfigConstants.h"
#include "engine/device/Time.h"
#include "engine/ui/Widgets.h"
#include "ui/PopUpDialog.h"
#include "ui/widgets/displays/MessageDisplayer.h"

UI_TEMPLATE(TextBubble, bubbleText, changeInteractibilityWithVisiblity, fadeOutDuration, textDuration, m_useTimer)

static const TextBubble* latest = nullptr;  // only to compare: it may be gone

void TextBubble::OnCreated() {
    run.group = object->Get<Group>();
    if (!run.group) run.group = object->Add<Group>();
    run.text = bubbleText ? bubbleText.get() : object->GetInChildren<Text>(true);
    run.group->alpha = 0;
    SetInteraction(false);
}
void TextBubble::OnDisabled() {
    run.fading.Stop();
    run.isTextOn = run.isFadingOut = false;
    run.group->alpha = 0;
    SetInteraction(false);
}

void TextBubble::SetText(const std::string& contentText) {
    if (run.text) run.text->SetText(contentText);
}
void TextBubble::SetTextBubbleActive(bool on) {
    if (on != run.isTextOn) Switch();
}
void TextBubble::LocateInWorldPosition(Vec2 position) {
    object->SetWorldPosition(position);
}

// The second of two quick taps does not take away what the first has shown.
void TextBubble::ToggleTextBubble() {
    const double shownFor = Time::Seconds() - run.shownSeconds;
    if (!run.isTextOn || shownFor > GameConfigConstants::DoubleClickMaxTime) Switch();
}
void TextBubble::Switch() {
    run.isTextOn = !run.isTextOn;
    if (run.isTextOn) {
        run.shownSeconds = Time::Seconds();
        latest = this;
    }
    if (!run.isTextOn && run.isFadingOut) return;  // it is on its way already
    run.fading.Stop();
    run.isFadingOut = false;
    if (run.isTextOn || !m_useTimer) {
        run.group->alpha = run.isTextOn ? 1 : 0;
        SetInteraction(run.isTextOn);
    }
    if (m_useTimer) run.fading = StartLastingRoutine(FadeOut(run.isTextOn ? SecondsShown() : 0));
}

float TextBubble::SecondsShown() const {
    return run.text ? std::max(textDuration, SecondsToRead(run.text->GetText())) : textDuration;
}

void TextBubble::RestartFadeOutTimer() {
    if (!run.fading.Running()) return;
    run.fading.Stop();
    run.isFadingOut = false;
    run.fading = StartRoutine(FadeOut(SecondsShown()));
}

Routine TextBubble::FadeOut(float delaySeconds) {
    // It leaves when another bubble or a popup opens, whose words it might cover.
    const auto isOtherOpen = [before = latest, popups = PopUpDialog::AllThere().size()] {
        return latest != before || PopUpDialog::AllThere().size() > popups;
    };
    if (delaySeconds > 0) co_await Until(isOtherOpen, 0, delaySeconds);
    run.isFadingOut = true;
    while (run.group->alpha > 0) {
        const float step = Time::FramePart(fadeOutDuration);
        run.group->alpha = std::max(0.f, run.group->alpha - step);
        co_await NextFrame{};
    }
    SetInteraction(false);
    run.isTextOn = run.isFadingOut = false;
}

void TextBubble::SetInteraction(bool on) {
    if (!changeInteractibilityWithVisiblity) return;
    run.group->catchesTouches = on;
    run.group->SetInteractable(on);
}
