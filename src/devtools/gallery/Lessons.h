// A lesson in the gallery, of the steps that all are made of: content/ui/Samples/Gallery/Lessons.ui.
#pragma once

#include <memory>

#include "engine/template/Fields.h"

class LessonsGallery final : public Component {
    UI_COMPONENT(LessonsGallery, Component)
protected:
    void OnCreated() override;

private:
    Ref<CustomButton> startButton, flagButton, bellButton;
    Ref<Object> crab;
    Ref<Text> outcome;

    void OnCloseClicked() { object->Destroy(); }
    void OnStartClicked();
    void OnFlagClicked();
    Routine Teach();
};
