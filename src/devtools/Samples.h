// What the sample screens and the gallery under content/ui/Samples need beside their templates.
#pragma once

#include "engine/template/Fields.h"

class Character;
class DraggableUIElement;
class UIDropArea;

// A full screen with clips of its own; its button plays Confirm, which ends it.
class SampleScreen final : public Component {
    UI_COMPONENT(SampleScreen, Component)
public:
    void OnConfirmed();

protected:
    void OnCreated() override;

private:
    Ref<Animator> animator;
    Ref<CustomButton> confirmButton;

    void OnConfirmClicked();
};

// On a button: opens another page of the gallery above this one.
class GalleryLink final : public Component {
    UI_COMPONENT(GalleryLink, Component)
protected:
    void OnCreated() override;

private:
    std::string page;

    void OnClicked();
};

class GalleryScreen final : public Component {
    UI_COMPONENT(GalleryScreen, Component)
protected:
    void OnCreated() override;
    void OnFrame(float seconds) override;

private:
    Ref<Character> crab;
    Ref<Particles> confetti, stars;
    Ref<Text> tapCount, dropCount;
    Ref<Image> belt;
    std::vector<Ref<DraggableUIElement>> treasures;
    Ref<UIDropArea> chest;
    Ref<Object> dragLayer;

    void OnTapped();
    void OnConfettiClicked();
    void OnWaveClicked();
    void OnCloseClicked();
    void OnDropped(Component* dragged);

    int taps = 0, drops = 0;
};
