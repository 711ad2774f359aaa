#include "devtools/gallery/Places.h"

#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "ui/widgets/layout/CustomRectMask.h"
#include "ui/widgets/layout/DraggableUIElement.h"
#include "ui/widgets/layout/Followers.h"

UI_TEMPLATE(PlacesGallery, cells, lights, treasures, chest, chestText, chestMoves, dragLayer, boat, boatPath, boatName,
            balloon, treasureMap, lookingGlass, tiles, tileTemplate)
UI_CALLS(PlacesGallery, OnCloseClicked, OnRefillClicked, OnMoreClicked, OnFewerClicked)

void PlacesGallery::OnCreated() {
    for (const auto& treasure : treasures) {
        treasure->draggingParent = dragLayer;
        treasure->onDraggingEnded.Add<&PlacesGallery::Darken>(this);
    }
    for (size_t i = 0; i < cells.size(); ++i) {
        const Ref<Object> light = lights[i], cell = cells[i]->object;
        cells[i]->onPointerEnter.Add({this, [light](Component*) { light->SetActive(true); }});
        cells[i]->onPointerExit.Add({this, [light](Component*) { light->SetActive(false); }});
        cells[i]->onDrop.Add({this, [this, cell](Component* dragged) { PutInto(*cell, dragged); }});
    }
    chest->onDrop.Add<&PlacesGallery::OnDroppedInChest>(this);

    boatName->targetTransform = boat;
    balloon->transformToFollow = boatPath;
    treasureMap->targetMask = lookingGlass;
    for (int i = 0; i < 8; ++i) OnMoreClicked();
}

// ---- Drag and drop

void PlacesGallery::Darken() {
    for (const auto& light : lights) light->SetActive(false);
}

// A cell that holds a treasure takes no other: that one goes back by itself.
void PlacesGallery::PutInto(Object& cell, Component* dragged) {
    auto* treasure = dynamic_cast<DraggableUIElement*>(dragged);
    if (!treasure || cell.GetInChildren<DraggableUIElement>()) return;
    treasure->object->SetParent(cell);
    treasure->object->FillParent();
    treasure->object->SetScale(1);
    treasure->SaveOriginalTransform();
}

void PlacesGallery::OnDroppedInChest(Component* dragged) {
    auto* treasure = dynamic_cast<DraggableUIElement*>(dragged);
    if (!treasure) return;
    treasure->RestoreTransformImmediate();
    treasure->object->SetActive(false);
    chestText->SetText(std::to_string(++inChest));
    chestMoves->Play("Pulse");
}

void PlacesGallery::OnRefillClicked() {
    for (const auto& treasure : treasures) treasure->object->SetActive(true);
    inChest = 0;
    chestText->SetText("0");
}

// ---- A grid whose cells shrink

void PlacesGallery::OnMoreClicked() {
    tileTemplate.Instantiate(tiles.get());
}
void PlacesGallery::OnFewerClicked() {
    if (tiles->Children().size() > 1) tiles->Children().back()->Destroy();
}
