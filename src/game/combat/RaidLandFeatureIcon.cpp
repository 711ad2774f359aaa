#include "game/combat/RaidLandFeatureIcon.h"

#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Animator.h"
#include "game/lands/LandLook.h"

UI_TEMPLATE(RaidLandFeatureIcon, backgroundObjects, spadeRoot, gold, spadeAnimator, backgroundObjectAnimator)
UI_TRIGGERS(RaidLandFeatureIcon, animator, {"Appear", {}}, {"Hide", {}}, {"Choose", {}})
UI_TRIGGERS(RaidLandFeatureIcon, spadeAnimator, {"Dig", {}}, {"Stop", {}})
UI_TRIGGERS(RaidLandFeatureIcon, backgroundObjectAnimator, {"Choose", {}}, {"ChooseByPet", {}})
UI_TEMPLATE(RaidCounterController, raidCounterParent, counterTemplate)

void RaidLandFeatureIcon::SetSizeAndPosition(Vec2 iconSize, float sizeMultiplier, Vec2 land, Vec2 place) {
    LandFeatureIcon::SetSizeAndPosition(iconSize, sizeMultiplier, land, place);
    if (!landBackground) return;
    backgroundObjects->SetParent(*landBackground);
    backgroundObjects->SetSiblingIndex(object->SiblingIndex());
    LandFeatureViewSizer::SetSize(*backgroundObjects, AnchorPoint::Center, land, place, iconSize * sizeMultiplier);
}
void RaidLandFeatureIcon::OnDestroyed() {
    if (backgroundObjects) backgroundObjects->Destroy();
}

void RaidLandFeatureIcon::SetListener(Action action) {
    LandFeatureIcon::SetListener(std::move(action));
    if (disableTarget) DisableInteraction();
}

void RaidLandFeatureIcon::OnClicked() {
    LandFeatureIcon::OnClicked();
    disableTarget = true;
    DisableInteraction();
    PlaySelectionAnimation(true);
}

void RaidLandFeatureIcon::Hide() {
    if (!disableTarget) LandFeatureIcon::Hide();
}

void RaidLandFeatureIcon::PlaySelectionAnimation(bool showSpade) {
    animator->SetTrigger("Choose");
    spadeRoot->SetActive(showSpade);
    backgroundObjects->SetActive(true);
    backgroundObjectAnimator->SetTrigger(showSpade ? "Choose" : "ChooseByPet");
    if (showSpade) spadeAnimator->SetTrigger("Dig");
}

void RaidLandFeatureIcon::StopSpadeDig() {
    spadeAnimator->SetTrigger("Stop");
}

void RaidCounterController::Init(int maxRaidCount) {
    for (int i = 0; i < maxRaidCount; ++i) {
        raidCounters.push_back(counterTemplate.Instantiate(raidCounterParent.get()));
    }
}

void RaidCounterController::DecreaseRaidCount() {
    if (raidCounters.empty()) return;
    raidCounters.back()->Play(0);
    raidCounters.pop_back();
}
