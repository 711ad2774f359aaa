#include "game/daily/DailyRewardDayPanel.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "ui/currency/ChestDisplay.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/lists/ScrollItemManager.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(DailyRewardDayPanel, animator, dayText, currencyDisplays, chestDisplays, dayBannerOverrider, button,
            bottomAreaGroup, claimedGraphicChanger, singleItemTextSize)
UI_CALLS(DailyRewardDayPanel, OnClaimAnimationEnd)
UI_TRIGGERS(DailyRewardDayPanel, animator, {"Appear", {}}, {"Invisible", {}}, {"CanClaim", {}},
            {"Claim", {"OnClaimAnimationEnd"}})

void DailyRewardDayPanel::Init(int day, int loginDayInWeek, const CurrencyList& rewards,
                               const std::vector<std::string>& chestIds) {
    dayText->SetText(globalContext->localisation->GetFormattedTranslation("DailyLogin_Day", day));
    std::map<std::string, int> chests;
    for (const std::string& id : chestIds) ++chests[id];
    ShowRewards(rewards, chests);
    dayBannerOverrider->SetUseOverrideSprite(loginDayInWeek >= day);
    ShowClaimed(day < loginDayInWeek);
    button->SetInteractable(false);
}

void DailyRewardDayPanel::ShowRewards(const CurrencyList& rewards, const std::map<std::string, int>& chests) {
    ScrollItemManager<CurrencyDisplay>(currencyDisplays).GetScrollItems(static_cast<int>(rewards.size()));
    for (size_t i = 0; i < rewards.size(); ++i) {
        currencyDisplays[i]->InitDependencies(*globalContext);
        currencyDisplays[i]->ShowCurrency(rewards[i], {.showSingleAmount = true, .showAnimation = true});
    }
    if (rewards.size() == 1 && chests.empty()) {
        if (Text* amount = currencyDisplays[0]->object->GetInChildren<Text>()) amount->SetFontSize(singleItemTextSize);
    }
    ScrollItemManager<ChestDisplay>(chestDisplays).GetScrollItems(static_cast<int>(chests.size()));
    size_t shown = 0;
    for (const auto& [id, count] : chests) {
        chestDisplays[shown]->InitDependencies(*globalContext);
        chestDisplays[shown++]->Init(id, count, true);
    }
}

void DailyRewardDayPanel::ShowClaimed(bool claimed) {
    bottomAreaGroup->alpha = claimed ? 0.5f : 1.f;
    claimedGraphicChanger->SetActive(claimed);
}

void DailyRewardDayPanel::SetClaimable() {
    button->SetInteractable(true);
    button->SetAction<&DailyRewardDayPanel::OnClaimClicked>(this);
    animator->SetBool("CanClaim", true);
}

void DailyRewardDayPanel::OnClaimClicked() {
    button->SetInteractable(false);
    onClicked();
    object->MoveToFront();
    animator->SetBool("CanClaim", false);
    animator->SetTrigger("Claim");
}
void DailyRewardDayPanel::OnClaimAnimationEnd() {
    ShowClaimed(true);
    onClaimAnimationEnd();
}

void DailyRewardDayPanel::Hide() {
    appearing.Stop();
    animator->SetTrigger("Invisible");
}
void DailyRewardDayPanel::Appear(float delay) {
    if (!appearing.Running()) appearing = StartRoutine(AppearLater(delay));
}
Routine DailyRewardDayPanel::AppearLater(float delay) {
    co_await Wait{delay};
    animator->SetTrigger("Appear");
}
