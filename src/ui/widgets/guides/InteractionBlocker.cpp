#include "ui/widgets/guides/InteractionBlocker.h"

#include "engine/device/Time.h"
#include "engine/template/Values.h"

template <>
inline constexpr const char* kWantsOf<InteractionBlockerMode> = "Interactable, DontBlockRaycast or BlockingObject";
bool ParseValue(InteractionBlockerMode& value, std::string_view text) {
    return ParseWord(value, text, {"Interactable", "DontBlockRaycast", "BlockingObject"});
}

UI_TEMPLATE(InteractionBlocker, canvasGroup, blockingObject, mode)

void InteractionBlocker::DisableInteraction(float disableDuration) {
    run.restoreInteractionTime = std::max(run.restoreInteractionTime, Time::Seconds() + disableDuration);
    RefreshInteraction();
}
void InteractionBlocker::RestoreInteraction() {
    run.restoreInteractionTime = 0;
    RefreshInteraction();
}

void InteractionBlocker::RefreshInteraction() {
    const bool blocked = Time::Seconds() < run.restoreInteractionTime;
    Group* group = canvasGroup.get();
    Image* blocking = blockingObject.get();
    if (mode == InteractionBlockerMode::Interactable && group) group->SetInteractable(!blocked);
    if (mode == InteractionBlockerMode::DontBlockRaycast && group) group->catchesTouches = !blocked;
    if (mode == InteractionBlockerMode::BlockingObject && blocking) blocking->catchesTouches = blocked;
}
