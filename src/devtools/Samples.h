// What the sample screens and the gallery under content/ui/Samples need beside their templates.
#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Pointer.h"
#include "ui/UIPopup.h"

class Animator;
class Character;
class CustomButton;
class Image;
class Particles;
class Text;

// A popup that is all template.
class SamplePopup final : public UIPopup {
    UI_COMPONENT(SamplePopup, UIPopup)
public:
    float width() const override { return PopupWidth; }
    float height() const override { return PopupHeight; }
    std::string GetTitleText() const override { return title; }

private:
    std::string title;
};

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

// Goes with the pointer, above everything else, and then back to its place.
class SampleTreasure final : public Component, public DragHandler {
    UI_COMPONENT(SampleTreasure, Component)
public:
    void OnDragStart(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;

protected:
    void OnCreated() override;

private:
    void Lift(bool on);

    Vec2 home;
};

// Counts what is dropped on it.
class SampleChest final : public Component, public DropHandler {
    UI_COMPONENT(SampleChest, Component)
public:
    void OnDrop(PointerEvent& event) override;

private:
    Ref<Text> dropCount;
    Ref<Particles> stars;

    int drops = 0;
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
    Ref<CustomButton> closeButton, tapButton, confettiButton, waveButton;
    Ref<Character> crab;
    Ref<Particles> confetti;
    Ref<Text> tapCount;
    Ref<Image> belt;

    void OnTapped();
    void OnConfettiClicked();
    void OnWaveClicked();
    void OnCloseClicked();

    int taps = 0;
};
