#include "game/pets/PetManaAmountAnimation.h"

#include "engine/motion/Particles.h"
#include "engine/ui/Widgets.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(PetManaAmountAnimation, manaAmountText, manaIndicator, bottlePositionAnimation, manaFlow,
            minManaIndicatorScale, smoothingTime)

void PetManaAmountAnimation::Init(int currentMana, int newMaxMana) {
    manaAmount = currentMana;
    maxMana = std::max(newMaxMana, 1);
    indicatorScale.smoothing = smoothingTime;
    indicatorScale.UpdateWithoutSmoothing(static_cast<float>(manaAmount) / static_cast<float>(maxMana));
    bottlePositionAnimation->object->SetActive(false);
    Show();
}

void PetManaAmountAnimation::SetManaAmountWithManaBottle(int newAmount, Object& bottleStartMarker) {
    manaAmount = newAmount;
    bottlePositionAnimation->Stop(false);
    bottlePositionAnimation->object->SetActive(true);
    bottlePositionAnimation->SetPosition(bottleStartMarker.WorldRect().Center());
    bottlePositionAnimation->AnimatePosition(manaIndicator->WorldRect().Center(),
                                             Action::To<&PetManaAmountAnimation::OnBottleArrived>(this));
}
void PetManaAmountAnimation::OnBottleArrived() {
    bottlePositionAnimation->object->SetActive(false);
    manaFlow->Restart();
    SetManaAmount(manaAmount);
}

void PetManaAmountAnimation::SetManaAmount(int newAmount) {
    manaAmount = newAmount;
    indicatorScale.UpdateValue(static_cast<float>(manaAmount) / static_cast<float>(maxMana));
}
void PetManaAmountAnimation::OnFrame(float) {
    if (!indicatorScale.SmoothingInProgress()) return;
    indicatorScale.UpdateSmoothing();
    Show();
}

void PetManaAmountAnimation::Show() {
    const bool isThere = !indicatorScale.SmoothingInProgress();
    const float part = isThere ? indicatorScale.rawValue : indicatorScale.smoothedValue;
    const int shown = isThere ? manaAmount : static_cast<int>(std::lround(part * static_cast<float>(maxMana)));
    manaAmountText->SetText(std::to_string(shown) + "/" + std::to_string(maxMana));
    manaIndicator->SetScale(std::lerp(minManaIndicatorScale, 1.f, part));
}
