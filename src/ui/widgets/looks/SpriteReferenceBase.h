// Base of components that name a sprite and its sheet, and take it when a screen hands them the context: the sheets of
// a land are there only once somebody needs them.
#pragma once

#include <string>

#include "engine/scene/Component.h"

class GlobalContext;

class SpriteReferenceBase : public Component {
    UI_COMPONENT(SpriteReferenceBase, Component)
public:
    virtual bool ReferenceMissing() const = 0;  // what it should show is not set
    virtual void AssignSprite(GlobalContext& context) = 0;
    virtual void Reset() {}

    static void EnsureSheetIsLoaded(GlobalContext& context, const std::string& spritesheetName);
};
