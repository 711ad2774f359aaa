#include "devtools/Samples.h"

#include "engine/motion/Character.h"
#include "engine/motion/Particles.h"
#include "engine/template/Templates.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "ui/RootUI.h"
#include "ui/widgets/layout/DraggableUIElement.h"

UI_TEMPLATE(SampleScreen, animator, confirmButton)
UI_CALLS(SampleScreen, OnConfirmed)
UI_TRIGGERS(SampleScreen, animator, {"Confirm", {"OnConfirmed"}})

void SampleScreen::OnCreated() {
    confirmButton->SetAction<&SampleScreen::OnConfirmClicked>(this);
}

void SampleScreen::OnConfirmClicked() {
    confirmButton->SetInteractable(false);
    animator->SetTrigger("Confirm");
}

void SampleScreen::OnConfirmed() {
    object->Destroy();
}

// ---- Gallery

UI_TEMPLATE(GalleryLink, page)

void GalleryLink::OnCreated() {
    object->Get<CustomButton>()->SetAction<&GalleryLink::OnClicked>(this);
}
void GalleryLink::OnClicked() {
    RootUI& rootUI = *object->GetInParents<RootUI>();
    const std::string path = "Samples/Gallery/" + page;
    const Object* prefab = Templates::Find(path);
    if (prefab->Get<UIDialog>()) {
        rootUI.OpenFrom<UIDialog>(path);
    } else {
        Instantiate(*prefab, &rootUI.DialogLayer());
    }
}

UI_TEMPLATE(GalleryScreen, tapCount, confetti, crab, belt, treasures, chest, dropCount, stars, dragLayer)
UI_CALLS(GalleryScreen, OnCloseClicked, OnTapped, OnConfettiClicked, OnWaveClicked)

void GalleryScreen::OnCreated() {
    for (const auto& treasure : treasures) treasure->draggingParent = dragLayer;
    chest->onDrop.Add<&GalleryScreen::OnDropped>(this);
}

void GalleryScreen::OnFrame(float seconds) {
    const Vec2 away{std::fmod(belt->uv.min.x + seconds * 0.5f, 1.f), belt->uv.min.y};
    belt->uv = {away, away + belt->uv.Size()};
}

void GalleryScreen::OnTapped() {
    tapCount->SetText(std::to_string(++taps));
}
void GalleryScreen::OnConfettiClicked() {
    confetti->Play();
}
void GalleryScreen::OnWaveClicked() {
    crab->SetAnimation("Wave", false);
    crab->AddAnimation("Idle", true);
}
void GalleryScreen::OnDropped(Component*) {  // the treasure goes back by itself
    dropCount->SetText(std::to_string(++drops));
    stars->Play();
}
void GalleryScreen::OnCloseClicked() {
    object->Destroy();
}
