// The gallery of what templates put beside other things: content/ui/Samples/Gallery/Helpers.ui.
#pragma once

#include "engine/template/Fields.h"

class IconPositionAnimator;
class MultiUIPositionAnimator;
class ObjectColorChanger;
class ObjectDestroyer;
class ScrollableItemSelectionPage;
class TextComponentInterface;
class UIBehaviourEventTrigger;
class UIElementSizeRestrictor;
class UISizeMatcher;

class HelpersGallery final : public Component {
    UI_COMPONENT(HelpersGallery, Component)

private:
    void OnCloseClicked() { object->Destroy(); }
};

// A frame is never smaller than the card, a bar as wide as the smaller of the two.
class SizesExhibit final : public Component {
    UI_COMPONENT(SizesExhibit, Component)
protected:
    void OnCreated() override;

private:
    Ref<UIBehaviourEventTrigger> breathing;
    Ref<UISizeMatcher> matcher;
    Ref<UIElementSizeRestrictor> restrictor;
    Ref<Object> card;
    Ref<Text> sizeText;

    void OnSizeChanged();
};

class RowsExhibit final : public Component {
    UI_COMPONENT(RowsExhibit, Component)
protected:
    void OnCreated() override;

private:
    Ref<ScrollableItemSelectionPage> page;
    Template<Object> itemTemplate;

    void OnMoreClicked();
    void OnFewerClicked();
};

class PaintExhibit final : public Component {
    UI_COMPONENT(PaintExhibit, Component)
protected:
    void OnCreated() override;

private:
    std::vector<Ref<ObjectColorChanger>> changers;
    Ref<TextComponentInterface> label;

    void OnTapped(Ref<ObjectColorChanger> changer);

    Ref<ObjectColorChanger> painted;
};

class FleetExhibit final : public Component {
    UI_COMPONENT(FleetExhibit, Component)
protected:
    void OnCreated() override;
    void OnFrame(float seconds) override;

private:
    Ref<MultiUIPositionAnimator> fleet;
    std::vector<Ref<IconPositionAnimator>> ships;
    Ref<Object> harbour;
    Ref<Text> placeText;

    void OnSailClicked();

    bool isAway = false;
};

class SkyExhibit final : public Component {
    UI_COMPONENT(SkyExhibit, Component)
protected:
    void OnCreated() override;

private:
    Ref<ObjectDestroyer> sky;
    Ref<CustomButton> clearButton;

    void OnClearClicked();
};
