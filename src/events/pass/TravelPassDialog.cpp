#include "events/pass/TravelPassDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/motion/Particles.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "events/pass/TravelPass.h"
#include "events/pass/TravelPassPurchasePopup.h"
#include "events/pass/TravelPassRewardElement.h"
#include "events/screens/PrizeRow.h"
#include "schema/model_types.h"
#include "schema/progress.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/displays/TextBubble.h"
#include "ui/widgets/displays/TimeDisplays.h"
#include "ui/widgets/lists/AutoScroller.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(TravelPassCollectInfoElement, infoText, amountText, divider, state)
UI_TEMPLATE(TravelPassDialog, rewardElementPrefab, rewardsParent, autoScroller, passAnimator, travelPassText,
            tierNumberText, nextTierNumberText, nextTierRewardsText, additionalTextOnCompleted,
            graphicChangerForCompletion, progressBar, nextTierRewards, pointsImages, collectInfoTextBubble,
            collectInfoElements, blockedInfo, confetti, collectInfoButton)
UI_CALLS(TravelPassDialog, Activate)
UI_TRIGGERS(TravelPassDialog, passAnimator, {"Activate", {}}, {"Deactivated", {}}, {"Over", {}})

void TravelPassCollectInfoElement::Init(const std::string& text, int32_t rewardAmount, bool useDivider) {
    infoText->SetText(text);
    amountText->SetText(std::to_string(rewardAmount));
    if (divider) divider.get()->SetActive(useDivider);
}

void TravelPassDialog::Init(const TravelPassMetaGameTemplate& event, Action whenClosed) {
    travelPass = event.Clone();
    ShowEvent(travelPass, std::move(whenClosed));
    endTimeDisplay->SetEndTimeFormatText(Translate("TravelPassDialog_TimerFormat"));
    travelPassText->SetText(titleText->GetText());
    const CurrencyTemplate* points = globalContext->Config().GetCurrencyById(event.associatedCurrency);
    for (const auto& image : pointsImages) {
        if (points) globalContext->uiService->SetSpriteImage("CommonUI", points->iconName, *image);
    }
    passAnimator->SetTrigger(TravelPassRules::IsActivated(Progress()) ? "Activate" : "Deactivated");
    ShowProgress();
    ShowCollectInfo();
    CreateTiers();
}

// ---- How far the player is

// A fight may bring points while this is open, and the season's end pays what was left.
void TravelPassDialog::PlayerCurrencyChanged(CurrencyType) {
    ShowProgress();
    SetUpTiers();
}

void TravelPassDialog::ShowProgress() {
    const TravelPassRules pass(*travelPass);
    const PlayerCoreTO& core = *globalContext->player->coreInfo;
    const GameConfig& config = globalContext->Config();
    const bool isActivated = TravelPassRules::IsActivated(Progress());
    const int32_t last = pass.GetLastUnlockedTier(core), next = last + 1;
    const bool isComplete = last == pass.NumTiers();
    graphicChangerForCompletion->SetActive(isComplete);
    additionalTextOnCompleted->SetText(
        Translate(isActivated || HasEnded() ? "TravelPassDialog_Wait" : "TravelPassDialog_EncourageText"));
    if (isComplete) return;
    tierNumberText->SetText(std::to_string(last));
    nextTierNumberText->SetText(std::to_string(next));
    progressBar->Init(pass.GetProgressInCurrentGoalTier(core, next), pass.CostOf(next));
    nextTierRewardsText->SetText(Translate("TravelPassDialog_TierRewardsFormat", next));
    EventPrizes rewards = pass.RewardOf(next, config, core);
    if (isActivated) rewards.Add(pass.RewardOf(pass.PassRewardKey(next), config, core));
    nextTierRewards->Show(*globalContext, rewards);
}

void TravelPassDialog::ShowCollectInfo() {
    std::vector<const GameStateRewardsInfo*> shown;
    for (const GameStateRewardsInfo& info : std::as_const(*travelPass).additionalRewardsForNewGameState) {
        if (info.progressivePoints > 0) shown.push_back(&info);
    }
    const int32_t whenBlocked = travelPass->progressivePointsRewardForBlockedAttack;
    for (const auto& element : collectInfoElements) element->object->SetActive(false);
    for (const GameStateRewardsInfo* info : shown) {  // in the configuration's order
        const auto element = std::ranges::find_if(
            collectInfoElements, [&](const auto& candidate) { return candidate->state == info->gameState; });
        if (element == collectInfoElements.end()) continue;
        const GameState state = protobuf::Parse<GameState>((*element)->state).value_or(GameState::Base);
        (*element)->Init(globalContext->localisation->GetGameStateName(state), info->progressivePoints,
                         whenBlocked < 1 && info != shown.back());
        (*element)->object->SetActive(true);
        (*element)->object->MoveToFront();
    }
    blockedInfo->object->MoveToFront();
    blockedInfo->object->SetActive(whenBlocked > 0);
    blockedInfo->Init(Translate("MetaGame_AttackBlocked"), whenBlocked, false);
    collectInfoButton->object->SetActive(!shown.empty());
    collectInfoButton->SetAction<&TextBubble::ToggleTextBubble>(collectInfoTextBubble.get());
}

