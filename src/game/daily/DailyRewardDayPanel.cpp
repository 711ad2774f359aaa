#include "game/daily/DailyRewardDayPanel.h"

#include <map>

#include "app/GlobalContext.h"
#include "engine/core/After.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "ui/currency/ChestDisplay.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/lists/ScrollItemManager.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(DailyRewardDayPanel, animator, dayText, currencyDisplays, chestDisplays, dayBannerOverrider, button,
            bottomAreaGroup, claimedGraphicChanger)
UI_CALLS(DailyRewardDayPanel, OnClaimAnimationEnd)
UI_TRIGGERS(DailyRewardDayPanel, animator, {"Appear", {}}, {"Invisible", {}}, {"CanClaim", {}},
            {"Claim", {"OnClaimAnimationEnd"}})

void DailyRewardDayPanel::Init(int day, int loginDayInWeek, const CurrencyList& rewards,
                               const std::vector<std::string>& chestIds) {
    dayText->SetText(Translate("DailyLogin_Day", day));
    ShowCurrencies(*globalContext, currencyDisplays, rewards);
    if (rewards.size() == 1 && chestIds.empty()) {
        constexpr float kOnlyOne = 64;
        if (Text* amount = currencyDisplays[0]->object->GetInChildren<Text>()) amount->SetFontSize(kOnlyOne);
    }
    std::map<std::string, int> chests;
    for (const std::string& id : chestIds) ++chests[id];
    ShowEach(chestDisplays, chests, [this](ChestDisplay& display, const auto& chest) {
        display.InitDependencies(*globalContext);
        display.Init(chest.first, chest.second, true);
    });
    dayBannerOverrider->SetUseOverrideSprite(loginDayInWeek >= day);
    ShowClaimed(day < loginDayInWeek);
    button->SetInteractable(false);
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
    if (appearing.Running()) return;
    appearing = StartRoutine(After(Wait{delay}, Action(this, [this] { animator->SetTrigger("Appear"); })));
}
