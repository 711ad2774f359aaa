#include "game/cards/CardSetCompleteDialog.h"

#include "app/GlobalContext.h"
#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "engine/motion/Particles.h"
#include "engine/template/Fields.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/currency/ParticleCurrencyAnimator.h"

UI_TEMPLATE(CardSetCompleteDialog, cardSetRectTr, particleTargetRectTr, cardSetImage, cardSetName, rewardDisplays,
            collectButton, dustFX)
UI_CALLS(CardSetCompleteDialog, ShowBonusInRewardAmount, AnimateStars, PlayRewardDustFX)
UI_TRIGGERS(CardSetCompleteDialog, animator, {"Refresh", {"AnimateStars"}}, {"ShowBonus", {"ShowBonusInRewardAmount"}},
            {"Collect", {}})

void CardSetCompleteDialog::Init(const CardActions::CompletedSets& completed, Action whenClosed) {
    onCardSetCompleteDialogClosed = Assured(std::move(whenClosed));
    collectButton->SetAction<&CardSetCompleteDialog::OnOKButtonPressed>(this);
    rewards = completed.rewards;
    for (const CompletedCardSetInfo& set : completed.sets) {
        const CurrencyList& paid = set.rewardCurrenciesForCompleting;
        pages.push_back({set.cardSetTemplateId.str(), PlayerCurrencyService::CombineCurrencyLists(paid, {}),
                         PlayerCurrencyService::CombineCurrencyLists(paid, set.bonusRewards),
                         !set.bonusRewards.empty()});
    }
    if (pages.empty()) return CloseImmediate();
    RefreshUI();
}

void CardSetCompleteDialog::RefreshUI() {
    const Page& page = pages[rewardIndex];
    const CardSetTemplate* set = globalContext->Config().GetCardSetById(page.cardSetId);
    cardSetImage->object->SetActive(set != nullptr);
    cardSetName->object->SetActive(set != nullptr);
    if (set) {
        globalContext->uiService->SetSpriteImage(set->iconSpritesheetName, set->iconName, *cardSetImage);
        cardSetName->SetText(Translate(page.cardSetId));
    }
    ShowAmounts(page.rewards);
    animator->SetTrigger("Refresh");
    if (page.hasBonus) animator->SetTrigger("ShowBonus");
    collectButton->SetInteractable(true);
}

void CardSetCompleteDialog::ShowAmounts(const CurrencyList& amounts) {
    ShowCurrencies(*globalContext, rewardDisplays, amounts, {.iconPrefix = "inventory_", .showSingleAmount = true});
}

void CardSetCompleteDialog::ShowBonusInRewardAmount() {
    ShowAmounts(pages[rewardIndex].withBonus);
}
void CardSetCompleteDialog::PlayRewardDustFX() {
    dustFX->Play();
}

void CardSetCompleteDialog::AnimateStars() {
    constexpr int kStars = 5;
    ParticleCurrencyAnimator* particles = globalContext->particleCurrencyAnimator.get();
    if (particles) particles->AddCurrency(cardSetRectTr.get(), *particleTargetRectTr, CurrencyType::Cards, kStars, {});
}

void CardSetCompleteDialog::OnOKButtonPressed() {
    collectButton->SetInteractable(false);
    if (rewardIndex + 1 == pages.size()) return End();
    animator->SetTrigger("Collect");
    StartRoutine(TurnPage());
}
Routine CardSetCompleteDialog::TurnPage() {
    co_await Wait{animator->LengthOf("Collect")};
    ++rewardIndex;
    RefreshUI();
}

void CardSetCompleteDialog::End() {
    const bool isSeen = rewards.IsForgotten(*globalContext->playerCurrencyService);  // a new login has shown them
    rewards.LetGo();
    MainDialog* main = isSeen ? nullptr : globalContext->rootUI->GetMainDialog();
    for (const Page& page : pages) {
        for (const CurrencyAmount& reward : page.withBonus) {
            if (main) main->AddCurrencyShowParticles(reward, nullptr);
        }
    }
    Close();
}

void CardSetCompleteDialog::OnClosed() {
    std::exchange(onCardSetCompleteDialogClosed, {})();
}