// ---- The tiers

void TravelPassDialog::CreateTiers() {
    const TravelPassRules pass(*travelPass);
    const auto connect = [this](TravelPassReward& reward, int32_t rewardKey) {
        reward.onClaim.Add({this, [this, rewardKey] { ClaimReward(rewardKey); }});
        reward.onLocked.Add({this, [this, rewardKey] { OnLockedClicked(rewardKey); }});
    };
    for (int32_t tier = 1; tier <= pass.NumTiers(); ++tier) {
        TravelPassRewardElement& element = *rewardElementPrefab.Instantiate(rewardsParent.get());
        element.Init(*globalContext, *travelPass, tier);
        element.HideForAppearance();
        connect(element.FreeReward(), tier);
        connect(element.PassReward(), pass.PassRewardKey(tier));
        rewardElements.emplace_back(&element);
    }
    rewardElementPrefab.Instantiate(rewardsParent.get())->InitEmpty(pass.NumTiers() + 1);
    SetUpTiers();
    if (rewardElements.empty()) return;
    const int32_t last = pass.GetLastUnlockedTier(*globalContext->player->coreInfo);
    const int32_t centred = std::min(last, pass.NumTiers() - 1);
    autoScroller->CenterElement(*rewardElements[centred]->object, true);
    StartLastingRoutine(ShowUp(static_cast<size_t>(std::max(0, last - 2))));
}
void TravelPassDialog::SetUpTiers() {
    const MetaGameProgress& progress = Progress();
    const bool isActivated = TravelPassRules::IsActivated(progress);
    const int32_t last = TravelPassRules(*travelPass).GetLastUnlockedTier(*globalContext->player->coreInfo);
    int32_t tier = 0;
    for (const auto& element : rewardElements) element->SetUpStatus(progress, ++tier <= last, isActivated);
}
Routine TravelPassDialog::ShowUp(size_t startIndex) {
    constexpr double kGapSeconds = 0.1;
    for (size_t i = 0; i < rewardElements.size(); ++i) {
        rewardElements[i]->AnimateAppearance();
        if (i >= startIndex) co_await Wait{kGapSeconds};
    }
}

void TravelPassDialog::ClaimReward(int32_t rewardKey) {
    const auto reward = TravelPass(*travelPass).Claim(*globalContext, rewardKey);
    SetUpTiers();
    if (!reward) return;
    ShowRewards(*globalContext,
                {.currencies = reward->currencies, .gachaIds = {reward->chestIds.begin(), reward->chestIds.end()}});
}
// A reward of the pass leads to the pass, one that is still ahead to what brings the player there.
void TravelPassDialog::OnLockedClicked(int32_t rewardKey) {
    if (HasEnded()) return ShowMessage(kIsOver);
    const bool isOfPass = rewardKey > TravelPassRules(*travelPass).NumTiers();
    if (isOfPass && !TravelPassRules::IsActivated(Progress())) return Activate();
    if (!collectInfoTextBubble->IsTextOn()) collectInfoTextBubble->ToggleTextBubble();
}

// ---- The pass

void TravelPassDialog::Activate() {
    if (TravelPassRules::IsActivated(Progress())) return OnPassBought();  // the store's answer came after its popup
    if (HasEnded()) return ShowMessage(kIsOver);
    globalContext->rootUI->Open<TravelPassPurchasePopup>(*travelPass,
                                                         Action::To<&TravelPassDialog::OnPassBought>(this));
}
void TravelPassDialog::OnEventOver() {
    if (!TravelPassRules::IsActivated(Progress())) passAnimator->SetTrigger("Over");
    collectInfoButton->object->SetActive(false);
    if (collectInfoTextBubble->IsTextOn()) collectInfoTextBubble->ToggleTextBubble();
}
void TravelPassDialog::OnPassBought() {
    passAnimator->SetTrigger("Activate");
    confetti->Play();
    ShowProgress();
    SetUpTiers();
    StartLastingRoutine(ShowUnlocking());
}
Routine TravelPassDialog::ShowUnlocking() {
    constexpr double kGapSeconds = 0.08;
    for (size_t i = 0; i < rewardElements.size(); ++i) {
        rewardElements[i]->PassReward().ShowUnlocking();
        co_await Wait{kGapSeconds};
    }
}
