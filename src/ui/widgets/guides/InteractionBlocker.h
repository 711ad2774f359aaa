// Keeps touches away from a part of the screen for a while, such as during a game's animations.
#pragma once

#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"

enum class InteractionBlockerMode { Interactable, DontBlockRaycast, BlockingObject };
bool ParseValue(InteractionBlockerMode& value, std::string_view text);

class InteractionBlocker : public Component {
    UI_COMPONENT(InteractionBlocker, Component)
public:
    void DisableInteraction(float disableDuration);  // seconds from now on, or until an earlier call's end
    void RestoreInteraction();
    void RefreshInteraction();

protected:
    void OnCreated() override { RefreshInteraction(); }
    void OnFrame(float) override { RefreshInteraction(); }

private:
    Optional<Group> canvasGroup;     // Interactable: its buttons are off. DontBlockRaycast: touches go through it
    Optional<Image> blockingObject;  // BlockingObject: it lies above the rest and takes the touches
    InteractionBlockerMode mode = InteractionBlockerMode::Interactable;

    struct Running {
        double restoreInteractionTime = 0;
    };
    Fresh<Running> run;
};
