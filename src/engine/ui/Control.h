// Base of what the player operates. One that is not interactable is drawn grey but still hears the pointer, so that it
// can tell why.
#pragma once

#include "engine/scene/Object.h"

class Control : public Component {
    UI_COMPONENT(Control, Component)
public:
    void SetInteractable(bool on);
    bool IsInteractable() const;  // itself and the groups above it

protected:
    virtual void OnInteractableChanged() {}  // its own switch, or that of a group above it

private:
    friend class Group;
    bool interactable = true;
};
