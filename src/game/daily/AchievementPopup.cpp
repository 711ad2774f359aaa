#include "game/daily/AchievementPopup.h"

#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "config/GameConfig.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Button.h"
#include "engine/ui/Keyboard.h"
#include "game/daily/AchievementActions.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerHelper.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/effects/TransformAnimationPlayer.h"
#include "ui/main/MainMenu.h"
#include "ui/main/MenuEntry.h"
#include "ui/widgets/displays/ImageFillSlider.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/lists/AutoScroller.h"
#include "ui/widgets/lists/ListItemAnimator.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(AchievementElement, questTitleText, questRequirementText, questImage, claimedStars, appearanceAnimation,
            rewardCurrencyDisplay, graphicChangerFromSliderToButton, claimButton, progressSliderController, iconSlider,
            starTrailParent)
UI_TEMPLATE(AchievementPopup, autoScroller, achievementElementParent, achievementElementTemplate,
            questsCompleteGraphicChanger)

// ---- A set

void AchievementElement::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    for (const auto& display : rewardCurrencyDisplay) display->InitDependencies(context);
}

void AchievementElement::Init(Shared<AchievementSetTemplate> achievementSet, Action whenRemoved,
                              std::function<bool()> canClaim) {
    achievementSetTemplate = std::move(achievementSet);
    onRemoved = std::move(whenRemoved);
    canClaimRewardValidate = std::move(canClaim);
    const std::string id = achievementSetTemplate->achivementSetId.str();
    questTitleText->SetText(globalContext->localisation->GetQuestTitle(id));
    globalContext->uiService->SetSpriteImage("Awards", id, *questImage);
    progressSliderController->SetCurrencyDisplayFormat(CurrencyHelper::FormatCurrencyAmount);
    claimButton->SetAction<&AchievementElement::OnClaimButtonClicked>(this);
    RefreshAchievementUI();
}

void AchievementElement::RefreshAchievementUI() {
    const AchievementInfo* next =
        AchievementActions::CurrentAchievement(*achievementSetTemplate, *globalContext->player->gameData);
    if (!next) return Disappear();
    ShowProgress(*next);
    ShowRewards(*next);
    ShowClaimed(*next);
    questRequirementText->SetText(
        Translate("AchievementPopup_QuestRequirement_" + achievementSetTemplate->achivementSetId,
                  CurrencyHelper::FormatCurrencyAmount(next->requiredStatCount)));
}

void AchievementElement::ShowProgress(const AchievementInfo& achievement) {
    const int required = achievement.requiredStatCount;
    const int amount =
        std::max(0, achievementSetTemplate->GetAmountCollectedForAchievement(*globalContext->player->coreInfo));
    const bool isReached = amount >= required;
    progressSliderController->Init(std::min(amount, required), required);
    graphicChangerFromSliderToButton->SetActive(isReached);
    claimButton->SetInteractable(isReached);
    if (!iconSlider) return;
    iconSlider.get()->SetMaxValue(required);
    iconSlider.get()->SetSliderValue(amount);
}

void AchievementElement::ShowRewards(const AchievementInfo& achievement) {
    for (size_t i = 0; i < rewardCurrencyDisplay.size(); ++i) {
        const bool isThere = i < achievement.rewards.size() && achievement.rewards[i].amount > 0;
        rewardCurrencyDisplay[i]->object->SetActive(isThere);
        if (!isThere) continue;
        rewardCurrencyDisplay[i]->ShowCurrency(
            achievement.rewards[i],
            {.iconPrefix = "inventory_", .usePlusSign = true, .showSingleAmount = true, .showAnimation = true});
    }
}

void AchievementElement::ShowClaimed(const AchievementInfo& next) {
    const auto& all = std::as_const(*achievementSetTemplate).achievements;
    size_t claimed = 0;
    while (&all[claimed] != &next) ++claimed;
    for (size_t i = 0; i < claimedStars.size(); ++i) {
        claimedStars[i]->object->SetActive(i < all.size());
        claimedStars[i]->SetUseOverrideSprite(i < claimed);
    }
}

void AchievementElement::OnClaimButtonClicked() {
    if (!canClaimRewardValidate()) return;
    claimButton->SetInteractable(false);
    const AchievementInfo* next =
        AchievementActions::CurrentAchievement(*achievementSetTemplate, *globalContext->player->gameData);
    const CurrencyList rewards = next ? next->rewards : CurrencyList();
    if (!AchievementActions::Claim(*globalContext, *achievementSetTemplate)) return RefreshAchievementUI();
    onClaim();
    ShowSpinRewardDialog(rewards);
}

void AchievementElement::ShowSpinRewardDialog(const CurrencyList& rewards) {
    const Action shown = Action::To<&AchievementElement::AfterSpinRewardDialog>(this);
    MainDialog* main = globalContext->rootUI->GetMainDialog();
    if (main) {
        main->RefreshCurrenciesWithRewardAnimation(rewards, shown);
    } else {
        shown();
    }
}

void AchievementElement::AfterSpinRewardDialog() {
    onClaimAnimationComplete();
    const Object* trail = globalContext->prefabPool->LoadPrefab("UI/Stars/StarTrailUI");
    if (!starTrail && trail) starTrail = Instantiate<StarTrail>(*trail, starTrailParent.get());
    if (starTrail) starTrail->Animate({});
    RefreshAchievementUI();
}

