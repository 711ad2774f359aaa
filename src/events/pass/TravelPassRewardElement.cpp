#include "events/pass/TravelPassRewardElement.h"

#include "app/GlobalContext.h"
#include "engine/core/Contains.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Button.h"
#include "events/screens/PrizeRow.h"
#include "model/events/TravelPassRules.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(TravelPassReward, claimButton, prizes, lockedObject, lockObject, claimedObject, moves)
UI_CALLS(TravelPassReward, OnClicked)
UI_TEMPLATE(TravelPassRewardElement, freeReward, passReward, tierText, backgroundSpriteOverrider,
            graphicOffOnEmptyElement, reachedLooks, appearanceAnimation)

void TravelPassReward::Init(GlobalContext& context, const TravelPassMetaGameTemplate& event, int32_t rewardKey) {
    prizes->Show(context, TravelPassRules(event).RewardOf(rewardKey, context.Config(), *context.player->coreInfo));
    claimButton->SetAction<&TravelPassReward::OnClicked>(this);
}

void TravelPassReward::SetStatus(Status status) {
    shown = status;
    lockedObject->SetActive(status == Status::Locked);
    lockObject->SetActive(status == Status::Locked);
    claimedObject->SetActive(status == Status::Claimed);
    claimButton->object->SetActive(status == Status::Claimable);
}
void TravelPassReward::ShowUnlocking() const {
    moves->Play("Pulse");
}

void TravelPassReward::OnClicked() {
    if (shown == Status::Claimable) return onClaim();
    if (shown == Status::Claimed) return;
    moves->Play("Shake");
    onLocked();
}

void TravelPassRewardElement::Init(GlobalContext& context, const TravelPassMetaGameTemplate& event, int32_t tier) {
    freeRewardKey = tier;
    tpRewardKey = TravelPassRules(event).PassRewardKey(tier);
    tierText->SetText(std::to_string(tier));
    backgroundSpriteOverrider->SetUseOverrideSprite(tier % 2 == 0);
    freeReward->Init(context, event, freeRewardKey);
    passReward->Init(context, event, tpRewardKey);
}

void TravelPassRewardElement::InitEmpty(int32_t tier) const {
    backgroundSpriteOverrider->SetUseOverrideSprite(tier % 2 == 0);
    graphicOffOnEmptyElement->SetActive(true);
}

void TravelPassRewardElement::SetUpStatus(const MetaGameProgress& progress, bool unlocked, bool activated) {
    using Status = TravelPassReward::Status;
    const auto statusOf = [&](int32_t rewardKey, bool isOpen) {
        if (!unlocked || !isOpen) return Status::Locked;
        return Contains(progress.roundsProgress, rewardKey) ? Status::Claimed : Status::Claimable;
    };
    freeReward->SetStatus(statusOf(freeRewardKey, true));
    passReward->SetStatus(statusOf(tpRewardKey, activated));
    for (const auto& look : reachedLooks) look->SetUseOverrideSprite(unlocked);
}

void TravelPassRewardElement::HideForAppearance() const {
    appearanceAnimation->Play("Wait");
}
void TravelPassRewardElement::AnimateAppearance() const {
    appearanceAnimation->Play("Appear");
}
