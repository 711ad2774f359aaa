#include "events/base/MetaGameMarkerProgressBar.h"

#include "engine/core/After.h"
#include "engine/motion/Particles.h"
#include "engine/ui/Button.h"
#include "ui/effects/TransformAnimationPlayer.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/displays/TextBubble.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(ProgressBarMarker, rewardImageButton, rewardImage, requirementText, openParticles, claimedGraphicChanger,
            markerReachedAnimation, markerReachedAudio, canvasGroup)
UI_TEMPLATE(MetaGameMarkerProgressBar, progressBar, markers, rewardInformationBubble, openRewardSprites,
            closedRewardSprites)

// ---- A gift

void ProgressBarMarker::Init(bool claimed, const Sprite& unclaimed, const Sprite& whenClaimed,
                             const std::string& text) {
    unclaimedSprite = unclaimed;
    claimedSprite = whenClaimed;
    requirementText->SetText(text);
    opening.Stop();
    SetClaimed(claimed);
}
void ProgressBarMarker::SetClaimed(bool claimed) {
    markerReached = claimed;
    rewardImage->SetSprite(claimed ? claimedSprite : unclaimedSprite);
    claimedGraphicChanger->SetActive(claimed);
}
void ProgressBarMarker::SetVisibility(bool visible) {
    canvasGroup->alpha = visible ? 1.f : 0.f;
}

void ProgressBarMarker::Claim() {
    if (markerReached || opening.Running()) return;
    openParticles->Play();
    markerReachedAnimation->Play();
    Sounds::Play(markerReachedAudio);
    opening =
        StartRoutine(After(Wait{markerReachedAnimation->GetMaxLength(0)}, Action(this, [this] { SetClaimed(true); })));
}

// ---- The bar

void MetaGameMarkerProgressBar::Init(const std::vector<int>& rewardRequirements, int lastClaimedRewardLevel,
                                     float currentLevelAmount, bool showFinalMarker) {
    initialized = false;
    markerManager = ScrollItemManager<ProgressBarMarker>(markers);
    rewardsCount = static_cast<int>(rewardRequirements.size());
    markerManager.GetScrollItems(rewardsCount);
    const size_t lastPicture = std::min(openRewardSprites.all.size(), closedRewardSprites.all.size()) - 1;
    for (size_t i = 0; i < rewardRequirements.size(); ++i) {
        ProgressBarMarker& marker = *markers[i];
        const size_t picture = std::min(i, lastPicture);
        marker.Init(static_cast<int>(i) < lastClaimedRewardLevel, closedRewardSprites.all[picture],
                    openRewardSprites.all[picture], std::to_string(rewardRequirements[i]));
        marker.RewardButton().SetAction({this, [this, i] { ShowRewardsForMarker(static_cast<int>(i)); }});
        marker.SetVisibility(showFinalMarker || i + 1 < rewardRequirements.size());
    }
    SetProgress(lastClaimedRewardLevel, currentLevelAmount);
    initialized = true;
}

void MetaGameMarkerProgressBar::SetProgress(int lastClaimedRewardLevel, float currentLevelAmount) {
    lastClaimedLevel = lastClaimedRewardLevel;
    UpdateRewardSpritesAndText(lastClaimedRewardLevel);
    if (rewardsCount < 1) return progressBar->Init(0, 100);
    const float level = static_cast<float>(std::max(lastClaimedRewardLevel, 0)) + currentLevelAmount;
    const int filled = static_cast<int>(std::floor(100 * std::min(level / static_cast<float>(rewardsCount), 1.f)));
    if (initialized) {
        progressBar->Set(filled);
    } else {
        progressBar->Init(filled, 100);
    }
}

void MetaGameMarkerProgressBar::UpdateRewardSpritesAndText(int level) {
    const auto shown = markerManager.activeItems();
    for (size_t i = 0; i < shown.size() && static_cast<int>(i) < level; ++i) shown[i]->Claim();
}

void MetaGameMarkerProgressBar::ShowRewardsForMarker(int markerIndex) {
    const auto shown = markerManager.activeItems();
    if (markerIndex < 0 || markerIndex >= static_cast<int>(shown.size())) return;
    const Vec2 position = shown[markerIndex]->RewardButton().object->WorldPosition();
    onRewardSpriteIconClicked(markerIndex, position);
    RewardSpriteClicked(position);
}

// Above or below the marker, as wide as what the listener has put into it.
void MetaGameMarkerProgressBar::RewardSpriteClicked(Vec2 position) {
    if (!rewardInformationBubble) return;
    TextBubble& bubble = *rewardInformationBubble.get();
    const Rect room = object->Parent()->WorldRect(), own = bubble.object->WorldRect();
    const float half = (own.max.x - own.min.x) / 2;
    const float x = std::clamp(position.x, room.min.x + half, std::max(room.min.x + half, room.max.x - half));
    bubble.object->SetWorldPosition({x, bubble.object->WorldPosition().y});
    bubble.SetTextBubbleActive(true);
    bubble.RestartFadeOutTimer();
}
