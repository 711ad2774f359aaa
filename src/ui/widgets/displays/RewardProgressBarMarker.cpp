#include "ui/widgets/displays/RewardProgressBarMarker.h"

#include "app/GlobalContext.h"
#include "engine/ui/Widgets.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/effects/TransformAnimationPlayer.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(RewardProgressBarMarker, rewardDisplays, requirementText, claimedGraphicChanger, markerReachedAnimation,
            markerReachedAudio)

void RewardProgressBarMarker::InitDependencies(GlobalContext& context) {
    for (const auto& display : rewardDisplays) display->InitDependencies(context);
}

void RewardProgressBarMarker::Init(const CurrencyAmount* rewardAmount, const std::string& text, float widthPercent) {
    claimedGraphicChanger->SetActive(false);
    if (rewardAmount) {
        for (const auto& display : rewardDisplays) {
            display->ShowCurrency(*rewardAmount, {.showSingleAmount = true, .showAnimation = true});
        }
    }
    object->SetWidth({Length::Fill, widthPercent});
    requirementText->SetText(text);
}

void RewardProgressBarMarker::SetClaimed(bool claimed) {
    markerReached = claimed;
    claimedGraphicChanger->SetActive(claimed);
}

void RewardProgressBarMarker::Claim() {
    if (markerReached) return;
    SetClaimed(true);
    if (TransformAnimationPlayer* animation = markerReachedAnimation.get()) animation->Play();
    Sounds::Play(markerReachedAudio);
}