bool AchievementElement::CanBeClaimed() const {
    return AchievementActions::CanClaim(*globalContext, *achievementSetTemplate);
}

void AchievementElement::Disappear() {
    claimButton->SetInteractable(false);
    appearanceAnimation->Play(1);
    StartRoutine(Collapse());
}
Routine AchievementElement::Collapse() {
    const SimpleAnimationState* clip = appearanceAnimation->GetClip(1);
    if (clip) co_await Wait{clip->SpeedAdjustedLength()};
    object->Get<ListItemAnimator>()->Disappear(0, true, onRemoved);
}

// ---- All of them

void AchievementPopup::Init() {
    RefreshActiveQuests();
    // Nobody waits for the rows above the award to claim.
    const auto claimable = std::ranges::find_if(achievementSetTemplates, [this](const auto& set) {
        return AchievementActions::CanClaim(*globalContext, *set);
    });
    const int before = static_cast<int>(claimable - achievementSetTemplates.begin());
    const bool isFarDown = claimable != achievementSetTemplates.end() && before > 4;
    listElementAdder.reset(new DelayedListElementAdder<AchievementElement>(
        achievementElementTemplate, *achievementElementParent, static_cast<int>(achievementSetTemplates.size()),
        *globalContext->coroutineRepository, Callback<AchievementElement&>::To<&AchievementPopup::OnElementAdded>(this),
        isFarDown ? before + 1 : 1, true));
    StartRoutine(ScrollToClaimable(0));
}

void AchievementPopup::RefreshActiveQuests() {
    const PlayerGameDataTO& gameData = *globalContext->player->gameData;
    const auto isComplete = [&](const AchievementSetTemplate& set) {
        return PlayerHelper::IsAchievementSetComplete(set, gameData);
    };
    if (!std::exchange(isFilled, true)) {
        const auto& sets = globalContext->Config().achievementSets;
        for (const AchievementSetTemplate& set : sets) {
            if (!isComplete(set)) achievementSetTemplates.push_back(sets.Get(set.achivementSetId));
        }
    } else {
        numAddedListElements -=
            std::erase_if(achievementSetTemplates, [&](const auto& set) { return isComplete(*set); });
    }
    questsCompleteGraphicChanger->SetActive(achievementSetTemplates.empty());
    if (MainDialog* main = globalContext->rootUI->GetMainDialog()) main->RefreshNotifications();
}

void AchievementPopup::OnElementAdded(AchievementElement& row) {
    constexpr double kSecondsToSee = 1.2;  // what the award has brought, before the list moves on
    row.InitDependencies(*globalContext);
    row.Init(achievementSetTemplates[numAddedListElements], Action::To<&AchievementPopup::OnElementRemoved>(this),
             [this] { return !rewardClaimInProgress; });
    row.onClaim.Add({this, [this] { rewardClaimInProgress = true; }});
    row.onClaimAnimationComplete.Add({this, [this] {
                                          rewardClaimInProgress = false;
                                          StartRoutine(ScrollToClaimable(kSecondsToSee));
                                      }});
    ++numAddedListElements;
}

void AchievementPopup::OnElementRemoved() {
    listElementAdder->RefreshListAtEndOfFrame();
    RefreshActiveQuests();
}

// The award to claim may be far down, where the list has no rows yet: it scrolls on while they are added.
Routine AchievementPopup::ScrollToClaimable(double afterSeconds) {
    const auto canClaim = [this](const auto& set) { return AchievementActions::CanClaim(*globalContext, *set); };
    Ref<AchievementElement> last;
    co_await Wait{afterSeconds};
    if (rewardClaimInProgress) co_return;  // the next award is on its way, and the list moves on after that one
    co_await NextFrame{};
    while (std::ranges::any_of(achievementSetTemplates, canClaim)) {
        const auto& rows = listElementAdder->listElements();
        const auto found = std::ranges::find_if(rows, [](const auto& row) { return row && row->CanBeClaimed(); });
        const bool isThere = found != rows.end();
        const bool isNew = !rows.empty() && std::exchange(last, rows.back()) != rows.back();
        if (isThere || (isNew && last)) {
            autoScroller->SnapToElement(isThere ? *(*found)->object : *rows.back()->object, false);
        }
        if (isThere) co_return;
        co_await NextFrame{};
    }
}

// The key 1 takes away the first row, so that developers see the list without it.
void AchievementPopup::OnFrame(float) {
    if (!globalContext || !globalContext->IsEnableDebugConsole() || !Keyboard::WentDown(Key('1'))) return;
    if (!listElementAdder) return;
    for (const Ref<AchievementElement>& row : listElementAdder->listElements()) {
        if (row) return row->Disappear();
    }
}

MENU_ENTRY(achievementButton, {.label = "AchievementPopup_Title",
                               .count = AchievementActions::CountCompletedAchievements,
                               .open = [](GlobalContext& context) {
                                   auto* popup = context.rootUI->Open<AchievementPopup>();
                                   if (!popup) return;
                                   popup->AddCloseAction(Action::To<&MainMenu::RefreshNotifications>(
                                       &context.rootUI->GetMainDialog()->mainMenu()));
                               }})
