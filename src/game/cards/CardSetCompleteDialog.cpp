#include "game/cards/CardSetCompleteDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "engine/motion/Particles.h"
#include "engine/template/Fields.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/MetaGameService.h"
#include "schema/currency_types.h"
#include "schema/events.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/currency/ParticleCurrencyAnimator.h"

UI_TEMPLATE(CardSetCompleteDialog, animator, cardSetRectTr, particleTargetRectTr, cardSetImage, cardSetName,
            rewardAmount, collectButton, dustFX, numOfStarParticles)
UI_CALLS(CardSetCompleteDialog, ShowBonusInRewardAmount, AnimateStars, PlayRewardDustFX)
UI_TRIGGERS(CardSetCompleteDialog, animator, {"Refresh", {"AnimateStars"}}, {"ShowBonus", {"ShowBonusInRewardAmount"}},
            {"Collect", {}})

void CardSetCompleteDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
}

bool CardSetCompleteDialog::IsEnergy(const CurrencyAmount& reward) const {
    const CurrencyTemplate* known = globalContext->Config().GetCurrencyById(reward.currencyTemplateId);
    return known && known->currencyType == CurrencyType::Energy;
}

bool CardSetCompleteDialog::IsEventRunning() const {
    return MetaGameService::GetFirstInProgressMetaGameOfType<CompleteCardSetMetaGameTemplate>(
               *globalContext->player, globalContext->Config(), globalContext->serverTime->NowMs()) != nullptr;
}

void CardSetCompleteDialog::Init(const CardRules::CompletedSets& completed, Action whenClosed) {
    onCardSetCompleteDialogClosed = Assured(std::move(whenClosed));
    collectButton->SetAction<&CardSetCompleteDialog::OnOKButtonPressed>(this);
    rewards = completed.rewards;
    for (const CompletedCardSetInfo& set : completed.sets) AddPages(set);
    if (pages.empty()) return CloseImmediate();
    RefreshUI();
}

void CardSetCompleteDialog::AddPages(const CompletedCardSetInfo& set) {
    const size_t first = pages.size();
    for (const CurrencyAmount& reward : set.rewardCurrenciesForCompleting) {
        if (IsEnergy(reward)) pages.push_back({set.cardSetTemplateId.str(), reward.Clone()});
    }
    if (pages.size() == first) pages.push_back({set.cardSetTemplateId.str(), {}});
    for (const CurrencyAmount& bonus : set.bonusRewards) {
        if (IsEnergy(bonus)) pages[first].bonus += bonus.amount;
    }
}

void CardSetCompleteDialog::RefreshUI() {
    const Page& page = pages[rewardIndex];
    const CardSetTemplate* set = globalContext->Config().GetCardSetById(page.cardSetId);
    cardSetImage->object->SetActive(set != nullptr);
    cardSetName->object->SetActive(set != nullptr);
    if (set) {
        globalContext->uiService->SetSpriteImage(set->iconSpritesheetName.str(), set->iconName.str(), *cardSetImage);
        cardSetName->SetText(globalContext->localisation->GetTranslation(page.cardSetId));
    }
    rewardAmount->object->Parent()->SetActive(static_cast<bool>(page.reward));
    if (page.reward) rewardAmount->SetText(CurrencyHelper::FormatCurrencyAmount(page.reward->amount));
    animator->SetTrigger("Refresh");
    if (page.bonus > 0 && IsEventRunning()) animator->SetTrigger("ShowBonus");
    collectButton->SetInteractable(true);
}

void CardSetCompleteDialog::ShowBonusInRewardAmount() {
    const Page& page = pages[rewardIndex];
    if (page.reward) rewardAmount->SetText(CurrencyHelper::FormatCurrencyAmount(page.reward->amount + page.bonus));
}
void CardSetCompleteDialog::PlayRewardDustFX() {
    dustFX->Play();
}

void CardSetCompleteDialog::AnimateStars() {
    ParticleCurrencyAnimator* particles = globalContext->particleCurrencyAnimator.get();
    if (particles) {
        particles->AddCurrency(cardSetRectTr.get(), *particleTargetRectTr, CurrencyType::Cards, numOfStarParticles, {});
    }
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
    rewards.LetGo();
    MainDialog* main = globalContext->rootUI->GetMainDialog();
    for (const Page& page : pages) {
        if (!main || !page.reward) continue;
        main->AddCurrencyShowParticles(
            CurrencyAmount(page.reward->currencyTemplateId, page.reward->amount + page.bonus), nullptr);
    }
    Close();
}

void CardSetCompleteDialog::OnClosed() {
    std::exchange(onCardSetCompleteDialogClosed, {})();
}
