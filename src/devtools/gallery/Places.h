// The gallery's drag and drop, and what is placed by something else: content/ui/Samples/Gallery/Places.ui.
#pragma once

#include "engine/template/Fields.h"

class CustomRectMask;
class DraggableUIElement;
class Mask;
class TransformFollower;
class TransformFollowerUI;
class UIDropArea;

class PlacesGallery final : public Component {
    UI_COMPONENT(PlacesGallery, Component)
protected:
    void OnCreated() override;

private:
    std::vector<Ref<UIDropArea>> cells;
    std::vector<Ref<Object>> lights;  // one on each cell
    std::vector<Ref<DraggableUIElement>> treasures;
    Ref<UIDropArea> chest;
    Ref<Text> chestText;
    Ref<SimpleAnimation> chestMoves;
    Ref<Object> dragLayer;

    Ref<Object> boat, boatPath;
    Ref<TransformFollower> boatName;
    Ref<TransformFollowerUI> balloon;
    Ref<CustomRectMask> treasureMap;
    Ref<Mask> lookingGlass;
    Ref<Object> tiles;
    Template<Object> tileTemplate;

    void Darken();
    void PutInto(Object& cell, Component* dragged);
    void OnDroppedInChest(Component* dragged);
    void OnRefillClicked();
    void OnMoreClicked();
    void OnFewerClicked();
    void OnCloseClicked() { object->Destroy(); }

    int inChest = 0;
};
